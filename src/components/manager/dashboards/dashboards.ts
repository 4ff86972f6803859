import type { Operation } from '@/app/endpoints'
import type { StateName } from '@/app/states'
import type { Chart } from '@/controls/chart/chart'
import { dateTypes } from '@/records/trip-list'
import type { HeldList } from '@/services/session/session'
import type { TenantSettings } from '@/services/session/setting.service'

/** A chart that the manager can choose. */
export interface ChartChoice {
  /** The server's number for what is counted. */
  ID: number
  Name: string
  /** Shown until the manager has made a choice. */
  isCheck?: true
  /** Without a form the chart can be chosen, but is never drawn: the server has no figures for it. */
  form?: Chart['form']
  colours?: readonly string[]
  series?: readonly string[]
  /** Shows the sum of the values beside the name, with a fixed number of decimals if one is given. */
  total?: { decimals?: number }
  /** The factor by which the values are multiplied. */
  times?: number
}

export interface Dashboard {
  /** The name under which the phone stores the choices of this dashboard. */
  owner: string
  operation: Operation
  /** The request's fields for the kind of chart and the period. */
  asks(chartType: number, from: Date, to: Date): object
  /** The OK of an error loads again only after a lost connection. */
  reloads?: 'lost'
  charts(tenant: TenantSettings): ChartChoice[]
  /**
   * The phone stores the chosen charts as a list of flags, not as IDs. With "butFirst" the first chart is always shown.
   */
  marks?: 'all' | 'butFirst'
  /** The figures above the charts: the server's number for them, and the list that a tap on a figure opens. */
  tiles: { type: number; opens?: StateName; totals?: true }
  /** The shared filters whose choices are part of the requests. */
  sends: HeldList[]
  tripTypes?: Kind[]
  dateTypes?: Kind[]
  /** The period may not end before it begins. */
  ordered?: true
}

interface Kind {
  ID: number
  Name: string
  isCheck?: boolean
}

const [teal, orange, green, blue] = ['#36c4bf', '#EEA25C', '#25B857', '#4D70EC']
const three = [orange, green, blue]
const four = [teal, ...three]

const columns = (colours: string[]) => ({ form: 'columns', colours }) as const
const pie = (colours: string[]) => ({ form: 'pie', colours }) as const
const donut = (colours: string[]) => ({ form: 'donut', colours }) as const
const exact = { decimals: 2 }

/** A chart of the quantity in litres, beside the converted quantity. */
const litres = (ID: number, done: 'nhận' | 'giao', { IsNolpa }: TenantSettings): ChartChoice => ({
  ID,
  Name: `Sản lượng ${done} theo Số lít thực tế và ${IsNolpa ? 'Số lít 15' : 'Sản lượng quy đổi 1'}`,
  form: 'columns',
  colours: ['#6ba5d1', '#db9a47'],
  series: [`Số lít thực tế ${done}`, IsNolpa ? `Số lít 15 ${done}` : `Số lượng ${done} quy đổi 1`],
})

/** One tenant counts litres and crates, where the server has cubic metres and pieces. */
const volume = (ID: number, { IsTolveg }: TenantSettings) =>
  IsTolveg ? { ID, Name: 'Sản lượng theo lít', times: 1000 } : { ID, Name: 'Sản lượng theo khối' }
const pieces = (ID: number, { IsTolveg }: TenantSettings) => ({
  ID,
  Name: IsTolveg ? 'Sản lượng theo két/thùng' : 'Sản lượng theo số lượng',
})

const asks = (chartType: number, dtfrom: Date, dtto: Date) => ({ dtfrom, dtto, chartType })
const container = { operation: 'Manager_Container_DashBoard_Item', asks, reloads: 'lost' } as const
const delivery = {
  operation: 'Manager_Distribution_DashBoard_Item_Change',
  asks: (ChartType: number, DateFrom: Date, DateTo: Date) => ({ DateFrom, DateTo, ChartType }),
  ordered: true,
} as const

