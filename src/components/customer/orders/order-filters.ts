import { computed, reactive } from 'vue'
import { text } from '@/app/texts'
import { chooseAction } from '@/flows/choose-action'
import { chosenOf, openPicker, useFilters, type Filter, type ListFilters } from '@/flows/lists/filters'
import { storedMarks } from '@/flows/lists/stored-marks'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { settingService } from '@/services/session/setting.service'
import { stored } from '@/services/storage/stored'
import { when } from '@/services/values'
import { orderSteps } from './order-steps'

/** The key for the filters in the phone's storage. The dashboard writes the chosen statuses there too. */
const owner = 'orderListCustomerComponent'

/** The dates of an order by which the period can filter. On the dashboard the same dates have other IDs. */
const dateRows = [
  'Ngày gửi yêu cầu đơn hàng',
  'ETD chuyến-Ngày dự kiến bắt đầu vận chuyển',
  'ETA chuyến-Ngày dự kiến giao hàng theo chuyến',
  'ATD-Ngày thực tế bắt đầu vận chuyển',
  'ATA-Ngày thực tế giao hàng',
  'ETD đơn hàng-Ngày dự kiến lấy hàng',
  'ETA đơn hàng-Ngày dự kiến giao hàng theo đơn',
].map((Name, i) => ({ ID: i + 1, Name }))

interface Place {
  ID: number
  LocationName?: string
  PartnerName?: string
}

/** The filters of the list of orders. `settings` say which steps the tenant shows; until they are loaded, all are. */
export function useOrderFilters(settings: () => SysSetting, apply: () => unknown) {
  const { IsCorvanta, IsQuillbert, IsPransk } = settingService.data
  const { DOD } = apiService.url

  const first = IsPransk ? 3 : 1
  const days = storedMarks(owner, 'popupdataTypeOfDate', {
    rows: dateRows.map(row => ({ ...row, isCheck: row.ID === first })),
  })
  const date: Filter<{ ID: number; Name: string }> = {
    ...days,
    entry: 'Loại ngày (1)',
    title: 'Chọn loại ngày',
    text: ({ Name }) => Name,
    one: true,
    apply,
  }

  /** One flag for each step of an order. Empty until the user has chosen something. */
  const marks = stored<boolean[]>(owner, 'ListStatusID', [])
  const shown = () => {
    const { ListMobileCustomerConfigOrderStatusFilterID: ids } = settings()
    return ids?.length ? orderSteps.filter(({ ID }) => ids.includes(ID)) : orderSteps
  }
  const chosen = computed({
    get: () =>
      shown()
        .map(({ ID }) => ID)
        .filter(id => !marks.value?.length || marks.value[id - 1]),
    set: ids => (marks.value = orderSteps.map(({ ID }) => ids.includes(ID))),
  })
  const status: Filter<(typeof orderSteps)[0]> = {
    entry: text('Order_Filter_ByOrderStatus'),
    title: text('Order_FilterTitle'),
    get rows() {
      return shown()
    },
    text: ({ name }) => text(name),
    swatch: ({ colour }) => colour,
    close: text('Button_Cancel'),
    agree: text('Button_OK'),
    atLeastOne: true,
    choice: chosen,
    apply,
  }

  const place = { close: text('Button_Cancel'), none: text('Button_NoChoose'), agree: text('Button_Apply'), apply }
  const rowsOf = (url: string) => () => apiService.call<Place[]>({ url, data: { ListCustomerID: [] } })
  const from: Filter<Place> = {
    ...place,
    entry: text('Order_Filter_ByPickUpPoint'),
    title: text('PopupCUSLocationGet_Title'),
    search: text('Order_EnterPickUpPoint'),
    rows: rowsOf(DOD.App_CUSLocation_List),
    text: ({ LocationName = '' }) => LocationName,
    choice: 'CUSLocation',
  }
  const distributor: Filter<Place> = {
    ...place,
    entry: text('Order_Filter_ByDistributor'),
    title: text('PopupCUSPartnerTo_Title'),
    search: text('Order_EnterDistributor'),
    rows: rowsOf(DOD.App_CUSPartner_List),
    text: ({ PartnerName = '' }) => PartnerName,
    choice: 'CUSPartner',
  }

  const offered = [
    date,
    ...when(!IsCorvanta && !IsQuillbert, from),
    ...when(!IsCorvanta, distributor),
    status,
  ] as Filter<object>[]
  const places = useFilters(from, distributor)
  const isNarrow = () => chosen.value.length < shown().length
  const filters: ListFilters = reactive({
    /** The number of filters in use. A choice of all steps doesn't count. */
    get on() {
      return places.on + (isNarrow() ? chosen.value.length || 1 : 0)
    },
    async open() {
      const entry = await chooseAction(offered.map(filter => ({ text: filter.entry, filter })))
      if (entry) await openPicker(entry.filter)
    },
    clear() {
      marks.value = []
      places.clear()
    },
  })

  return {
    filters,
    /** The choices, as fields of a request. */
    chosen: () => ({
      ListStatusID: chosen.value,
      DateTypeID: days.choice.value[0] ?? 1,
      // A row such as "all" is no place: its ID is not above 0.
      ListCUSPartnerID: chosenOf('CUSPartner').filter(id => id > 0),
      ListCUSLocationID: chosenOf('CUSLocation').filter(id => id > 0),
    }),
  }
}
