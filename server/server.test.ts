/*
 * Tests the server from two sides. Some tests open the app and go through apiService, signing in
 * as other users through mgr, so that requests, rights and replies are covered together. The
 * others call createServer and work on a tenant's data functions or operations directly. Actions
 * change records in place, so within a test the order of steps matters: later checks read what
 * earlier steps left behind. Trips are mostly picked by state or customer, and the tests therefore
 * need sample data that has such trips.
 */
import { afterEach, expect, test } from 'vitest'
import { paidIn } from '@/records/cod'
import { listKind, type DITOMaster } from '@/records/distribution'
import type { EPOD } from '@/records/epod'
import type { Notification } from '@/records/notification'
import { apiService } from '@/services/api/api.service'
import { settingService } from '@/services/session/setting.service'
import { mgr } from '@/services/session/sign-in-client'
import { distinct } from '@/services/values'
import { closeApp, openApp } from '../tests/open-app'
import { takeAction } from './actions/index'
import { fullName, type Account } from './data/accounts'
import { ownCustomer } from './data/company'
import { siteContainerTrips } from './data/container'
import { giveTrip, siteTrips, tripDrivers, tripsOf } from './data/distribution'
import { loadPart } from './data/load-part'
import { sampleMessages } from './data/push-messages'
import { receiptsOf } from './data/receipts'
import { chosenTrips, customersOf } from './data/site-trips'
import { flagged } from './data/sites/flagged'
import { tripID } from './data/trips/index'
import { waitingOrders } from './data/waiting-orders'
import { gather } from './gather'
import { createServer } from './index'
import type { Fault } from './line'
import { notifications } from './operations/general/notifications'
import { signing } from './operations/general/signing'
import type { Answer, Request } from './tenant'

// Runs after the tests that never open the app too, so closeApp has to cope with nothing being
// open.
afterEach(closeApp)

// The merged record drops the file level: the names of the exports are gone and their keys stand
// side by side. That is why a key held by two files must be an error, as one value would otherwise
// silently replace the other.
test('a folder is one record; what two files hold, or a file under another name, is a mistake', () => {
  expect(gather({ './stop-notes.ts': { stopNotes: { a: 1 } }, './trip.ts': { trip: { b: 2 } } })).toEqual({
    a: 1,
    b: 2,
  })
  expect(() => gather({ './trip.ts': { trip: { a: 1 } }, './steps.ts': { steps: { a: 2 } } })).toThrow(
    './steps.ts holds a',
  )
  // The expected export is the file name in camel case, so stop-notes.ts has to export stopNotes.
  expect(() => gather({ './stop-notes.ts': { notes: {} } })).toThrow('"stopNotes"')
})

test('a sample trip has a driver of its own, who finds it by its code', async () => {
  await openApp('distribution_accept', { as: 'little' })
  const { url, call } = apiService
  expect(await call({ url: url.DOD.Distribution_Item, data: { id: tripID('IT-1') } })).toMatchObject({
    Code: 'IT-1',
    ListCOD: null,
  })
  // The exact counts show that the driver has this one running trip and nothing else to accept or
  // start.
  expect(await call({ url: url.DOD.Distribution_TotalMaster })).toEqual({
    NumOfTripNew: 0,
    NumOfTripAccept: 0,
    NumOfTripRun: 1,
  })
})

// Both rows run the same steps. The kind builds the endpoint names, such as Distribution_Item or
// Container_Item, and the note carries the ID and item fields that this kind of trip uses.
test.each([
  ['delivery', 'driver', 'Distribution', 101001, { DITOMasterID: 101001, DITOItem: { Note1: 'Cổng sau' } }],
  ['container', 'container', 'Container', 9101, { COTOMasterID: 9101, COTOItem: { Note1: 'Cổng sau' } }],
] as const)('driver, dispatcher and customer see and change the same %s trip', async (_, driver, kind, id, note) => {
  await openApp('KPI', { as: 'dispatcher' })
  const { url, call } = apiService
  const read = () => call<{ Code: string; Note1?: string }>({ url: url.DOD[`${kind}_Item`], data: { id } })
  const window = { dtfrom: '2020-01-01T00:00:00Z', dtto: '2050-01-01T00:00:00Z' }
  const list = () =>
    call<object[]>({ url: url.DOD[`${kind}_MasterList`], data: { ...window, TypeID: listKind.accepted } })

  // The office asks before the driver has opened his list: both see the same trips.
  const { Code } = await read()
  // Without this check, two reads that both came back without a Code could still agree further
  // down.
  expect(Code).toBeTruthy()
  const all = await list()
  // The customer writes the note, and the loop below reads it as the others. A copy of the trip
  // kept for each user would fail there.
  await mgr.auth4.login('customer', 'demo')
  expect(await list()).toEqual(all)
  expect(
    await call({ url: url.DOD[`${kind}_Action`], data: { action: { ActionType: 'notedriver', ...note } } }),
  ).toEqual({})
  for (const userName of [driver, 'dispatcher', 'everyone']) {
    await mgr.auth4.login(userName, 'demo')
    expect(await read()).toMatchObject({ Code, Note1: 'Cổng sau' })
  }
  // The driver's list must be a true part of the full one: shorter, and with every entry found in
  // it unchanged.
  await mgr.auth4.login(driver, 'demo')
  const own = await list()
  expect(own.length).toBeLessThan(all.length)
  expect(all).toEqual(expect.arrayContaining(own))
  // Other drivers' trips are none of his business.
  await mgr.auth4.login('consent', 'demo')
  // A trip that isn't his reads as nothing at all, not as an error.
  expect(await read()).toBeFalsy()
})

