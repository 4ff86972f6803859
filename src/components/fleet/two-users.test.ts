/*
 * Plays meetings of two users on one receipt: one has it open and has begun to change it, the data
 * of the server is changed behind the page, and then the first one sends. `sample` picks the
 * receipts by kind and state and gives each a way to open it and, with `at`, to reach it in the
 * running tenant. Each entry of `testMeetings` then names the steps, the messages that the user
 * should read and the part of the post that matters. A change that the user can see has to be
 * told, a hidden one has to go out silently, and neither may be overwritten.
 */
import { screen, within } from '@testing-library/dom'
import type { ParamsOf, StateName } from '@/app/states'
import type { IncurredRepair, RegistryReceipt } from '@/records/fleet-requests'
import type { SysSetting } from '@/records/settings'
import { renewScreen } from '@/services/unsent'
import { receiptsOf, type ReceiptKind, type ReceiptState } from '../../../server/data/receipts'
import { tenants } from '../../../server/data/tenants'
import { createTenant, type Tenant } from '../../../server/tenant'
import type { Hand } from '../../../tests/lost-posts'
import { openApp } from '../../../tests/open-app'
import { inTurn, testMeetings } from '../../../tests/two-users'

const hasMoved = 'Trạng thái phiếu vừa được thay đổi, vui lòng kiểm tra lại.'
/**
 * Without a full stop, because the changes may follow after a colon. Where none are named, the
 * expected text adds the stop itself.
 */
const isChanged = 'Phiếu vừa được thay đổi, vui lòng kiểm tra lại'

/** A sample receipt of a driver's: it has the same number in each run. */
function sample(kind: ReceiptKind, state: ReceiptState, driver = 'driver') {
  // A tenant of its own, made only to learn numbers and old values. `driver` is the name of a user
  // and not of a tenant, so the first tenant may have to serve.
  const site = createTenant(tenants.find(({ id }) => id === driver) ?? tenants[0])
  const { item, fuel } = receiptsOf(site).find(
    receipt => receipt.kind === kind && receipt.state === state && receipt.driver.userName === driver,
  )!
  return {
    item,
    fuel,
    // Answers a function, so the app opens only when its meeting is played and not while the table
    // is built.
    open:
      <Name extends StateName>(screen: Name, settings?: SysSetting) =>
      () =>
        openApp(screen, {
          as: driver,
          params: { id: item.ID } as unknown as ParamsOf<Name>,
          // The given settings are laid over the usual ones; the rest stay as the tenant has them.
          prepare: (_, server) =>
            server.alter<SysSetting>('App_SYSSettingSystem', usual => ({ ...usual, ...settings })),
        }),
    /** The receipt as others see and change it. */
    at: (site: Tenant) => receiptsOf(site).find(receipt => receipt.item.ID === item.ID)!,
  }
}
/**
 * These are read once for the module. A meeting must change the receipt through `at(site)`:
 * changing the sample itself would not reach the server that the page talks to.
 */
const advance = sample('TypeOfReceiptInsurance', 'new')
const fuel = sample('fuel', 'toCorrect')
const repair = sample('TypeOfReceiptRepairSmall', 'toCorrect')
const namedRepair = sample('TypeOfReceiptRepairSmall', 'toCorrect', 'drimbu')
const incurred = sample('TypeOfReceiptRepairSmall_Custom', 'new', 'yelvo')
const inspection = sample('TypeOfReceiptRegistry', 'requestApproved', 'yelvo')
const devices = sample('TypeOfReceiptTransferSuggest', 'new', 'yelvo')
/**
 * The cast joins two kinds of request, since both keep their lines in `ListCost`.
 */
const costsOf = ({ item }: ReturnType<typeof inspection.at>) => (item as IncurredRepair & RegistryReceipt).ListCost!

/**
 * Takes the field and the text first and answers a step for `begin`, or one to be called with a
 * hand inside a longer step.
 */
const enter = (hint: string, text: string) => async (hand: Hand) =>
  hand.type(await screen.findByPlaceholderText(hint), text)

/** The office refuses a driver's repair, and says why. */
const refusal = {
  open: () => openApp('manager_repair_request_list_data', { as: 'dispatcher', params: { viewType: 2 } }),
  async begin({ user, type }: Hand) {
    await user.click(await screen.findByRole('tab', { name: 'Tất cả' }))
    // Each card may have a button `Từ chối`, so the card is found by the receipt's code and the
    // button looked for inside it.
    const card = (await screen.findByText(repair.item.ReceiptCode!)).closest<HTMLElement>('.card')!
    await user.click(within(card).getByRole('button', { name: 'Từ chối' }))
    await type(await screen.findByRole('textbox', { name: /^Từ chối/ }), 'Chưa cần')
  },
  send: ['Xác nhận'],
}

