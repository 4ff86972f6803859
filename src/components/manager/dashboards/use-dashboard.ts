import { computed, shallowReactive } from 'vue'
import type { ChartRow } from '@/controls/chart/chart'
import { chosenOf, openPicker, useFilters } from '@/flows/lists/filters'
import { storedMarks } from '@/flows/lists/stored-marks'
import { useDateWindow } from '@/flows/lists/use-date-window'
import type { ErrorReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService, forgetUnloaded } from '@/services/dialogs/dialog.service'
import { settingService } from '@/services/session/setting.service'
import { stored } from '@/services/storage/stored'
import { distinct, when } from '@/services/values'
import { heldFilters, nameOf, withHeldRows, type ManagerFilter } from '../held-filters'
import type { ChartChoice, Dashboard } from './dashboards'

interface Counts {
  ListData?: { Legend?: string | null; Value?: number | null; Value1?: number | null }[] | null
}

/** The IDs of the chosen charts, which the phone stores as one flag for each chart. */
function chartsByPlace({ owner, marks }: Dashboard, charts: ChartChoice[]) {
  const kept = stored<(boolean | null)[]>(owner, owner, [])
  const isOn = ({ isCheck }: ChartChoice, place: number) =>
    (marks === 'butFirst' && !place) || (kept.value[place] ?? isCheck)
  return computed({
    get: () => charts.filter(isOn).map(({ ID }) => ID),
    set: ids => (kept.value = charts.map(({ ID }) => ids.includes(ID))),
  })
}

const fixed = { text: nameOf, always: true }
const ticked = { ...fixed, close: 'Hủy Bỏ', agree: 'Đồng ý' }

function useChoices(dashboard: Dashboard, charts: ChartChoice[], apply: () => unknown) {
  const { owner, marks, sends, tripTypes = [], dateTypes = [] } = dashboard
  const rows = charts.map(({ ID, Name, isCheck }) => ({ ID, Name, isCheck }))
  const shown = marks
    ? chartsByPlace(dashboard, charts)
    : storedMarks(owner, 'popupdataChartType', { list: 'listChartType', ids: 'listChartTypeID', rows }).choice
  const trips = storedMarks(owner, 'popupdataTripType', {
    list: 'listTripType',
    ids: 'listTripTypeID',
    rows: tripTypes,
  })
  const days = storedMarks(owner, 'popupdataTypeOfDate', { list: 'listTypeOfDate', rows: dateTypes })

  const held = (name: keyof typeof heldFilters, offered = true) => {
    const filter = heldFilters[name]
    const own = { ...(dateTypes.length ? withHeldRows(filter) : filter), offered, apply }
    return when(sends.includes(filter.choice), name === 'customer' ? { ...own, untick: 'Bỏ chọn' } : own)
  }
  const ofCharts: ManagerFilter = {
    ...ticked,
    entry: 'Biểu đồ',
    title: marks ? 'Chọn loại Chart' : 'Loại biểu đồ',
    rows,
    choice: shown,
    apply,
  }
  const { IsTolveg = false } = settingService.data
  const all: ManagerFilter[] = [
    ofCharts,
    ...when(tripTypes.length, {
      ...ticked,
      entry: 'Loại chuyến',
      title: 'Loại chuyến',
      rows: trips.rows,
      choice: trips.choice,
      apply,
    }),
    ...held('mode'),
    ...when(dateTypes.length, {
      ...fixed,
      entry: 'Loại ngày',
      title: 'Chọn loại ngày',
      rows: days.rows,
      choice: days.choice,
      one: true,
      apply,
    }),
    ...held('customer'),
    // Filters that this tenant does not offer here may be set in a list.
    ...(['from', 'to', 'area', 'vendor'] as const).flatMap(name => held(name, IsTolveg)),
  ]
  const filters = useFilters(...all)
  return {
    shown,
    /** If only charts can be chosen, their list opens at once, without a choice of filters before it. */
    filters: all.length > 1 ? filters : { on: 0, open: () => openPicker(ofCharts) },
    /** The choices, as fields of a request. */
    chosen: () => ({
      ...Object.fromEntries(sends.map(name => [`List${name}ID`, chosenOf(name)])),
      ...(dateTypes.length && { TypeOfDate: days.choice.value[0] ?? 1 }),
      ...(tripTypes.length && { ListStatusOfAssetTimeSheetID: trips.choice.value }),
    }),
  }
}

export function useDashboard(dashboard: Dashboard) {
  const { operation, asks, reloads, ordered = false, tiles } = dashboard
  const charts = dashboard.charts(settingService.data)
  const period = useDateWindow({ start: [-1, 1], ordered, changed: load })
  const choices = useChoices(dashboard, charts, load)

  /** The figures from the server, by the number of what is counted. */
  const counts = shallowReactive(new Map<number, ChartRow[]>())
  /** The numbers of the figures that are being loaded. */
  const awaited = shallowReactive(new Set<number>())
  const shown = computed(() => charts.filter(({ ID, form }) => form && choices.shown.value.includes(ID)))

  let latest = 0
  async function load() {
    const round = ++latest
    forgetUnloaded()
    const { from, to } = period
    // Other lists open with these days, even if the user has not changed them here.
    apiService.setTimeFilter(from, to)
    const chosen = choices.chosen()
    let isTold = false
    /** Reports only the first failure: one bad connection may fail several requests. */
    function failed(error: unknown) {
      if (isTold) return
      isTold = true
      return dialogService.alertErr(error, reloads === 'lost' && !(error as ErrorReply | undefined)?.Reload)
    }
    async function count(type: number) {
      awaited.add(type)
      const data = { ...asks(type, from, to), ...chosen }
      // Only the tiles load under the overlay. The user can go on while the charts are still loading.
      const quiet = type !== tiles.type
      const reply = await read<Counts>(apiService.url.DOD[operation], data, { loads: true, quiet, failed })
      // A newer load has started, after a change of filters.
      if (round !== latest) return
      awaited.delete(type)
      if (reply === undefined) counts.delete(type)
      else
        counts.set(
          type,
          rowsOf(
            reply,
            charts.find(({ ID }) => ID === type),
          ),
        )
    }
    awaited.clear()
    await Promise.all(distinct([tiles.type, ...shown.value.map(({ ID }) => ID)]).map(count))
  }
  void load()

  return { period, filters: choices.filters, counts, awaited, charts, shown, load }
}

const rowsOf = (reply: Counts | null, { series, times = 1 }: Partial<ChartChoice> = {}): ChartRow[] =>
  (reply?.ListData ?? []).map(({ Legend, Value, Value1 }) => ({
    name: Legend ?? '',
    values: [(Value ?? 0) * times, ...when(series, Value1 ?? 0)],
  }))
