import { computed, reactive, ref, type Ref } from 'vue'
import { VERSION_STRING } from '@/app/build'
import { useFilters, type Filter } from '@/flows/lists/filters'
import { storedIDs, storedMarks, storedRecords } from '@/flows/lists/stored-marks'
import { useDateWindow } from '@/flows/lists/use-date-window'
import { usePages, type PagesOptions } from '@/flows/lists/use-pages'
import { codStatus, paidIn, waysToPay, type CODOrder } from '@/records/cod'
import { apiService } from '@/services/api/api.service'
import { isInDoubt } from '@/services/api/once'
import { useRenewal, useUnsent } from '@/services/unsent'
import { dateTypes, ownStatuses, searchKinds } from './cod-names'

const { DOD } = apiService.url

/** The conditions for the rows of a page. */
export interface OrderFilter {
  DateFrom: Date
  DateTo: Date
  TypeOfDate: number
  /** 1: only orders that are in no package. */
  TypeOfData: 0 | 1
  ListStatusID: number[]
  ListTypeOfContractPaymentID: number[]
  ListLocationToID: number[]
  TypeSearch: number
  Search: string
  VersionString: string
}

export const askOrders = (filter: OrderFilter, page = 1, pageSize = 10) =>
  apiService.call<CODOrder[]>({
    url: DOD.Distribution_DriverCOD_ListOrder,
    data: { filter, request: { page, pageSize } },
  })

interface CODOrders extends Pick<PagesOptions<CODOrder, OrderFilter>, 'reloads'> {
  /** The key for the filters in the phone's storage. */
  owner: string
  /**
   * The driver is choosing orders for a package. Only those are listed that were collected in cash and are in none yet.
   */
  isPacking: Ref<boolean>
}

/** The orders of a period whose cash a driver collects. */
export function useCodOrders({ owner, isPacking, reloads }: CODOrders) {
  const search = reactive({ kind: 1, text: '' })
  const ticked = ref<number[]>([])
  const days = storedMarks(owner, 'popupdataTypeOfDate', { rows: dateTypes })
  const places = storedRecords(owner, 'popupdataLocationTo')
  const statuses = storedIDs(owner, 'popupdataCODManagementStatus')
  const paymentTypes = storedIDs(owner, 'popupdataTypeOfContractPayment')

  const filter = (): OrderFilter => ({
    DateFrom: period.from,
    DateTo: period.to,
    TypeOfDate: days.choice.value[0],
    TypeOfData: isPacking.value ? 1 : 0,
    ListStatusID: isPacking.value ? [codStatus.collected] : statuses.value,
    ListTypeOfContractPaymentID: isPacking.value ? [paidIn.cash] : paymentTypes.value,
    ListLocationToID: places.value,
    TypeSearch: search.kind,
    Search: search.text,
    VersionString: VERSION_STRING,
  })
  const list = usePages<CODOrder, OrderFilter>({
    filter,
    load: (page, size, filter) => askOrders(filter, page, size),
    key: ({ ID }) => ID,
    reloads,
    // Edited and packed orders are not offered in the same list, so the old rows must not stay in sight.
    clears: true,
  })

  function find() {
    ticked.value = []
    return list.restart()
  }
  const period = useDateWindow({ start: [-1, 1], changed: find })

  const text = ({ Name }: { Name: string }) => Name
  const ofDay = {
    entry: 'Theo loại ngày',
    title: 'Chọn loại ngày',
    rows: days.rows,
    text,
    choice: days.choice,
    one: true,
    always: true,
    apply: find,
  }
  const ofPlace: Filter<{ ID: number; LocationName: string }> = {
    entry: 'Theo tên điểm giao',
    title: 'Điểm giao',
    rows: () => apiService.call({ url: DOD.App_CATLocation_List }),
    text: ({ LocationName }) => LocationName,
    search: 'Nhập tên điểm giao',
    close: 'Hủy bỏ',
    choice: places,
    apply: find,
  }
  const ofStatus = {
    entry: 'Theo trạng thái COD đơn hàng',
    title: 'Lọc theo trạng thái COD đơn hàng',
    rows: ownStatuses,
    text,
    choice: statuses,
    apply: find,
  }
  const ofPayment = {
    entry: 'Theo phương thức thanh toán',
    title: 'Lọc theo phương thức thanh toán',
    rows: waysToPay,
    text,
    choice: paymentTypes,
    apply: find,
  }
  const whilePacking = useFilters(ofDay, ofPlace)
  const otherwise = useFilters(ofStatus, ofPayment, ofDay, ofPlace)

  /** The ticked orders, in the list's order. */
  const chosen = computed(() => list.rows.filter(({ ID }) => ticked.value.includes(ID)))
  const isAll = computed(() => list.rows.length > 0 && chosen.value.length === list.rows.length)
  useUnsent(() => chosen.value.length)
  // After a lost answer the ticked orders may already be in the package. The list keeps them, and the next try finds
  // out.
  const isInPacking = ({ ID }: CODOrder) => isInDoubt(`package of ${ID}`)
  useRenewal(async () => chosen.value.some(isInPacking) || list.renew())

  return {
    list,
    period,
    search,
    kinds: searchKinds(),
    filter,
    filters: computed(() => (isPacking.value ? whilePacking : otherwise)),
    find,
    ticked,
    chosen,
    isAll,
    tickAll: () => void (ticked.value = isAll.value ? [] : list.rows.map(({ ID }) => ID)),
  }
}
