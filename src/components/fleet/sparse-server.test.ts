/*
 * Runs the request forms against servers whose replies differ from what was posted: fields are
 * missing, worked out or added, lists are filtered more strictly, or pages are cut short. Each
 * case first alters the simulated server, then files or approves something, and at last counts
 * what was stored or posted. Most hazards show only after a lost answer, when the app has to
 * recognise its own request among the altered ones, so `openForm` and `sendTwice` carry most of
 * the cases.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test } from 'vitest'
import type { Operation } from '@/app/endpoints'
import type { StateName } from '@/app/states'
import type { EquipmentRequest } from '@/records/fleet-requests'
import type { ManagerReceipt } from '@/records/receipts'
import { goState } from '@/services/navigation'
import { loginService } from '@/services/session/login.service'
import { receiptsOf, type Receipt } from '../../../server/data/receipts'
import { operations } from '../../../server/operations/index'
import { handOf, type Hand } from '../../../tests/lost-posts'
import { openApp, type TestTenant } from '../../../tests/open-app'

interface Form extends Hand {
  tenant: TestTenant
  /** What has been filed since the form was opened. */
  filed(): Receipt[]
}

/** Opens a new request, which needs no photo. */
async function openForm(as: string, state: StateName, prepare: (server: TestTenant) => void): Promise<Form> {
  let count = 0
  // Not each user name is the ID of a tenant; such users belong to the first one.
  const site = (tenant: TestTenant) => tenant.tenants.find(({ id }) => id === as) ?? tenant.tenants[0]
  const { tenant, user } = await openApp('driverFleetRequest', {
    as,
    // Counted after `prepare` and before the form opens. `filed` cuts off that many receipts from
    // the front, so it relies on new ones being appended.
    prepare: (own, server) => void (prepare(server), (count = receiptsOf(own).length)),
  })
  // Has to be switched off before `goState` opens the form, or a photo could be asked for.
  loginService.userInfo.isHasFleetPODRequest = false
  await screen.findAllByRole('button', { name: 'CHI TIẾT' })
  // The ID -1 opens a blank request. The cast only satisfies the parameter types, as `state` may
  // be another form.
  goState(state as 'driverFuelRequestDetail', { id: -1 })
  return { tenant, filed: () => receiptsOf(site(tenant)).slice(count), ...handOf({ user }) }
}
const field = (hint: string) => screen.findByPlaceholderText(hint)

/** The server fills in what the driver has left empty. */
const worksOut = (server: TestTenant, operation: Operation, fields: object) =>
  server.alter<{ ID: number }>(operation, reply => (reply.ID > 0 ? { ...reply, ...fields } : reply))

/** The answer to a form's post is lost, and the driver taps once more. */
async function sendTwice({ tenant, tap, filed }: Form, button: string) {
  // Set before the first tap. That tap stores the request without the form learning of it, and
  // `OK` closes the message.
  tenant.answer('writes', { fault: 'lost', times: 1 })
  await tap(button, 'OK', button)
  // The form of a new request must be gone by now, which shows that the second tap has succeeded.
  // The count then tells whether it did so by finding the first request or by filing another.
  await waitFor(() => expect(screen.queryByText(/^(TẠO MỚI|Không rõ)/)).toBeNull())
  expect(filed()).toHaveLength(1)
}

async function addDevice({ tap, choose, type }: Form, name: string) {
  await tap('Thêm thiết bị')
  await choose(/^Loại thiết bị/, 'Dụng cụ chằng buộc')
  await choose(/^Thiết bị/, name)
  await choose(/^Tình trạng/, 'Mới')
  // Both readings are filled in, and 0 counts as an entry.
  for (const hint of ['Nhập số KM ban đầu', 'Nhập số KM hiện tại']) await type(await field(hint), '0')
  await tap('THÊM MỚI')
}

