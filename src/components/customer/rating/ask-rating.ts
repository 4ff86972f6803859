import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import type { Reason } from '@/flows/ask'
import type { Criterion, CustomerRating } from '@/records/customer-ratings'
import { dialogService } from '@/services/dialogs/dialog.service'
import { escaped, markup, type Text } from '@/services/dialogs/layers'
import { when } from '@/services/values'
import RatingPopup from './rating.popup.vue'

/** A customer's rating of a trip. */
export interface GivenRating {
  /** A number if the customer has tapped the stars, a text if it is the mean of his criteria. */
  stars: number | string
  note: string
  reasonID: number
  criteria: Criterion[]
}

export interface RatingForm extends Omit<GivenRating, 'reasonID'> {
  /** The remarks to choose from, if the trip is not rated by criteria. */
  reason?: SelectOptions<Reason>
  needsNote: boolean
  /** The trip is rated already: its stars can't be changed any more. */
  isRated: boolean
  /** Nothing can be changed any more. */
  isClosed?: boolean
  link: TripLink
}

interface TripLink {
  text: string
  /** The code of the trip's order. */
  order?: string
  code: string
  open(): unknown
}

export interface AskRating {
  code: string
  /** The earlier rating. */
  record: CustomerRating
  isRated?: boolean
  isClosed?: boolean
  /** The server demands the rating: the popup can only be left for the trip itself. */
  isForced?: boolean
  /** The remarks to choose from. Without them the trip is rated by criteria. */
  remarks?: Reason[]
  /** A forced rating with this many stars or fewer needs a remark. */
  low?: number | null
  /** This many stars or fewer are refused. */
  refused?: number | null
  /** With more stars than this, criteria may be left out. */
  contents?: number | null
  link: TripLink
  /** `close` is for a trip that needs no rating any more. */
  save(given: GivenRating, close: () => void): Promise<object | undefined>
}

/** The mean of all criteria, rounded to whole stars, as a text. */
export const calculateAverageRating = (criteria: Criterion[]) =>
  String(Math.round(criteria.reduce((total, { Rating }) => total + Rating, 0) / criteria.length))

/** Asks for stars, a note, and a remark or criteria. True if the server has a rating now. */
export async function askRating(how: AskRating): Promise<boolean> {
  const { code, record, remarks, isRated = false, isClosed, isForced, link } = how
  const chosen = () => form.reason?.lstSelected[0]
  const isLow = () => isForced && form.stars !== 0 && isAtMost(form.stars, how.low)
  const form: RatingForm = reactive({
    stars: isRated ? (record.Rating ?? 0) : 0,
    note: (isRated && record.RatingNote) || '',
    criteria: remarks ? [] : (record.ListReason ?? []).map(own => ({ ...own })),
    reason: remarks && {
      ...selectOne(
        'Chọn nhận xét',
        'Name',
        'ID',
        remarks,
        remarks.find(({ ID }) => isRated && ID === record.ReasonRatingID),
      ),
      isDisabled: isClosed,
      // A remark is not demanded if so few stars are refused anyway.
      get isRequire() {
        return isLow() && !isAtMost(form.stars, how.refused)
      },
    },
    get needsNote() {
      return !isClosed && !!chosen()?.IsNoteRequired
    },
    isRated,
    isClosed,
    link,
  })

  function refusal(): Text | undefined {
    const { stars, criteria, note } = form
    const missing = criteria.filter(({ Rating }) => !Rating)
    if (stars === 0) return 'Vui lòng chọn số sao để đánh giá.'
    if (remarks && !chosen() && isLow()) return 'Vui lòng chọn nhận xét.'
    if (missing.length && !how.contents) {
      const names = escaped(missing.map(({ Name }) => Name).join(', '))
      return markup(`Cần đánh giá ít nhất 1 sao cho tiêu chí <b>${names}</b>`)
    }
    if (missing.length && isAtMost(stars, how.contents)) return 'Vui lòng đánh giá thêm các tiêu chí khác'
    if (isAtMost(stars, how.refused)) return `Đánh giá phải lớn hơn ${how.refused} sao.`
    return form.needsNote && !note.trim() ? 'Vui lòng nhập ghi chú thêm.' : undefined
  }
  async function finish() {
    const refused = refusal()
    if (refused) return dialogService.deny(refused)
    const { stars, note, criteria } = form
    return !!(await how.save({ stars, note, criteria, reasonID: chosen()?.ID ?? -1 }, () => popup.close(true)))
  }
  const popup = dialogService.popup({
    title: `Đánh giá chất lượng chuyến ${code}`,
    body: RatingPopup,
    popupdata: form,
    fixed: isForced,
    buttons: [
      ...when(!isForced, { text: 'Đóng' }),
      ...when(!isClosed, { text: 'Hoàn tất', main: true, onTap: finish }),
    ],
  })
  return !!(await popup.closed)
}

const isAtMost = (stars: number | string, limit?: number | null) =>
  limit !== undefined && limit !== null && Number(stars) <= limit
