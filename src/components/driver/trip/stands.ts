import { chooseRow, type ChooseRow } from '@/flows/ask'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'

/** A vehicle yard. `SortOrder` 0 marks the last delivery point; below 0 only the address is shown. */
export interface Stand {
  LocationID: number
  Name: string
  Address?: string
  SortOrder: number
}

export interface StandChoice extends Pick<ChooseRow<Stand>, 'agree' | 'close' | 'none' | 'save'> {
  title?: string
  /** The first stand is already chosen when the question opens. */
  preselect?: boolean
  /** For a vehicle with a single stand: `ask` the driver all the same, or `take` it without a question. */
  single?: 'ask' | 'take'
  /** A message that replaces the question when there is no other stand to choose. */
  alone?: string
  skip?: string
}

/**
 * Asks for one of the yards of a vehicle. Undefined: none was chosen, or they did not load and the driver has been
 * told.
 */
export async function chooseStand(
  vehicleID: number | undefined,
  how: StandChoice & { skip: string },
): Promise<Stand | 'skip' | undefined>
export async function chooseStand(vehicleID: number | undefined, how: StandChoice): Promise<Stand | undefined>
export async function chooseStand(
  vehicleID: number | undefined,
  { preselect, single = 'ask', alone, ...how }: StandChoice,
): Promise<Stand | 'skip' | undefined> {
  const stands = await read<Stand[]>(apiService.url.DOD.App_Stand_List, { vehicleID })
  if (stands === undefined) return undefined
  const rows = stands ?? []
  if (alone && rows.length < 2) return void dialogService.tell(alone)
  if (rows.length === 1 && single === 'take') return !how.save || (await how.save(rows[0])) ? rows[0] : undefined
  return chooseRow({
    title: 'Danh sách các bãi xe',
    agree: 'Đồng ý',
    ...how,
    rows,
    key: ({ LocationID }) => LocationID,
    selected: preselect ? rows[0] : undefined,
    lines: ({ SortOrder, Name, Address }) => [
      SortOrder < 0 ? '' : `${SortOrder > 0 ? 'Bãi xe' : 'Điểm giao cuối'}: ${Name}`,
      `Địa chỉ: ${Address ?? ''}`,
    ],
  })
}

/** Asks before a stop that was added on the way is removed. */
export const agreesToRemove = ({ LocationName }: { LocationName: string }) =>
  dialogService.confirm({ title: 'Xác nhận', message: `Bạn chắc chắn muốn xóa điểm ${LocationName}`, takesAway: true })
