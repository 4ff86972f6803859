/*
 * Turns the server's history of weight decisions into uniform entries and shows them in a popup.
 * showDecisions loads the list, then has levelOf, isApproval and photosOf read every entry, since
 * the same fact may stand in one of several fields. decide-weight.ts uses these readers and
 * loadDecisions too, so a change here also alters how a decision is recognised there.
 */
import { viewPhotos } from '@/flows/photos/view-photos'
import type { ApprovalEntry, GateVehicle } from '@/records/dock'
import type { StoredPhoto } from '@/records/files'
import { apiService } from '@/services/api/api.service'
import { attempt, unrefused } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import ApprovalHistoryPopup from './approval-history.popup.vue'

/**
 * Just the text is put in lower case, so the words have to be given in lower case.
 */
const containsAny = (text: string, ...words: string[]) => words.some(word => text.toLowerCase().includes(word))

/** The level of a decision, 1 or 2. If no field has it, the name of the reason may tell. */
export function levelOf({ Level, ApproveLevel, CensorLevel, LevelID, ApproveLevelID, ReasonName }: ApprovalEntry) {
  // Number makes NaN of undefined and 0 of null, and find(Boolean) passes over both. Level 0 with
  // ApproveLevel 2 gives 2.
  const level = [Level, ApproveLevel, CensorLevel, LevelID, ApproveLevelID].map(Number).find(Boolean)
  return (level ?? (containsAny(ReasonName ?? '', 'cấp 2', 'cap 2', 'level 2') ? 2 : 1)) === 2 ? 2 : 1
}

/** Whether a decision is an approval. The first field that is filled in decides. */
export function isApproval({ IsApproved, Approved, ActionType, StatusName, ReasonName }: ApprovalEntry): boolean {
  // A false is an answer too, hence the test of the type: IsApproved null and Approved false give
  // false.
  const flag = [IsApproved, Approved].find(value => typeof value === 'boolean')
  if (flag !== undefined) return flag
  if (ActionType) return ActionType.toLowerCase() === 'approved'
  // With neither a status nor a reason, the entry counts as an approval.
  return !containsAny(StatusName || ReasonName || '', 'hủy', 'huy')
}

/** The photos in all lists of an entry. Its single photo counts only if the lists are empty. */
export function photosOf(entry: ApprovalEntry): StoredPhoto[] {
  const { FilePaths, Files, ListFilePath, ListFile, FilesList } = entry
  const listed = [FilePaths, Files, ListFilePath, ListFile, FilesList].flatMap(list =>
    Array.isArray(list) ? list : [],
  )
  // A picture without an address yields an empty array, which flatMap drops.
  const addresses = (pictures: typeof listed) =>
    pictures.flatMap(
      picture => (typeof picture === 'string' ? picture : picture?.AttachmentFile || picture?.FilePath) || [],
    )
  const found = addresses(listed)
  const { FilePath, AttachmentFile } = entry
  return (found.length ? found : addresses([{ FilePath: FilePath ?? '', AttachmentFile: AttachmentFile ?? '' }])).map(
    address => ({ AttachmentFile: address }),
  )
}

type History = (ApprovalEntry | null)[]

/** The decisions about a vehicle's weight, as the server lists them. */
export async function loadDecisions({ ID }: Pick<GateVehicle, 'ID'>): Promise<ApprovalEntry[]> {
  const reply = unrefused(
    await apiService.call<History | { Data?: History | null } | null | undefined>({
      url: apiService.url.DOD.DockVehicleManage_GetHistoryApproved,
      data: { dockRegisterID: ID },
    }),
  )
  const list = Array.isArray(reply) ? reply : reply?.Data
  // A null entry becomes an empty one and is not dropped, so the length still tells how many
  // decisions there are.
  return Array.isArray(list) ? list.map(entry => entry ?? {}) : []
}

export async function showDecisions(vehicle: GateVehicle) {
  const entries = await attempt(loadDecisions(vehicle), undefined, { reads: true })
  // An empty history is still an array, and opens the popup.
  if (!entries) return
  const decisions = entries.map(entry => {
    const photos = photosOf(entry)
    return {
      title: `${isApproval(entry) ? 'Duyệt' : 'Hủy duyệt'} cấp ${levelOf(entry)}`,
      isApproval: isApproval(entry),
      reason: entry.ReasonName,
      note: entry.ReasonNote,
      photos,
      view: (photo: StoredPhoto) => viewPhotos(photos, photo, { title: 'Hình ảnh' }),
    }
  })
  dialogService.popup({
    title: 'Lịch sử duyệt',
    body: ApprovalHistoryPopup,
    popupdata: { decisions },
    buttons: [{ text: 'Đóng' }],
  })
}