// giveTrip returns undefined when it succeeds and a message when it refuses, so the checks look at
// its result and then at both drivers' lists.
test('a trip that the office gives to another driver is his to accept, where its hour puts it', () => {
  const [tenant] = createServer().tenants
  const [one, other] = tripDrivers(tenant)
  const newTrips = (driver: typeof one) => tripsOf(tenant, driver).filter(({ state }) => state === 'new')
  // The other one was to go along.
  const trip = tripsOf(tenant, one).find(({ state, record }) => state === 'accepted' && record.DriverID2)!
  // The new driver is the one who was second on this trip. The handover must therefore also clear
  // DriverID2, or he would accompany himself.
  expect(trip.record.DriverID2).toBe(other.userID)
  expect(giveTrip(tenant, trip, other.userID)).toBeUndefined()
  expect(tripsOf(tenant, one)).not.toContain(trip)
  expect(newTrips(other)).toContain(trip)
  expect(trip.record).toMatchObject({ DriverName1: fullName(other), DriverTel1: other.phone, DriverID2: 0 })
  // The list is copied before sorting because sort works in place. Otherwise both sides would be
  // the same array and the check could never fail.
  const hours = newTrips(other).map(({ record }) => String(record.ETD))
  expect(hours).toEqual([...hours].sort())

  // Whoever refuses it can be given it again, perhaps with another truck.
  trip.state = 'rejected'
  // Here the trip already belongs to this driver. Giving it to him again must still bring it back
  // from rejected to new.
  expect(giveTrip(tenant, trip, other.userID)).toBeUndefined()
  expect(newTrips(other)).toContain(trip)

  // He drives one trip at a time.
  const running = tripsOf(tenant, one).find(({ state }) => state === 'running')!
  expect(giveTrip(tenant, running, other.userID)).toMatch(/đang chạy chuyến khác/)
  expect(tripsOf(tenant, one)).toContain(running)
})

// Checks the sample data of every tenant, delivery and container trips together, since a truck may
// appear in both kinds.
test('no truck or trailer is on the road twice, and no driver goes along on his own trip', () => {
  for (const tenant of createServer().tenants) {
    const trips = [...siteTrips(tenant), ...siteContainerTrips(tenant)]
    const onTheRoad = trips
      .filter(({ state }) => state === 'running')
      .flatMap(({ record }) => [record.VehicleRegNo, ...('RomoocRegNo' in record ? [record.RomoocRegNo] : [])])
    // A list equals its distinct form only when nothing repeats. The tenant's ID is the message,
    // to tell which site failed.
    expect(onTheRoad, tenant.id).toEqual(distinct(onTheRoad))
    // Nor will one be after the next start: no two drivers have the same truck.
    const driven = distinct(trips.map(({ record }) => `${record.VehicleRegNo} ${record.CUSDriverID}`))
    // Repeated pairs of truck and driver are gone by now, so a truck that is still listed twice
    // has two drivers. Pairs "A 1" and "A 2" give A twice and fail. The split is at the first
    // space, so a registration number must not contain one.
    const trucks = driven.map(pair => pair.split(' ')[0])
    expect(trucks, tenant.id).toEqual(distinct(trucks))
    expect(trips.filter(({ record }) => record.DriverID2 === record.CUSDriverID)).toEqual([])
  }
})

