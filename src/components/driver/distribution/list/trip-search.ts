import { computed, reactive, type Ref } from 'vue'
import { stopKind, type DITOMasterRow } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { distinct } from '@/services/values'
import type { TripList } from './trip-list-card'

interface SearchKind {
  ID: number
  Name: string
  placeholder: string
  /** The texts of a trip in which the search looks. */
  texts: (trip: DITOMasterRow) => (string | null | undefined)[]
}

const linesOf = ({ ListGroupProduct: lines }: DITOMasterRow) => lines ?? []
const deliveriesOf = ({ ListLocation: stops }: DITOMasterRow) =>
  (stops ?? []).filter(
    ({ LocationType, TypeOfLocationID }) => Number(LocationType ?? TypeOfLocationID) === stopKind.delivery,
  )

const kinds: SearchKind[] = [
  {
    ID: 1,
    Name: 'Mã đơn hàng',
    placeholder: ' Nhập mã đơn hàng',
    texts: trip => [distinct(linesOf(trip).map(({ OrderCode }) => OrderCode ?? '')).join(','), trip.OrderCode],
  },
  {
    ID: 2,
    Name: 'Tên điểm giao',
    placeholder: ' Nhập tên điểm giao',
    texts: trip => deliveriesOf(trip).map(({ LocationName }) => LocationName),
  },
  {
    ID: 3,
    Name: 'Tên hàng hóa',
    placeholder: ' Nhập tên hàng hóa',
    texts: trip => linesOf(trip).map(({ ProductName }) => ProductName),
  },
]

/** The lists that can be searched, with their numbers in the settings. */
const positions: Partial<Record<TripList, number>> = { distribution_new: 1, distribution_accept: 2 }

/**
 * Reads the numbers in a setting: a list of numbers or of records with an `ID`, a text with commas, or a single number.
 */
export function numbersOf(value: unknown): number[] {
  const entries: unknown[] = Array.isArray(value) ? value : typeof value === 'string' ? value.split(',') : [value]
  return entries
    .map(entry => Number(entry instanceof Object && 'ID' in entry ? entry.ID : (entry ?? NaN)))
    .filter(number => !Number.isNaN(number))
}

/** The fields by which a list can be searched. An empty list means that there is no search. */
export function searchKinds(list: TripList, { MobileTruckShowSearchFilters_Config: config }: SysSetting): SearchKind[] {
  const position = positions[list]
  if (!position || !numbersOf(config?.ListPositionApplyID).includes(position)) return []
  const fields = numbersOf(config?.ListFieldApplyID)
  return kinds.filter(({ ID }) => fields.includes(ID))
}

/** Filters the loaded trips while the driver types. Capitals don't matter, but accents do. */
export function useTripSearch(list: TripList, settings: Readonly<Ref<SysSetting>>) {
  const offered = computed(() => searchKinds(list, settings.value))
  const search = reactive({
    kinds: offered,
    kind: 1,
    text: '',
    finds(trip: DITOMasterRow): boolean {
      const kind = offered.value.find(({ ID }) => ID === search.kind) ?? offered.value[0]
      const wanted = search.text.trim().toLowerCase()
      return (
        !kind ||
        !wanted ||
        kind.texts(trip).some(text =>
          String(text ?? '')
            .toLowerCase()
            .includes(wanted),
        )
      )
    },
  })
  return search
}