/** The dashboards of a manager, one record for each screen. */
export const dashboards = {
  containerTrips: {
    ...container,
    owner: 'dashboardContMasterComponent',
    charts: () => [
      { ID: 1, Name: 'Trạng thái chuyến', isCheck: true, ...columns(three), total: {} },
      { ID: 2, Name: 'Tỷ lệ theo trạng thái', ...pie(three), total: exact },
      { ID: 3, Name: 'Số lượng theo trạng thái', ...donut(['#d0d92a', '#1fa6d4', '#4fd0ab']), total: {} },
    ],
    marks: 'all',
    tiles: { type: 1, opens: 'manager_container' },
    sends: ['TransportMode', 'Customer'],
  },
  containerOrders: {
    ...container,
    owner: 'dashboardContOrderComponent',
    charts: () => [
      { ID: 6, Name: 'Trạng thái đơn hàng', isCheck: true, ...columns(four) },
      { ID: 2, Name: 'Tỷ lệ theo trạng thái' },
      { ID: 3, Name: 'Số lượng theo trạng thái' },
    ],
    marks: 'all',
    tiles: { type: 6 },
    sends: ['TransportMode'],
    ordered: true,
  },
  containerCosts: {
    ...container,
    owner: 'dashboardContTroubleComponent',
    charts: () => [
      { ID: 4, Name: 'Phí phát sinh', isCheck: true, ...columns(three) },
      { ID: 5, Name: 'Chi phí đội xe', ...donut(three), total: exact },
      { ID: 8, Name: 'Chi phí khách hàng', ...donut(three), total: exact },
      { ID: 9, Name: 'Chi phí chuyến', ...donut(three), total: exact },
    ],
    marks: 'butFirst',
    tiles: { type: 4, totals: true },
    sends: [],
  },
  deliveryCosts: {
    operation: 'Manager_Distribution_DashBoard_Item',
    asks,
    owner: 'dashboardDistTroubleComponent',
    charts: () => [
      { ID: 4, Name: 'Phí phát sinh', isCheck: true, ...columns(three) },
      { ID: 5, Name: 'Chi phí', ...donut(three), total: exact },
    ],
    marks: 'butFirst',
    tiles: { type: 4, totals: true },
    sends: [],
  },
  deliveryTrips: {
    ...delivery,
    owner: 'dashboardDistMasterComponent',
    charts: tenant => [
      { ID: 1, Name: 'Trạng thái chuyến', isCheck: true, ...columns(three) },
      { ID: 2, Name: 'Sản lượng theo tấn', isCheck: true, ...(tenant.IsJexlar ? columns : pie)(three) },
      { ...volume(3, tenant), ...pie(three) },
      { ...pieces(9, tenant), ...pie(three) },
      litres(11, 'nhận', tenant),
      litres(12, 'giao', tenant),
    ],
    tiles: { type: 1, opens: 'manager_distribution' },
    sends: ['TransportMode', 'Customer', 'LocationFrom', 'LocationTo', 'AreaLocationTo', 'Vendor'],
    tripTypes: [
      { ID: 0, Name: 'Chuyến vận hành', isCheck: true },
      { ID: 802, Name: 'Chuyến sửa chữa' },
      { ID: 806, Name: 'Chuyến bảo trì' },
      { ID: 809, Name: 'Chuyến đăng kiểm' },
      { ID: 813, Name: 'Chuyến vận chuyển đường trục' },
      { ID: 811, Name: 'Chuyến Khác' },
    ],
    dateTypes,
  },
  deliveryOrders: {
    ...delivery,
    owner: 'dashboardDistOrderComponent',
    charts: tenant => [
      { ID: 6, Name: 'Trạng thái chuyến', isCheck: true, ...columns(four) },
      { ID: 7, Name: 'Sản lượng theo tấn', ...pie(four) },
      { ...volume(8, tenant), ...pie(four) },
      { ...pieces(10, tenant), ...pie(four) },
    ],
    tiles: { type: 6 },
    sends: ['TransportMode', 'LocationFrom', 'LocationTo', 'AreaLocationTo', 'Vendor'],
    dateTypes: [
      { ID: 1, Name: 'Ngày gửi yêu cầu', isCheck: true },
      { ID: 2, Name: 'ETD (ngày dự kiến lấy hàng)' },
      { ID: 3, Name: 'ETA (ngày dự kiến giao hàng)' },
      { ID: 4, Name: 'Ngày tạo đơn hàng' },
      { ID: 5, Name: 'Ngày đến kho' },
    ],
  },
} satisfies Record<string, Dashboard>

export type DashboardName = keyof typeof dashboards