// The truck has to be the sole obstacle, so everything else that could stop the start is cleared
// away first.
test('a truck can’t start on a trip while somebody else drives it', () => {
  const { tenants, accounts } = createServer()
  const [tenant] = tenants
  const [one, other] = ['driver', 'everyone'].map(name => accounts.find(({ userName }) => userName === name)!)
  const running = (driver: Account) => tripsOf(tenant, driver).find(({ state }) => state === 'running')!
  // A driver with a trip under way could be refused for that reason, so his running trip is ended
  // before he starts another.
  running(other).state = 'completed'
  const trip = tripsOf(tenant, other).find(({ state }) => state === 'accepted')!
  const own = trip.record.VehicleID
  const { VehicleID, Code } = running(one).record
  const start = () =>
    takeAction({ tenant, account: other } as Request, { ActionType: 'start', DITOMasterID: trip.record.ID })
  // The accepted trip borrows the truck that the first driver is using. The refusal must name the
  // trip that holds it and leave the state alone. With its own truck back, the same start
  // succeeds.
  trip.record.VehicleID = VehicleID
  expect(start()).toMatchObject({ Error: expect.stringContaining(Code) })
  expect(trip.state).toBe('accepted')
  trip.record.VehicleID = own
  expect(start()).toEqual({})
})

/** What an operation answers to an account, and the site where it does. */
function ask<Row>(answer: Answer | undefined, userName: string, body: object) {
  // The tenant is returned along with the rows because both belong to this server. Checks against
  // a tenant from another createServer call would compare different records.
  const { tenants, accounts } = createServer()
  const account = accounts.find(known => known.userName === userName)!
  const tenant = tenants.find(({ id }) => id === account.tenants[0])!
  // The operation is called without waiting for it, so this helper suits only those that answer
  // synchronously.
  return { tenant, rows: answer!({ tenant, account, body } as Request) as Row[] }
}

// Rows with Data are about requests. Data is JSON text whose MasterID is the ID of a receipt, and
// through it the test finds whose receipt it is and whether the message names its code.
test('messages are about the user’s own trips and requests', () => {
  const inboxOf = (userName: string) =>
    ask<Notification>(notifications.Mobile_Message_Driver, userName, { pageIndex: 1, pageSize: 40, TypeFilter: 1 })
  const { tenant, rows } = inboxOf('driver')
  const requests = rows.filter(({ Data }) => Data)
  expect(requests).toHaveLength(4)
  for (const { Message, Data } of requests) {
    const { driver, item } = receiptsOf(tenant).find(({ item }) => item.ID === JSON.parse(Data!).MasterID)!
    expect([driver.userName, Message]).toEqual(['driver', expect.stringContaining(item.ReceiptCode!)])
  }
  // A user without such work gets no message that has a type or Data.
  expect(inboxOf('postal').rows.filter(({ TypeID, Data }) => TypeID || Data)).toEqual([])
})

// The samples depend on the account: the dispatcher's types are compared in order, and the
// driver's message is followed to the trip it is about.
test('push messages to try are about the user’s own work', () => {
  const { tenants, accounts } = createServer()
  const [tenant] = tenants
  const dataFor = (name: string) => {
    const account = accounts.find(({ userName }) => userName === name)!
    return sampleMessages({ tenant, account }).map(({ data }) => data)
  }
  expect(dataFor('dispatcher').map(({ MessageTypeID }) => MessageTypeID)).toEqual([0, 2])
  const changed = dataFor('everyone').find(({ MessageTypeID }) => MessageTypeID === 112)!
  // The ID in this message is that of a stop, so the trip is found through its list of locations.
  const trip = siteTrips(tenant).find(({ record }) => record.ListLocation.some(({ ID }) => ID === changed.ID))!
  expect(trip).toMatchObject({ state: 'running', record: { DriverName1: 'Hồ Ngọc An' } })
})

// Papers carry no customer here, so they are compared by destination. Both lists are reduced to
// distinct codes, because several lines or papers can share one. The order of the codes counts
// too.
test('a customer is offered the papers of his own goods', () => {
  const request = { MasterID: 101001, EventOfEsign: 2 }
  const { tenant, rows } = ask<EPOD>(signing.DistributionEPODDI_List, 'customer', { request })
  const trip = siteTrips(tenant).find(({ record }) => record.ID === request.MasterID)!
  const own = trip.record.ListGroupProduct.filter(({ CustomerID }) => CustomerID === ownCustomer.id)
  expect(distinct(rows.map(paper => paper.LocationToCode))).toEqual(distinct(own.map(line => line.LocationToCode)))
})

