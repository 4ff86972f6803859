/*
 * Offers another goods group and product for an order line, as two select fields that depend on
 * each other. Choosing a group loads its products and takes the first; choosing a product sets the
 * unit. The caller reads the unit for display and the changes when saving, which compare the
 * present choice with the one at the start.
 */
import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import { apiService } from '@/services/api/api.service'
import { attempt, unrefused } from '@/services/api/read'
import { loading } from '@/services/dialogs/toast'
import type { Line } from './change-load'

interface Named {
  ID: number
  Code?: string
  DisplayName: string
}
interface GoodsGroup extends Named {
  GroupName?: string
  Unit?: string
}
interface Product extends Named {
  ProductName?: string
  PackingType?: number
  IsKg?: boolean
  IsLitre?: boolean
  PackingID?: number
}
const { DOD } = apiService.url

/** Loads rows whose display name has both code and name, so that a search finds either. */
async function namedRows<Row extends Named>(url: string, data: object, name: keyof Row): Promise<Row[]> {
  const rows = unrefused(await apiService.call<Row[] | undefined>({ url, data })) ?? []
  return rows.map(row => ({ ...row, DisplayName: [row.Code, row[name]].filter(Boolean).join(' - ') }))
}

/**
 * Types 1 to 3 decide the unit themselves: type 1 gives "Kg" with IsKg and "Tấn" without. For
 * other types the unit passed in stays.
 */
function unitOf({ PackingType, IsKg, IsLitre }: Product, unit?: string) {
  if (PackingType === 1) return IsKg ? 'Kg' : 'Tấn'
  if (PackingType === 2) return IsLitre ? 'Lít' : 'Khối'
  return PackingType === 3 ? 'SL' : unit
}

const select = <Row extends Named>(title: string, data: Row[], chosen?: Row) =>
  reactive(selectOne(title, 'DisplayName', 'ID', data, chosen)) as SelectOptions<Row>

export type ProductChoice = NonNullable<Awaited<ReturnType<typeof productChoice>>>

/** The select fields for another product of an order line. Null if the server offers no goods for it. */
export async function productChoice({ OPSGroupProductID: opsGroupID, GroupOfProductCode, ProductID, ...line }: Line) {
  const productsOf = ({ ID: groupOfProductID }: GoodsGroup) =>
    namedRows<Product>(DOD.Manager_OPSGroupProduct_ListProduct, { opsGroupID, groupOfProductID }, 'ProductName')

  const offered = await namedRows<GoodsGroup>(
    DOD.Manager_OPSGroupProduct_ListGroupOfProduct,
    { opsGroupID },
    'GroupName',
  )
  // If the line's group is no longer offered, the first one takes its place. This counts as the
  // starting choice, so it does not appear as a change by itself.
  const first = offered.find(({ Code }) => Code === GroupOfProductCode) ?? offered[0]
  if (!first) return null
  const goods = await productsOf(first)
  const groups = select('Nhóm hàng', offered, first)
  const products = select('Hàng hóa', goods, goods.find(({ ID }) => ID === ProductID) ?? goods[0])
  const chosen = () => [groups.lstSelected[0], products.lstSelected[0]] as [GoodsGroup, Product | undefined]
  const keys = () => JSON.stringify(chosen().map(row => row?.ID))
  const before = keys()

  const choice = reactive({
    selects: [groups, products],
    /** The unit of the chosen product. */
    unit: line.Unit,
    /** The fields to save when another product was chosen. */
    get changes() {
      // The IDs are compared, not whether something was tapped: going from product 5 to 6 and back
      // to 5 leaves nothing to save.
      if (keys() === before) return undefined
      const [{ ID: GroupProductID }, product] = chosen()
      return {
        GroupProductID,
        ProductID: product?.ID ?? null,
        ProductPackingID: product ? product.PackingID : line.ProductPackingID,
      }
    },
  })

  // The last group whose products arrived. A failed load returns to it, so that the group and the
  // product list keep matching; the unit, which was changed before loading, is put back as well.
  let loadedGroup = first
  groups.onSelect = async ([group]) => {
    const { unit } = choice
    choice.unit = group.Unit
    const rows = await attempt(productsOf(group))
    if (!rows) {
      groups.lstSelected = [loadedGroup]
      choice.unit = unit
      return
    }
    loadedGroup = group
    products.data = rows
    products.lstSelected = rows.slice(0, 1)
    if (rows.length) choice.unit = unitOf(rows[0], choice.unit)
    else loading.show({ template: 'Nhóm hàng chưa có hàng hóa' })
  }
  products.onSelect = ([product]) => void (choice.unit = unitOf(product, choice.unit))
  return choice
}
