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

interface Choice<Row> {
  field: FuelField
  title: string
  text: keyof Row
  id: keyof Row
  /** Where the receipt names the row. */
  by: 'SupplierID' | 'SupplierLocationID' | 'MaterialID' | 'VehicleID'
  /** The first row stands for one that is not offered. */
  orFirst?: boolean
  chosen?: () => unknown
  /** Loads the rows, if they are missing when the driver opens the field. */
  again?: () => unknown
}

/** The select fields for station, place, fuel and vehicle. They are locked once the request is approved. */
export function fuelChoices({ receipt, isStarred, hasPlaces }: Host) {
  const isLocked = computed((): boolean => !!receipt() && isFill(receipt()!))

  /** One select field. It shows what the receipt names, whoever has changed that. */
  function selectField<Row extends object>({ field, title, text, id, by, orFirst, chosen, again }: Choice<Row>) {
    const options = reactive({
      ...selectOne(title, text, id),
      isRequire: computed(() => isStarred(field)),
      isDisabled: isLocked,
      get lstSelected(): Row[] {
        const named = options.data.filter(row => row[id] === receipt()?.[by])
        return named.length || !orFirst || isLocked.value ? named : options.data.slice(0, 1)
      },
      set lstSelected([row]: Row[]) {
        receipt()![by] = row?.[id] as number | undefined
      },
      refill: again,
      onSelect: chosen,
    }) as SelectOptions<Row>
    return options
  }

  const station = selectField<FuelStation>({
    field: 'FuelStation',
    title: 'Cây xăng',
    text: 'Name',
    id: 'ID',
    by: 'SupplierID',
    chosen: () => attempt(offerPlaces(receipt()!)),
  })
  const place = selectField<FuelPlace>({
    field: 'Location',
    title: 'Địa điểm',
    text: 'LocationName',
    id: 'LocationID',
    by: 'SupplierLocationID',
    orFirst: true,
    again: () => attempt(offerPlaces(receipt()!)),
  })
  const fuel = selectField<Fuel>({
    field: 'Fuel',
    title: 'Nhiên liệu',
    text: 'Name',
    id: 'ID',
    by: 'MaterialID',
    again: () => chooseFuel(),
  })
  const vehicle = selectField<FuelVehicle>({
    field: 'VehicleNo',
    title: 'Số xe',
    text: 'VehicleCode',
    id: 'ID',
    by: 'VehicleID',
    chosen() {
      receipt()!.MaterialID = undefined
      void chooseFuel()
    },
  })

  /** Whose rows the lists of places and fuels hold: a station's, and a vehicle's. */
  const owners = new Map<object, number | undefined>()
  /** Fills a list, unless it holds these rows already. Late answers for another owner are dropped. */
  async function offer<Row extends object>(
    options: SelectOptions<Row>,
    owner: number | undefined,
    load: (owner?: number) => Promise<Row[]>,
  ) {
    if (owners.get(options) === owner && options.data.length) return
    owners.set(options, owner)
    options.data = []
    const rows = await load(owner)
    if (owners.get(options) === owner) options.data = rows
  }
  const offerPlaces = (receipt: FuelReceipt): Promise<void> =>
    offer(place, receipt.SupplierID, async id => (hasPlaces(receipt) ? placesOf(id) : []))
  const offerFuels = ({ VehicleID }: FuelReceipt) => offer(fuel, VehicleID, fuelsFor)

  /** If none is chosen, the vehicle's usual fuel is. */
  async function chooseFuel() {
    const held = receipt()!
    await attempt(offerFuels(held))
    held.MaterialID ??= fuel.data[0]?.ID
  }

  return {
    station,
    place,
    fuel,
    vehicle,

    async load() {
      ;[station.data, vehicle.data] = await Promise.all([fuelStations(), fuelVehicles()])
    },
    /** Loads the places and fuels that a receipt can name. */
    offers: (receipt: FuelReceipt) => Promise.all([offerFuels(receipt), offerPlaces(receipt)]),
  }
}