test('a trip’s totals, and the cash that its driver collects, follow its load', () => {
  const [tenant] = createServer().tenants
  const trip = siteTrips(tenant).find(({ state }) => state === 'new')!
  const { record } = trip
  // loadPart changes the record in place. This copy keeps the old totals to compare with.
  const before = { ...record }
  const cash = tenant.data(waitingOrders).find(line => line.TypeOfContractPaymentID === paidIn.cash)!
  // Price and weight are read before loading, since the checks halve the values of the whole line.
  // The check of QuantityTotal reads cash.QuantityPlan after loading.
  const { ID, RoutePrice, Ton } = cash
  expect(loadPart(tenant, trip, [{ ID, QuantityPlan: cash.QuantityPlan! / 2 }])).toBe(true)
  expect(record).toMatchObject({
    OrderCount: before.OrderCount! + 1,
    NumOfLocationTo: before.NumOfLocationTo! + 1,
    QuantityTotal: before.QuantityTotal! + cash.QuantityPlan!,
    IsMobileTruckConfirmCODDelivery: true,
  })
  // The weight is a fraction, so it is compared to within half a hundredth and not exactly.
  expect(record.TonTotal).toBeCloseTo(before.TonTotal! + Ton! / 2, 2)
  expect(record.ListLocation.at(-1)!.ListPaymentDirect).toMatchObject([{ RoutePrice: RoutePrice! / 2 }])
})

// Runs once for delivery trips and once for container trips. The cast lets one loop take both
// lists.
test('trips of all drivers are chosen by customer and by any of their days', () => {
  const [tenant] = createServer().tenants
  const window = { from: '2020-01-01T00:00:00Z', to: '2050-01-01T00:00:00Z' }
  for (const trips of [siteTrips(tenant), siteContainerTrips(tenant)] as ReturnType<typeof siteTrips>[]) {
    const [{ id }] = customersOf(trips[0])
    const chosen = chosenTrips(trips, { ...window, customers: [id] })
    // Three checks belong together: the known trip is found, something is left out, and nothing
    // chosen lacks the customer. A filter that returned everything would fail the second.
    expect(chosen).toContain(trips[0])
    expect(chosen.length).toBeLessThan(trips.length)
    expect(chosen.every(trip => customersOf(trip).some(customer => customer.id === id))).toBe(true)
    // Only completed trips have a day of arrival.
    const arrived = chosenTrips(trips, { ...window, day: 'ATA' })
    // Comparing sets also demands at least one completed trip, so an empty result fails.
    expect(new Set(arrived.map(({ state }) => state))).toEqual(new Set(['completed']))
  }
})