testMeetings({
  'what the office has changed goes out with what the driver has entered': {
    open: advance.open('driverFleetRequestInsurance'),
    begin: enter('Nhập ghi chú', 'Gấp'),
    // `void` keeps the assigned value from becoming the answer of the step.
    meanwhile: site => void (advance.at(site).item.Amount = 90_000),
    send: ['XÁC NHẬN'],
    told: [`${isChanged}: Số tiền: 90,000`],
    posted: { action: { ActionType: 'editInsurance', Item: { Amount: 90_000, Note: 'Gấp' } } },
  },
  'an expected amount, which the record keeps as a text, is named as one': {
    open: namedRepair.open('driverFleetRequestRepair'),
    begin: enter('Nhập ghi chú', 'Gấp'),
    // The figure is stored as a text but has to be read as an amount: `3000000` becomes 3,000,000
    // in the message.
    meanwhile: site => void (namedRepair.at(site).item.Note5 = '3000000'),
    send: ['XÁC NHẬN'],
    told: [`${isChanged}: Số tiền dự kiến: 3,000,000`],
    posted: { action: { ActionType: 'editRepair', Item: { Note5: '3000000', Note: 'Gấp' } } },
  },
  'what the form does not show is no news': {
    open: repair.open('driverFleetRequestRepair'),
    begin: enter('Nhập ghi chú', 'Gấp'),
    // The same change as in the meeting before, for a driver whose form lacks the field. It is
    // posted all the same, so it isn't lost.
    meanwhile: site => void (repair.at(site).item.Note5 = '3000000'),
    send: ['XÁC NHẬN'],
    told: [],
    posted: { action: { Item: { Note5: '3000000', Note: 'Gấp' } } },
  },
  'what the settings hide is no news: the work of an incurred repair': {
    open: incurred.open('driverFleetRequestRepairIncurred', {
      CustomReceiptRepair_ListMobileSetupFields: [{ ID: 3, IsHide: true }],
    }),
    begin: enter('Nhập địa điểm sửa chữa', 'Cai Lậy'),
    // The setting hides this field. The office's text must still go out, or saving the place would
    // undo it.
    meanwhile: site => void (incurred.at(site).item.Note1 = 'Thay lốp'),
    send: ['Lưu'],
    told: [],
    posted: { action: { Item: { Note1: 'Thay lốp', Note: 'Cai Lậy' } } },
  },
  'what the settings hide is no news: the note of an inspection': {
    open: inspection.open('driverFleetRequestRegistry', {
      ListSettingInfoFieldWhenCreateRegistrationRequest: [{ Field: 'Note', IsHidden: true }],
    }),
    // Saving a cost line sends the whole request with it, so the hidden note is at stake even
    // though only a popup is used.
    async begin({ tap, type }) {
      await tap('Chi tiết Phí đăng kiểm')
      await type((await screen.findAllByLabelText(/^Số tiền \*/)).at(-1)!, '560000')
    },
    meanwhile: site => void (inspection.at(site).item.Note = 'Gấp'),
    send: ['Lưu'],
    told: [],
    posted: { action: { Item: { Note: 'Gấp' } } },
  },
  'litres that the server works out from an amount are no news': {
    open: () =>
      openApp('driverFuelRequestDetail', {
        as: 'driver',
        params: { id: fuel.item.ID },
        // The flag has to be set before the page opens, since it decides that an amount is entered
        // in place of litres.
        prepare: site => void (fuel.at(site).fuel!.IsMobileInputFuelByAmount = true),
      }),
    begin: enter('Nhập số tiền', '500000'),
    // Stands for the server's own calculation: the litres change without anybody having entered
    // them.
    meanwhile: site => void (fuel.at(site).fuel!.QuantityRequest = 23),
    send: ['Lưu'],
    told: [],
    posted: { action: { Item: { QuantityRequest: 23, Amount: 500_000 } } },
  },
  'a driver whose request is approved while he changes it reads that his change is not stored': {
    open: advance.open('driverFleetRequestInsurance'),
    begin: enter('Nhập ghi chú', 'Gấp'),
    // The status itself has moved on, so the message must say that the note was not stored, and no
    // post is described.
    meanwhile: site => void (advance.at(site).state = 'requestApproved'),
    send: ['XÁC NHẬN'],
    told: ['Phiếu vừa được duyệt, nội dung bạn vừa sửa chưa được lưu.'],
  },
  'a driver who takes a figure back whose answer was lost stores the old one again': {
    open: advance.open('driverFleetRequestInsurance'),
    // The server has stored 123,000, but the page doesn't know. The driver then enters the amount
    // that he began with. Compared with the first reading nothing has changed, yet the old amount
    // must be sent, or 123,000 would remain.
    async begin(hand, tenant) {
      await enter('Nhập số tiền ứng', '123000')(hand)
      tenant.answer('writes', { fault: 'lost', times: 1 })
      await hand.tap('XÁC NHẬN', 'OK')
      await enter('Nhập số tiền ứng', String(advance.item.Amount))(hand)
    },
    meanwhile: site => void (advance.at(site).item.Note = 'Gấp'),
    send: ['XÁC NHẬN'],
    told: [`${isChanged}: Gấp`],
    posted: { action: { Item: { Amount: advance.item.Amount, Note: 'Gấp' } } },
  },
  'fuel that the office has given to another station is shown and sent with that': {
    open: fuel.open('driverFuelRequestDetail'),
    begin: enter('Nhập số lượng', '77'),
    // Only the ID of the station changes here. The post must also have the matching `itemSupplier`
    // and location, not those of the former station.
    meanwhile: site => void (fuel.at(site).fuel!.SupplierID = 701),
    send: inTurn(
      ({ tap }) => tap('Lưu'),
      async ({ tap }) => {
        // The second tap waits until the page shows the new station, so the driver sends what he
        // has seen.
        await screen.findByRole('button', { name: /^Cây xăng.*Tân Tạo/ })
        await tap('Lưu')
      },
    ),
    told: [isChanged],
    posted: {
      action: { Item: { QuantityRequest: 77, SupplierID: 701, itemSupplier: { ID: 701 }, SupplierLocationID: 7010 } },
    },
  },
  'a cost that the driver adds leaves the one that the office has corrected': {
    open: incurred.open('driverFleetRequestRepairIncurred'),
    // The new cost is already kept in the form when the office corrects the other one. The post
    // must join both: cost 900 with the office's 1000 and the driver's 903.
    async begin({ user, tap }) {
      await tap('+ Thêm chi phí')
      await user.click(await screen.findByRole('option', { name: 'Vật tư phụ' }))
      await tap('Tiếp tục', 'Lưu')
    },
    meanwhile: site => void (costsOf(incurred.at(site))[0].Amount = 1000),
    send: ['Lưu'],
    told: [isChanged],
    posted: {
      action: {
        Item: {
          ListCost: [
            { CostID: 900, Amount: 1000 },
            { CostID: 903, Amount: 1_030_000 },
          ],
        },
      },
    },
  },
  'a cost that the driver adds leaves a correction that his page has taken over meanwhile': {
    open: incurred.open('driverFleetRequestRepairIncurred'),
    // Stops one step earlier than the meeting before, with the popup still open while the page
    // reads its record again.
    async begin({ user, tap }) {
      await tap('+ Thêm chi phí')
      await user.click(await screen.findByRole('option', { name: 'Vật tư phụ' }))
      await tap('Tiếp tục')
    },
    meanwhile: site => void (costsOf(incurred.at(site))[0].Amount = 1000),
    async send({ tap }) {
      // The page takes over the correction here, so nothing is left to tell when it is sent. The
      // first `Lưu` keeps the cost, the second sends the form.
      await renewScreen()
      await tap('Lưu', 'Lưu')
    },
    told: [],
    posted: { action: { Item: { ListCost: [{ Amount: 1000 }, { CostID: 903 }] } } },
  },
  'the popup of a cost shows what the office has corrected in it, and keeps the driver’s figure': {
    open: inspection.open('driverFleetRequestRegistry'),
    async begin({ tap, type }) {
      await tap('Chi tiết Phí đăng kiểm')
      await type((await screen.findAllByLabelText(/^Số tiền \*/)).at(-1)!, '560000')
    },
    // The office changes the end date, which the popup shows, and `Amount`, which it doesn't. The
    // driver's own entry is in `Price`, so the two do not collide.
    meanwhile: site =>
      Object.assign(costsOf(inspection.at(site))[0], { Amount: 7, ExpiredDate: '2031-05-06T00:00:00' }),
    send: inTurn(
      ({ tap }) => tap('Lưu'),
      async ({ tap }) => {
        // The first `Lưu` is answered with a message and leaves the popup open. `follow` has then
        // put the new date into it, while the 560,000 stays.
        within(screen.getByRole('dialog')).getByText('06/05/2031')
        await tap('Lưu')
      },
    ),
    told: [isChanged],
    posted: { action: { Item: { ListCost: [{ Price: 560_000, Amount: 7, ExpiredDate: '2031-05-06T00:00:00' }] } } },
  },
  'a cost that the page reads again while its popup opens is saved, with what the office has entered': {
    open: inspection.open('driverFleetRequestRegistry'),
    async begin({ tap, type }, tenant) {
      // The list of fees comes late, so the page reads its lines again while `openCost` still
      // waits for it. The popup then holds a line that the page has replaced, and must find the
      // present one by its ID.
      tenant.answer('Mobile_Driver_ReceiptRegistryTypeOfCost_AllList', { fault: 'late', seconds: 0.2, times: 1 })
      await tap('Chi tiết Phí đăng kiểm')
      await renewScreen()
      await type((await screen.findAllByLabelText(/^Số tiền \*/)).at(-1)!, '560000')
    },
    // The popup has no such entry. The 7 reaches the post only because `save` starts from the
    // present line and lays the entries over it.
    meanwhile: site => void (costsOf(inspection.at(site))[0].Amount = 7),
    async send({ tap }) {
      // A second reading brings in the 7 before the line is sent, so there is no news for the
      // driver.
      await renewScreen()
      await tap('Lưu')
    },
    told: [],
    posted: { action: { Item: { ListCost: [{ Price: 560_000, Amount: 7 }] } } },
  },
  'a device that the page reads again while its form is open is changed': {
    open: devices.open('driverFleetRequestDelivery'),
    async begin(hand) {
      await hand.tap('CHI TIẾT')
      await enter('Nhập số KM hiện tại', '200000')(hand)
    },
    // The note belongs to the request and not to the device, but it makes the page read a changed
    // record.
    meanwhile: site => void (devices.at(site).item.Note = 'Gấp'),
    async send({ tap }) {
      await renewScreen()
      // `CHỈNH SỬA` puts the device back into the request, which `XÁC NHẬN` then sends. The form
      // was opened on a line from before the reading, and its new figure must still land in the
      // right one.
      await tap('CHỈNH SỬA', 'XÁC NHẬN')
    },
    told: [],
    posted: { Item: { Note: 'Gấp', ListDetail: [{ CurrentValue: 200_000 }] } },
  },
  'a device of a request that has been approved meanwhile stays as it is, and the driver knows': {
    open: devices.open('driverFleetRequestDelivery'),
    async begin(hand) {
      await hand.tap('CHI TIẾT')
      await enter('Nhập số KM hiện tại', '200000')(hand)
    },
    // After this the request can't be changed, so `CHỈNH SỬA` alone must bring the message.
    meanwhile: site => void (devices.at(site).state = 'requestApproved'),
    async send({ tap }) {
      await renewScreen()
      await tap('CHỈNH SỬA')
    },
    told: [`${isChanged}.`],
  },
  'a cost that the office has removed meanwhile is not changed, and the driver knows': {
    open: incurred.open('driverFleetRequestRepairIncurred'),
    begin: ({ tap }) => tap('Chi tiết Công sửa chữa'),
    // Empties the stored list in place, so the line that the popup was opened for no longer
    // exists.
    meanwhile: site => void costsOf(incurred.at(site)).splice(0),
    async send({ tap }) {
      await renewScreen()
      await tap('Lưu')
    },
    told: [`${isChanged}.`],
  },
  'the office refuses a request whose driver has just corrected its note': {
    ...refusal,
    // The receipt gets a copy of its item with the new note, and its state moves with it. The
    // office must read the note, at the end of the message and whatever lies between, and its
    // refusal still goes out.
    meanwhile: site =>
      Object.assign(repair.at(site), { state: 'corrected', item: { ...repair.at(site).item, Note: 'Gấp' } }),
    told: [/^Phiếu vừa được thay đổi[^]*Gấp$/],
    posted: { request: { ReceiptID: repair.item.ID, RejectReason: 'Chưa cần', Action: 0 } },
  },
  'the office reads which costs a driver has entered since it opened his inspection': {
    // Opens the driver's page as the office sees it, with `isManager`, so this meeting ends in an
    // approval and not in a saved form.
    open: () =>
      openApp('driverFleetRequestRegistry', {
        as: 'approver',
        params: { id: inspection.item.ID, isManager: true } as unknown as ParamsOf<'driverFleetRequestRegistry'>,
      }),
    begin: ({ tap }) => tap('Duyệt'),
    // Only the price of one line changes; the message must name the fee with its new price,
    // 350,000.
    meanwhile: site => void (costsOf(inspection.at(site))[0].Price = 350_000),
    send: ['Xác nhận'],
    told: [/^Phiếu vừa được thay đổi[^]*Phí đăng kiểm: 350,000$/],
  },
  'a request that a colleague has approved is not refused, however often one tries': {
    ...refusal,
    // The same message is expected twice: trying again must not get the refusal through.
    meanwhile: site => void (repair.at(site).state = 'approved'),
    told: [hasMoved, hasMoved],
  },
})
