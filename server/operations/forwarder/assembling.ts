/*
 * Gives six sample assembly orders per tenant and lets a driver look one up, carry it through its
 * work and attach photos. An order goes from waiting to running to complete, and a step out of
 * turn is refused with an Error. Every operation finds its order through find and changes the held
 * object in place, so the next lookup shows the new state.
 */
import { assemblingStatus, type AssemblingOrder } from '../../../src/records/assembling.ts'
import type { PODFile, StoredPhoto } from '../../../src/records/files.ts'
import { drivers, vehicles } from '../../data/company.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'

/**
 * Photos are held beside the order rather than in it, so looking up an order does not send them
 * along.
 */
interface Work {
  order: AssemblingOrder
  photos: (StoredPhoto & { ID: number })[]
}

const { waiting, running, complete } = assemblingStatus

/** LD100 to LD105: put up and taken down in turn, most of them still to be begun. */
const orders = (): Work[] =>
  Array.from({ length: 6 }, (_, i) => ({
    photos: [],
    order: {
      OrderID: 7100 + i,
      OrderCode: `LD${100 + i}`,
      StatusID: i === 4 ? complete : waiting,
      IsReturn: i % 2 === 1,
      LocationToCellphone: drivers[i].phone,
      VehicleRegno: vehicles[i].plate,
      DriverName: drivers[i].name,
      DITOMasterCode: `DI2610-${100 + i}`,
      ProductCode: ['TU-MAT-350', 'KE-TRUNG-BAY', 'MAY-LOC-RO'][i % 3],
      ATD: i === 4 ? new Date(Date.now() - 5_400_000).toISOString() : null,
      ATA: i === 4 ? new Date(Date.now() - 1_800_000).toISOString() : null,
    },
  }))

const find = (tenant: Tenant, is: (order: AssemblingOrder) => boolean) =>
  tenant.data(orders).find(({ order }) => is(order))

interface Action {
  ActionType: 'start' | 'completed' | 'addFiles' | 'deleteFile'
  OrderID: number
  ListFile?: PODFile[]
  ID?: number
}

/** What is put up or taken down at customers' places. */
export const assembling: Operations = {
  // Spaces around the code and its case do not matter: " ld103 " finds LD103.
  Assembling_Get: ({ body, tenant }: Request<{ orderCode: string }>) =>
    find(tenant, ({ OrderCode }) => OrderCode === body.orderCode.trim().toUpperCase())?.order ?? {
      Error: `Không tìm thấy đơn hàng ${body.orderCode}.`,
    },

  Assembling_Action({ body: { action }, tenant }: Request<{ action: Action }>) {
    const work = find(tenant, ({ OrderID }) => OrderID === action.OrderID)
    if (!work) return { Error: 'Đơn hàng không còn tồn tại.' }
    const { order, photos } = work
    const now = new Date().toISOString()
    switch (action.ActionType) {
      case 'start':
        if (order.StatusID !== waiting) return { Error: 'Đơn hàng đã được bắt đầu.' }
        // ATD is set when the work starts and ATA when it ends, each once, because the state check
        // before it lets every step happen a single time.
        Object.assign(order, { StatusID: running, ATD: now })
        break
      case 'completed':
        if (order.StatusID !== running) return { Error: 'Đơn hàng không ở trạng thái đang thực hiện.' }
        Object.assign(order, { StatusID: complete, ATA: now })
        break
      case 'addFiles':
        // Numbering goes on from the last photo, or starts from the order's ID times 100: the
        // first photo of order 7102 gets 710201. Reading the last ID inside the loop gives several
        // files in one request different numbers.
        for (const { FilePath } of action.ListFile ?? [])
          photos.push({ ID: (photos.at(-1)?.ID ?? order.OrderID * 100) + 1, AttachmentFile: FilePath })
        break
      case 'deleteFile':
        // The new array must be assigned to work itself; the local photos still refers to the old
        // one.
        work.photos = photos.filter(({ ID }) => ID !== action.ID)
    }
    return {}
  },

  Assembling_OrderFileList: ({ body, tenant }: Request<{ id: number }>) =>
    find(tenant, ({ OrderID }) => OrderID === body.id)?.photos ?? [],
}
