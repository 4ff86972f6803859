/*
 * Lets a customer choose goods to return and enter how much of each goes back. chooseGoods opens
 * the quantity dialog from within the save of the product list, while countAgain opens only the
 * quantity dialog, for one line. Both go through enterGoods, which fits the columns to the tenant
 * and the packing type and refuses lines without a usable amount. The entered lines leave the
 * dialogs through a local variable that the save callback fills, so undefined means that nothing
 * was saved.
 */
import { chooseRows } from '@/flows/ask'
import { enterQuantities, type QuantityColumn } from '@/flows/quantities/enter-quantities'
import type { TenantSettings } from '@/services/session/setting.service'
import { when } from '@/services/values'

/** A product that can be returned. */
export interface ReturnProduct {
  ID: number
  ProductName?: string
  ProductCode?: string
  GroupOfProductID?: number
  /** The type of packing. `PackingID` counts only if `TypeOfPackingID` is empty. */
  TypeOfPackingID?: number | string | null
  PackingID?: number | string | null
}

const measures = { Quantity: 'Số lượng', Ton: 'Tấn', CBM: 'Khối' } as const
type Measure = keyof typeof measures

/** Goods that the customer returns. `VCFTransfer` is the number of missing bottles. */
export interface ReturnGoods extends ReturnProduct, Record<Measure | 'VCFTransfer', number> {
  ProductID: number
}

/** The measure that each type of packing demands. */
const packings: Record<number, Measure | undefined> = { 42: 'Ton', 43: 'CBM', 44: 'Quantity' }

function getPackingRequirement({ TypeOfPackingID, PackingID }: ReturnProduct) {
  // The `||` passes over null, an empty string and 0 alike, so `PackingID` steps in for each of
  // them. IDs may be numbers or strings: 43 and '43' both lead to CBM. If both are missing,
  // parseInt gives NaN, which finds no entry, and no measure is demanded.
  const field = packings[parseInt(String(TypeOfPackingID || PackingID))]
  return field && { field, label: measures[field] }
}

const isMeasured = (goods: ReturnGoods) => {
  const required = getPackingRequirement(goods)
  // A demanded measure is the only one that counts: with packing type 42, Quantity 5 and Ton 0 is
  // refused. Without a demand, one measure above zero is enough. Missing bottles never make a line
  // count as measured.
  return required ? goods[required.field] > 0 : goods.Quantity > 0 || goods.Ton > 0 || goods.CBM > 0
}

export const nameOf = ({ ProductName, ProductCode }: ReturnProduct) => ProductName || ProductCode || ''

/** The columns to fill in. One tenant only counts, unless the type of packing demands a weight or a volume. */
function columnsFor({ IsRusko, IsTivernald }: TenantSettings): QuantityColumn<ReturnGoods>[] {
  const column = (caption: string, field: Measure | 'VCFTransfer', shown?: (line: ReturnGoods) => unknown) => ({
    caption,
    edit: field,
    // Goods and bottles are counted, weight and volume are measured.
    as: { grouped: true, integer: field !== 'Ton' && field !== 'CBM', positive: true },
    shown,
  })
  const isRequired = (field: Measure) => (line: ReturnGoods) => getPackingRequirement(line)?.field === field
  // The two columns have opposite `shown` tests, so a line gets either the starred field or the
  // plain one. `isHidden` drops only the plain one, which keeps a demanded measure enterable for
  // every tenant.
  const measure = (field: Measure, isHidden?: boolean) => [
    column(`${measures[field]} *`, field, isRequired(field)),
    ...when(
      !isHidden,
      column(measures[field], field, line => !isRequired(field)(line)),
    ),
  ]
  return [
    { caption: 'Tên hàng', text: nameOf },
    ...measure('Quantity'),
    ...when(IsTivernald, column('Số lượng chai thiếu', 'VCFTransfer')),
    ...measure('Ton', IsRusko),
    ...measure('CBM', IsRusko),
  ]
}

async function enterGoods(
  lines: ReturnGoods[],
  tenant: TenantSettings,
  how: { title: string; close: string; refusal: (line: ReturnGoods) => string },
): Promise<ReturnGoods[] | undefined> {
  let entered: ReturnGoods[] | undefined
  await enterQuantities(lines, {
    ...how,
    view: { columns: columnsFor(tenant) },
    check: line => (isMeasured(line) ? undefined : how.refusal(line)),
    checkTitle: 'Lỗi',
    // Hands the lines to the outer variable and reports success in one step; an array is truthy
    // even when it is empty.
    save: async lines => !!(entered = lines),
  })
  return entered
}

/**
 * Chooses goods and asks for their quantities. This replaces the earlier choice. Undefined: the earlier choice stays.
 */
export async function chooseGoods(products: ReturnProduct[], chosen: ReturnGoods[], tenant: TenantSettings) {
  let entered: ReturnGoods[] | undefined
  // Amounts start at zero, so isMeasured refuses the line until something is entered. An earlier
  // choice only ticks its rows again; its amounts are not carried over.
  const uncounted = (product: ReturnProduct): ReturnGoods => ({
    ...product,
    ...{ ProductID: product.ID, Quantity: 0, VCFTransfer: 0, Ton: 0, CBM: 0 },
  })
  await chooseRows({
    title: 'Chọn hàng hóa',
    rows: products,
    text: ({ ProductName, ProductCode }) => [ProductName, ProductCode].filter(Boolean).join('\n'),
    chosen: products.filter(({ ID }) => chosen.some(({ ProductID }) => ProductID === ID)),
    search: 'Nhập tên hàng hóa',
    close: 'Hủy',
    agree: 'Tiếp theo',
    missing: 'Vui lòng chọn ít nhất 1 hàng hóa',
    async save(ticked) {
      entered = await enterGoods(ticked.map(uncounted), tenant, {
        title: 'Nhập số lượng',
        close: 'Quay lại',
        refusal(line) {
          const label = getPackingRequirement(line)?.label
          return label
            ? `Vui lòng nhập ${label} > 0 cho hàng hóa: ${nameOf(line)}`
            : 'Vui lòng nhập ít nhất một trong các trường Số lượng/Tấn/Khối > 0 cho tất cả hàng hóa đã chọn'
        },
      })
      // If the user backs out of the quantities, `entered` is still undefined and the list is told
      // that nothing was saved.
      return !!entered
    },
  })
  return entered
}

export const countAgain = async (goods: ReturnGoods, tenant: TenantSettings): Promise<ReturnGoods | undefined> =>
  (
    await enterGoods([goods], tenant, {
      title: 'Chỉnh sửa số lượng',
      close: 'Hủy',
      refusal: line => `Vui lòng nhập ${getPackingRequirement(line)?.label ?? 'Số lượng/Tấn/Khối'} > 0`,
    })
  )?.[0]