// Plays a whole trip through the driver's actions and then compares the final record. act fails at
// once when a step is refused, so a wrong total at the end isn't caused by a step that never
// happened.
test('a trip that is over says what its driver delivered and collected, order by order', async () => {
  await openApp('distribution_accept', { as: 'cash' })
  const { url, call } = apiService
  const id = tripID('TIEN-COD')
  const item = () => call<DITOMaster>({ url: url.DOD.Distribution_Item, data: { id } })
  const act = async (ActionType: string, stop: number, fields = {}) => {
    const action = { ActionType, DITOMasterID: id, OPSLocationID: stop, ...fields }
    const reply = await call<{ Error?: string; NewLocationID?: number }>({
      url: url.DOD.Distribution_Action,
      data: { action },
    })
    expect(reply.Error).toBeUndefined()
    return reply
  }
  const [, first, last] = (await item()).ListLocation
  // Three orders at one stop owe cash, and each is named after its fate: one is delivered later,
  // one is paid short, and one is not paid.
  const [later, short, unpaid] = first.ListPaymentDirect!.map(({ OrderID }) => OrderID)
  const hour = (hours: number) => new Date(Date.now() + hours * 3_600_000).toISOString()

  const window = { ListID: [later], ReasonID: 400, DateFrom: hour(1), DateTo: hour(2) }
  // Putting off an order gives the stop a new ID. The later steps at this stop have to use it
  // instead of first.ID.
  const { NewLocationID: here } = await act('deliveryAfter_Redelivery2', first.ID, window)
  const { ListLocation: stops, ListGroupProduct: lines } = await item()
  // The new delivery is added as the last stop, planned for the start of the chosen window.
  const again = stops.at(-1)!
  expect(again.DateComeEstimate).toBe(window.DateFrom)
  // The cash goes where its order goes.
  const owedAt = (stop: number) => stops.find(({ ID }) => ID === stop)!.ListPaymentDirect!.map(row => row.OrderID)
  expect([owedAt(here!), owedAt(again.ID)]).toEqual([[short, unpaid], [later]])

  // Every line of this order is set to zero delivered, which is why nothing is due for it in the
  // final list.
  const ListGroup = lines.filter(line => line.OrderID === unpaid).map(line => ({ ...line, QuantityBBGN: 0 }))
  await act('editgroupdelivery', here!, { ListGroup })
  // 1,000,000 is collected where 2,500,000 is due, so the order ends as paid short.
  await act('confirmpaymentcod', here!, { OrderID: short, CODItem: { StatusID: 2, Price: 1_000_000 }, InputInt1: 762 })
  await act('confirmpaymentcod', here!, { OrderID: unpaid, CODItem: { StatusID: 1, Price: 0 } })
  await act('locationleave', here!)
  // Who takes a cancelled stop up again finds its goods there.
  await act('locationcancel', last.ID, { ReasonID: 300 })
  await act('undoCancelLocation', last.ID)
  await act('locationcome', last.ID)
  await act('locationleave', last.ID)
  // This ends the last open stop, and with it the trip.
  await act('locationcancel', again.ID, { ReasonID: 300 })

  // CODDelivery is the amount due for what was delivered, and CODActual what was collected. The
  // put-off order was planned at 1,250,000, but its new stop was cancelled, so both stay at zero.
  // The same holds for the 3,750,000 of the order with no goods delivered.
  expect(await item()).toMatchObject({
    StatusOfDITOMasterID: 99,
    QuantityDiff: ListGroup[0].QuantityTranfer! * 2,
    OrderCancelDeliveryCount: 1,
    ListCOD: [
      { CODPlan: 1_250_000, CODDelivery: 0, CODActual: 0, StatusDetail: 'Chưa thu' },
      { CODDelivery: 2_500_000, CODActual: 1_000_000, TypeOfContractPaymentID: 762, StatusDetail: 'Thu thiếu' },
      { CODPlan: 3_750_000, CODDelivery: 0, CODActual: 0 },
      // Nobody has asked for it.
      { CODActual: 0, StatusDetail: 'Chưa thu' },
    ],
  })
})

// Setting names are put in lower case before the comparison but the ID isn't, so the IDs in
// flagged have to be in lower case.
test('a firm that only its flags set apart has a site with them', async () => {
  for (const { id, host } of flagged)
    expect(Object.keys(await settingService.ofHost(host)).map(name => name.toLowerCase())).toContain(`is${id}`)
})

test('faults on the line: what the app hears, and what the server has done', async () => {
  const { tenant } = await openApp('distribution_accept', { as: 'driver' })
  const { url, call } = apiService
  const item = () => call<{ Note1?: string }>({ url: url.DOD.Distribution_Item, data: { id: 101001 } })
  // A failed call turns into its error as a value, so replies and errors can be compared in the
  // same way.
  const note = (Note1: string) =>
    call({
      url: url.DOD.Distribution_Action,
      data: { action: { ActionType: 'notedriver', DITOMasterID: 101001, DITOItem: { Note1 } } },
    }).catch(error => error)

  // Each case has the fault, what the app hears, and whether the note was stored all the same.
  // With lost the write has happened although the app is told to reload, while cut gives the same
  // answer and stores nothing.
  const cases: [Fault, heard: object, kept?: true][] = [
    [{ fault: 'late', seconds: 0.01 }, {}, true],
    [{ fault: 'lost' }, { Reload: true }, true],
    [{ fault: 'cut' }, { Reload: true }],
    [{ fault: 'refused', text: 'Đã khóa.' }, { Error: 'Đã khóa.' }],
    [{ fault: 500 }, { ErrorMessage: 'Máy chủ gặp lỗi.' }],
  ]
  for (const [fault, heard, kept] of cases) {
    // The fault strikes once, so the item can be read and the next note goes through.
    tenant.answer('writes', { ...fault, times: 1 })
    // The fault's own text serves as the note. It differs in each case, so finding it proves that
    // this very write was kept.
    const words = JSON.stringify(fault)
    expect(await note(words)).toMatchObject(heard)
    expect((await item()).Note1 === words).toBe(!!kept)
    expect(await note('-')).toEqual({})
  }

  // Every third write is refused. The notes are sent one after another, so the third and the sixth
  // fail.
  tenant.answer('writes', { fault: 'refused', every: 3 })
  const replies = []
  for (let i = 0; i < 6; i++) replies.push(!!(await note('-')).Error)
  expect(replies).toEqual([false, false, true, false, false, true])
})