/** Other companies' servers send fewer fields than ours, or work out some of them. */
test.each<[string, () => Promise<void>]>([
  [
    'a request is corrected at once after it was filed, though the blank one has no status',
    async () => {
      // Only the blank record loses its status; stored ones keep theirs. The page thus goes from
      // no status to a real one when the request is filed.
      const form = await openForm('driver', 'driverFleetRequestRepair', server =>
        server.alter<{ ID: number }>('Mobile_Driver_FleetRequest_Item', reply =>
          reply.ID > 0 ? reply : { ...reply, StatusID: undefined },
        ),
      )
      await form.type(await field('Nhập nội dung sửa chữa'), 'Vá lốp')
      await form.type(await field('Nhập ghi chú'), 'Sau')
      await form.tap('XÁC NHẬN')
      // Waits until the same page has become the form of the stored request. Typing earlier would
      // still go to the blank one.
      await screen.findByText('CHỈNH SỬA YÊU CẦU SỬA CHỮA')
      await form.type(await field('Nhập ghi chú'), 'Trước')
      await form.tap('XÁC NHẬN')
      await screen.findByText('Sửa yêu cầu sửa chữa thành công !!!')
      // One entry with the later note proves both that the correction arrived and that it did not
      // file a second request.
      expect(form.filed().map(({ item }) => item.Note)).toEqual(['Trước'])
    },
  ],
  [
    'a repair is filed once, though the server works out its amount',
    async () => {
      // Each stored repair reads back with amounts that the driver never entered, so a comparison
      // of all fields would not recognise it after the lost answer.
      const form = await openForm('driver', 'driverFleetRequestRepair', server =>
        worksOut(server, 'Mobile_Driver_FleetRequest_Item', { Amount: 850_000, Note5: '850000' }),
      )
      await form.type(await field('Nhập nội dung sửa chữa'), 'Vá lốp')
      await form.type(await field('Nhập ghi chú'), 'Sau')
      await sendTwice(form, 'XÁC NHẬN')
    },
  ],
  [
    'fuel is asked for once: its amount is worked out, and only named statuses are listed',
    async () => {
      const form = await openForm('driver', 'driverFuelRequestDetail', server => {
        worksOut(server, 'Mobile_Driver_ReceiptMaterial_Item', { Amount: 1_080_000 })
        // A list asked for without statuses comes back empty. A search for the lost request finds
        // it only if it names them.
        server.answer('Mobile_Driver_ReceiptMaterial_List', request =>
          request.body.filter.ListStatusID.length ? operations.Mobile_Driver_ReceiptMaterial_List!(request) : [],
        )
      })
      await form.type(await field('Nhập số lượng'), '50')
      await sendTwice(form, 'Tạo phiếu')
    },
  ],
  [
    'devices are asked for once, and further ones are no news, though the server adds fields to their lines',
    async () => {
      const form = await openForm('yelvo', 'driverFleetRequestDelivery', server =>
        server.alter<EquipmentRequest>('Mobile_Driver_ReceiptExportSuggest_Item', reply => ({
          ...reply,
          ListDetail: reply.ListDetail?.map((line, i) => ({ ...line, ID: i + 1, StatusID: 1, SerialNumber: null })),
        })),
      )
      await addDevice(form, 'Bạt phủ')
      await sendTwice(form, 'XÁC NHẬN')

      // Opens the stored request again to add a second device, so that the next post is an edit.
      goState('driverFleetRequestDelivery', { id: form.filed()[0].item.ID })
      await screen.findByText('Bạt phủ')
      await addDevice(form, 'Dây tăng đơ 5 m')
      // The answer is lost, and the next reading, too.
      form.tenant.answer('writes', { fault: 'lost', times: 1 })
      form.tenant.answer('all', { fault: 'cut', every: 3, times: 1 })
      await form.tap('XÁC NHẬN')
      await screen.findByText(/Mất kết nối/)
      await form.tap('OK', 'XÁC NHẬN')
      // The empty objects match any line, but the array must have exactly two. A retry that added
      // the device again would have three.
      const edited = { ActionType: 'edit', Item: { ListDetail: [{}, {}] } }
      const posts = () => form.tenant.calls('Mobile_Driver_ReceiptExportSuggest_Action')
      // Sending the edit twice does no harm, as each post carries the full list; a second `add`
      // would.
      await waitFor(() => expect(posts()).toMatchObject([{ ActionType: 'add' }, edited, edited]))
    },
  ],
  [
    'a receipt is approved whose code many others begin with, though the server sends short pages',
    async () => {
      const list: Operation = 'Mobile_ManagerReceipt_List'
      const { tenant, user } = await openApp('manager_fuel_request_list_data', {
        as: 'dispatcher',
        params: { viewType: 3 },
        prepare: (site, server) => {
          const fuel = receiptsOf(site).filter(({ kind, state }) => kind === 'fuel' && state === 'new')
          // The first code is `NL-10`, the next ones are `NL-101`, `NL-102` and so on, so a search
          // for the first matches them all.
          fuel.forEach(({ item }, i) => (item.ReceiptCode = i ? `NL-10${i}` : 'NL-10'))
          // However many are asked for, at most two receipts come per page, so the wanted one may
          // not be on the first.
          server.answer(list, ({ body: { request }, ...more }) =>
            operations[list]!({ ...more, body: { request: { ...request, PageSize: Math.min(request.PageSize, 2) } } }),
          )
        },
      })
      // A text given as a string must match as a whole, so the card of `NL-101` is not taken.
      const card = (await screen.findByText('NL-10')).closest<HTMLElement>('.card')!
      await user.click(within(card).getByRole('button', { name: 'Duyệt yêu cầu' }))
      await handOf({ user }).tap('Xác nhận')
      await waitFor(() => expect(tenant.calls('Mobile_ManagerReceipt_Action')).toHaveLength(1))
      // The card looks right in either case; only the posted number shows which receipt was
      // approved.
      const { ReceiptID } = (tenant.calls('Mobile_ManagerReceipt_Action') as { request: ManagerReceipt }[])[0].request
      expect(receiptsOf(tenant.tenants[0]).find(({ item }) => item.ID === ReceiptID)!.item.ReceiptCode).toBe('NL-10')
    },
  ],
])('%s', (_, work) => work())
