/*
 * Describes as plain data what a manager can decide about ticked costs. The costs screen first
 * checks the refusals, then asks the question if there is one, and only then sends the ActionType.
 */
import { costStatus } from '@/records/costs'

/** A decision about the costs that the manager has ticked. */
export interface Decision {
  caption: string
  ActionType: 'approved' | 'rejecttrouble' | 'unapproved' | 'edit'
  /** The refusal if one of the costs has this status. */
  refusals?: [status: number, text: string][]
  /**
   * Editing has no question, since its form opens before anything is sent.
   */
  question?: string
  /**
   * Handed on to the dialog that asks the question.
   */
  takesAway?: true
}

const { rejected, approved } = costStatus

export const decisions: Decision[] = [
  {
    caption: 'Sửa',
    ActionType: 'edit',
    refusals: [
      [rejected, 'Chi phí đã bị từ chối không thể chỉnh sửa'],
      [approved, 'Chi phí đã duyệt. Vui lòng huỷ duyệt để chỉnh sửa chi phí'],
    ],
  },
  {
    caption: 'Hủy duyệt',
    ActionType: 'unapproved',
    refusals: [[rejected, 'Chi phí đã bị từ chối không thể huỷ duyệt']],
    question: 'Bạn muốn hủy duyệt phí phát sinh?',
    takesAway: true,
  },
  {
    caption: 'Từ chối',
    ActionType: 'rejecttrouble',
    refusals: [[approved, 'Không thể từ chối chi phí đã duyệt']],
    question: 'Bạn muốn từ chối phí phát sinh?',
    takesAway: true,
  },
  { caption: 'Duyệt', ActionType: 'approved', question: 'Bạn muốn duyệt phí phát sinh?' },
]
