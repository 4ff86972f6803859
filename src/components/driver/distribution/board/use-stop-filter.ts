import { reactive, shallowRef } from 'vue'
import { chooseAction, chooseRow, chooseRows } from '@/flows/ask'
import { redelivery, stopKind, stopStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import { matches } from '@/services/fold'
import { settingService } from '@/services/session/setting.service'
import { stored } from '@/services/storage/stored'
import { isOpen } from '@/trips/stop/stop-status'
import type { BoardView } from '@/trips/cards/board-stop'

interface StopClass {
  ID: number
  Name: string
  holds: (stop: DITOLocation) => boolean
  colour?: string
}

const title = 'Lọc theo trạng thái điểm giao hàng'

/**
 * The choices on the board with tabs. Several can be chosen, and are kept on the phone. No class has cancelled stops.
 */
const progress: StopClass[] = [
  { ID: 0, Name: 'Đang kế hoạch', holds: stop => stop.DITOLocationStatusID === stopStatus.planned },
  { ID: 1, Name: 'Đến điểm', holds: isOpen },
  { ID: 2, Name: 'Rời điểm / Đã giao', holds: stop => stop.DITOLocationStatusID === stopStatus.left },
]

const goesBack = (stop: DITOLocation) =>
  stop.LocationType === stopKind.delivery && stop.RedeliveryStatusID === redelivery.toStock
const isCancelled = (stop: DITOLocation) => stop.DITOLocationStatusID === stopStatus.cancelled

/** The choices on the board without tabs. One can be chosen, until the board is left. */
const deliveries: StopClass[] = [
  {
    ID: 1,
    Name: 'Đang giao',
    colour: '#48BA52',
    holds: stop => !isCancelled(stop) && !goesBack(stop) && stop.DITOLocationStatusID < stopStatus.left,
  },
  {
    ID: 2,
    Name: 'Đã giao',
    colour: '#678BFB',
    holds: stop => !goesBack(stop) && stop.DITOLocationStatusID === stopStatus.left,
  },
  { ID: 3, Name: 'Trả về kho', colour: '#816b51', holds: stop => !isCancelled(stop) && goesBack(stop) },
  { ID: 4, Name: 'Thất bại', colour: '#e42112', holds: isCancelled },
]

/** Filters the stops on the board by their name and by their state. */
export function useStopFilter(variant: BoardView['variant'], trip: () => DITOMaster | undefined) {
  const chosen = stored<number[]>('distributionStatusComponent', 'popupFilterLocationStatus', [])
  /** The trip for which the filter was chosen. With one tenant the filter ends with the next load of the trip. */
  const chosenFor = shallowRef<DITOMaster>()
  const delivery = shallowRef<StopClass>()
  const filter = reactive({
    searchText: '',
    get on() {
      return shownClasses().length
    },
    open: variant === 'distribution_run' ? chooseDelivery : chooseProgress,
    clear() {
      chosen.value = []
      delivery.value = undefined
    },
    holds,
    shows: (stop: DITOLocation) => matches(stop.LocationName, filter.searchText) && holds(stop),
  })

  const chosenProgress = () => progress.filter(({ ID }) => chosen.value.includes(ID))

  async function chooseProgress() {
    if (!(await chooseAction([{ text: `Trạng thái điểm (${chosen.value.length})` }], { cancel: 'Hủy' }))) return
    const rows = await chooseRows({
      title,
      rows: progress,
      text: ({ Name }) => Name,
      chosen: chosenProgress(),
      clear: 'Không chọn',
    })
    if (!rows) return
    chosen.value = rows.map(({ ID }) => ID)
    chosenFor.value = trip()
  }

  async function chooseDelivery() {
    const row = await chooseRow({
      title,
      rows: deliveries,
      lines: ({ Name }) => [Name],
      swatch: ({ colour = '' }) => colour,
      selected: delivery.value,
      skip: 'Bỏ lọc',
      save: async row => row !== delivery.value,
    })
    if (row) delivery.value = row === 'skip' ? undefined : row
  }

  function shownClasses() {
    if (variant === 'distribution_run') return delivery.value ? [delivery.value] : []
    return settingService.data.Is7pk && chosenFor.value !== trip() ? [] : chosenProgress()
  }

  /** Whether the stop is in one of the chosen classes. */
  function holds(stop: DITOLocation) {
    const classes = shownClasses()
    return !classes.length || classes.some(({ holds }) => holds(stop))
  }

  return filter
}
