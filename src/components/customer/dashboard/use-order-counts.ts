import { computed, shallowRef } from 'vue'
import { VERSION_STRING } from '@/app/build'
import { chosenOf, type Filter } from '@/flows/lists/filters'
import { storedMarks } from '@/flows/lists/stored-marks'
import { useDateWindow } from '@/flows/lists/use-date-window'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { forgetUnloaded } from '@/services/dialogs/dialog.service'

const owner = 'dashboardCustomerComponent'

/** The units in which orders are counted. */
const unitRows = [
  { ID: 0, Name: 'Đơn hàng', isCheck: true },
  { ID: 1, Name: 'Tấn' },
  { ID: 2, Name: 'Khối' },
  { ID: 3, Name: 'Số lượng' },
  { ID: 4, Name: 'Hecto lít' },
]
/** The dates of an order by which the period can filter. In the list of orders the same dates have other IDs. */
const dateRows = [
  { ID: 0, Name: 'Ngày gửi yêu cầu đơn hàng', isCheck: true },
  { ID: 3, Name: 'ETD chuyến-Ngày dự kiến bắt đầu vận chuyển' },
  { ID: 4, Name: 'ETA chuyến-Ngày dự kiến giao hàng theo chuyến' },
  { ID: 1, Name: 'ATD-Ngày thực tế bắt đầu vận chuyển' },
  { ID: 2, Name: 'ATA-Ngày thực tế giao hàng' },
  { ID: 7, Name: 'ETD đơn hàng-Ngày dự kiến lấy hàng' },
  { ID: 6, Name: 'ETA đơn hàng-Ngày dự kiến giao hàng theo đơn' },
]

interface Counts {
  ListData?: { Value?: number | null }[] | null
}

/** The server's counts of the customer's orders: one figure for each step of an order, then the sum. */
export function useOrderCounts() {
  const period = useDateWindow({ start: [-1, 1], ordered: false, changed: load })
  const storedFilter = (key: string, list: Parameters<typeof storedMarks>[2]) => ({
    ...storedMarks(owner, key, list),
    text: ({ Name }: { Name: string }) => Name,
    one: true,
    apply: load,
  })
  const units: Filter<{ ID: number; Name: string }> = {
    ...storedFilter('popupdataChartUnitType', {
      list: 'listChartUnitType',
      ids: 'listChartUnitTypeID',
      rows: unitRows,
    }),
    entry: 'Theo đơn vị tính',
    title: 'Lọc theo đơn vị tính',
    agree: 'Lưu',
  }
  const days: Filter<{ ID: number; Name: string }> = {
    ...storedFilter('popupdataTypeOfDate', { rows: dateRows }),
    entry: 'Theo loại ngày',
    title: 'Chọn loại ngày',
  }
  const unit = computed(() => unitRows.find(({ ID }) => ID === chosenOf(units.choice)[0]) ?? unitRows[0])

  const counts = shallowRef<number[]>()
  async function load() {
    // The old figures belong to another unit or period.
    counts.value = undefined
    forgetUnloaded()
    const { from, to } = period
    // The lists of orders and trips open with these days, even if the user has not changed them here.
    apiService.setTimeFilter(from, to)
    const reply = await read<Counts>(
      apiService.url.DOD.Manager_Customer_DashBoard,
      {
        typeDashBoard: unit.value.ID,
        TypeOfDateID: chosenOf(days.choice)[0] ?? 0,
        dtfrom: from,
        dtto: to,
        Version: VERSION_STRING,
        VersionString: VERSION_STRING,
      },
      { loads: true },
    )
    if (reply !== undefined) counts.value = (reply?.ListData ?? []).map(({ Value }) => Value ?? 0)
  }
  void load()

  return { period, filters: [units, days], unit, counts }
}
