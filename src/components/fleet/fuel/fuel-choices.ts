import { computed, reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import type { Fuel, FuelPlace, FuelReceipt, FuelStation, FuelVehicle } from '@/records/fuel'
import { attempt } from '@/services/api/read'
import { isFill, type FuelField } from './fuel-fields'
import { fuelStations, fuelVehicles, fuelsFor, placesOf } from './fuel-receipts'

interface Host {
  /** Undefined until the receipt is loaded. */
  receipt(): FuelReceipt | undefined
  isStarred(field: FuelField): boolean
  hasPlaces(receipt: FuelReceipt): boolean
}

/** The lists that depend on a receipt's station and vehicle. */
export interface Belongings {
  fuels: Fuel[]
  places: FuelPlace[]
}

/** The select fields for station, place, fuel and vehicle. They are locked once the request is approved. */
export function fuelChoices({ receipt, isStarred, hasPlaces }: Host) {
  const isLocked = computed((): boolean => !!receipt() && isFill(receipt()!))

  /** One select field. `again` loads its rows if they are missing when the driver opens it. */
  const selectField = <Row extends object>(
    field: FuelField,
    title: string,
    [text, id]: [keyof Row, keyof Row],
    onSelect: (selection: Row[]) => void,
    again?: () => unknown,
  ) => {
    const options = reactive({
      ...selectOne(title, text, id),
      isRequire: computed(() => isStarred(field)),
      isDisabled: isLocked,
      mayOpen() {
        if (!options.data.length && !isLocked.value) again?.()
        return true
      },
      onSelect,
    }) as SelectOptions<Row>
    return options
  }

  const station = selectField<FuelStation>('FuelStation', 'Cây xăng', ['Name', 'ID'], ([row]) => {
    receipt()!.SupplierID = row?.ID
    void offerPlaces()
  })
  const place = selectField<FuelPlace>(
    'Location',
    'Địa điểm',
    ['LocationName', 'LocationID'],
    ([row]) => (receipt()!.SupplierLocationID = row?.LocationID),
    () => offerPlaces(),
  )
  const fuel = selectField<Fuel>(
    'Fuel',
    'Nhiên liệu',
    ['Name', 'ID'],
    ([row]) => (receipt()!.MaterialID = row?.ID),
    () => offerFuels(),
  )
  const vehicle = selectField<FuelVehicle>('VehicleNo', 'Số xe', ['VehicleCode', 'ID'], ([row]) => {
    receipt()!.VehicleID = row?.ID
    void offerFuels()
  })

  /**
   * Loads the rows that depend on another field's `choice`, and selects the first. Late answers for an old choice are
   * dropped.
   */
  async function follow<Row extends object>(
    options: SelectOptions<Row>,
    choice: 'SupplierID' | 'VehicleID',
    load: (id?: number) => Promise<Row[]>,
  ) {
    const id = receipt()![choice]
    function offer(rows: Row[]) {
      Object.assign(options, { data: rows, lstSelected: rows.slice(0, 1) })
      options.onSelect!(options.lstSelected)
    }
    offer([])
    const rows = await attempt(load(id))
    if (rows && id === receipt()![choice]) offer(rows)
  }
  const offerFuels = (): Promise<void> => follow(fuel, 'VehicleID', fuelsFor)
  const offerPlaces = (): Promise<void> =>
    follow(place, 'SupplierID', async id => (hasPlaces(receipt()!) ? placesOf(id) : []))

  return {
    station,
    place,
    fuel,
    vehicle,

    async load() {
      ;[station.data, vehicle.data] = await Promise.all([fuelStations(), fuelVehicles()])
    },

    async belongingsOf(receipt: FuelReceipt): Promise<Belongings> {
      const isNew = !(receipt.ID > 0)
      const [fuels, places] = await Promise.all([
        fuelsFor(isNew ? vehicle.data[0]?.ID : receipt.VehicleID),
        hasPlaces(receipt) ? placesOf(isNew ? station.data[0]?.ID : receipt.SupplierID) : [],
      ])
      return { fuels, places }
    },

    /**
     * Selects the receipt's own rows or, for a new receipt, the first of each list. If a row is no longer offered, the
     * receipt keeps its ID until the driver chooses another row.
     */
    take(receipt: FuelReceipt, { fuels, places }: Belongings): Partial<FuelReceipt> {
      const choose = <Row extends object>(options: SelectOptions<Row>, id: number | undefined, orFirst: boolean) => {
        const named = options.data.filter(row => row[options.dataValueField] === id)
        options.lstSelected = named.length || !orFirst ? named : options.data.slice(0, 1)
        return (options.lstSelected[0]?.[options.dataValueField] as number | undefined) ?? id
      }
      fuel.data = fuels
      place.data = places
      const isNew = !(receipt.ID > 0)
      const known: Partial<FuelReceipt> = isNew ? {} : receipt
      return {
        SupplierID: choose(station, known.SupplierID, isNew),
        SupplierLocationID: choose(place, known.SupplierLocationID, !isFill(receipt)),
        MaterialID: choose(fuel, known.MaterialID, isNew),
        VehicleID: choose(vehicle, known.VehicleID, isNew),
      }
    },
  }
}
