/*
 * The tests here pin down how a scanned text becomes bags for the list, or a sentence that says
 * why it does not. A reader made for a stop gets the text and the bags already listed, and gives
 * back either an array or a message; the outcome helper reduces both to something a table row can
 * state. The tables go through plain codes, QR codes and the forms of single bags. The last test
 * turns to the other side, which bags of a trip belong to a stop.
 */
import { expect, test } from 'vitest'
import { stopKind, type DITOLocation, type DITOMaster } from '@/records/distribution'
import type { PostalBag } from '@/records/postal'
import type { ReadCode } from '@/flows/scan-list'
import { formsAt, hubsOf, listsAt } from '@/trips/postal/bags/bags-at'
import { bd10Codes } from '@/trips/postal/bags/bd10-codes'
import { formCodes } from './form-codes'

/**
 * A stop with just the fields that the readers need: its own ID is 1, its post office has ID 7 and
 * code 700100. The hubs are the other codes that are served from here.
 */
const at = (LocationType: number, ...hubs: string[]) => ({
  stop: { ID: 1, LocationID: 7, LocationType, LocationCode: '700100' } as DITOLocation,
  hubs: () => hubs,
})
const { pickUp, delivery, stand } = stopKind
/**
 * In these 18 characters the first six name the post office that sends and the next six the one
 * that receives. The constant below swaps the two.
 */
const here = '700100850000260900'
const away = '850000700100260900'
/**
 * The same sentence serves for codes that are too short: the tables use it with 17 and 10 as well
 * as with 28 and 30.
 */
const tooLong = (length: number) => `Mã BD10 không hợp lệ (Mã đang quét dài ${length} ký tự). Mã phải dài 18-27 ký tự.`
const noDigit = 'Mã BD10 không hợp lệ. Mã phải bắt đầu là chữ số.'
const notHere = 'Bưu cục hiện tại không thể thêm mã BD10 này'

/** The codes that join the list, or why none does. */
const outcome = (read: ReadCode<PostalBag>, text: string, listed: string[] = []) => {
  // The reader compares against bags, so the listed codes are wrapped as objects with a Code and
  // nothing more.
  const found = read(
    text,
    listed.map(Code => ({ Code })),
  ) as PostalBag[] | string
  return typeof found === 'string' ? found : found.map(({ Code }) => Code)
}

// The columns are the name, the scanned text, the expected result, the stop and the codes already
// listed. The lengths lie on both sides of the limits: 17 and 28 fail, 27 passes. A pick-up
// compares the sending office with its own code or a hub, a delivery the receiving one, so one
// code can be right at one stop and wrong at the other.
test.each<[string, string, string | string[], ReturnType<typeof at>, string[]?]>([
  ['nothing', '', 'Vui lòng quét hoặc nhập tay mã BD10 trước.', at(pickUp)],
  ['a letter first', 'B1', noDigit, at(pickUp)],
  ['a code that is there', here, 'Mã BD10 đã được quét.', at(pickUp), [here]],
  ['17 characters', here.slice(1), tooLong(17), at(stand)],
  ['28 characters', here.padEnd(28, '0'), tooLong(28), at(stand)],
  ['27 characters', here.padEnd(27, '0'), [here.padEnd(27, '0')], at(pickUp)],
  ['a short code of the office’s own', '700100SLBS', ['700100SLBS'], at(pickUp)],
  ['a bag of another post office', away, notHere, at(pickUp)],
  ['a bag of a post office that is served from here', away, [away], at(pickUp, '850000')],
  ['a bag for another post office', here, notHere, at(delivery)],
  ['a bag for this one', away, [away], at(delivery)],
])('a driver scans %s', (_, code, expected, office, listed) =>
  expect(outcome(bd10Codes(office, 'BD10').plain, code, listed)).toEqual(expected),
)

test('the staff of a post office is told what is wrong in words of its own, and knows no codes of any length', () => {
  expect(outcome(bd10Codes(at(pickUp), 'staff').plain, away)).toBe('Sai mã BC NHẬN')
  expect(outcome(bd10Codes(at(delivery), 'staff').plain, here)).toBe('Sai mã BC GIAO')
  // The ten characters that a driver may scan are measured by the common rule here, and fail.
  expect(outcome(bd10Codes(at(pickUp), 'staff').plain, '700100SLBS')).toBe(tooLong(10))
})

/**
 * A record as it stands in a QR code, with figures as text. The blanks around 3.5 and the empty
 * KLQD are there on purpose: they must read as 3.5 and 0.
 */
const one = (C: string, more = {}) => ({ C, ST: '1', SBG: 2, KLTT: ' 3.5 ', KLQD: '', ...more })
const invalid = (text: string) => `[${text}]\nQR code không hợp lệ.`

// An object is turned into JSON before it is read, a string is taken as it is. One wrong record
// refuses the whole code, so the good ones beside it are not added either. Several records need
// their place in the series, here 2/5.
test.each<[string, string | object, string | string[]]>([
  ['fields', `${here},1,2,3.5,4,BD10`, [here]],
  ['fields that end otherwise', `${here},1,2,3.5,4, BD10`, invalid(`${here},1,2,3.5,4, BD10`)],
  ['a figure made of letters', `${here},ba,2,3.5,4,BD10`, 'Số lượng túi không hợp lệ.'],
  ['a weight with its unit', { BD10: one(here, { KLTT: '3kg' }) }, 'KL Thực(KG) không hợp lệ.'],
  ['one record', { BD10: one(here) }, [here]],
  ['several records', { BD10: [one(here), one(`${here}1`)], TT: '2/5' }, [here, `${here}1`]],
  [
    'a wrong one among several',
    { BD10: [one(here), one(here.padEnd(30, '0')), one(`${here}1`)], TT: '2/5' },
    tooLong(30),
  ],
  ['records without their place in the series', { BD10: [one(here)] }, invalid(JSON.stringify({ BD10: [one(here)] }))],
  ['a code that is none', { BD10: one('') }, noDigit],
  ['a bare code', here, invalid(here)],
  ['null', 'null', invalid('null')],
  ['markup', '<img src=x>', invalid('<img src=x>')],
])('a QR code holds %s', (_, text, expected) =>
  expect(outcome(bd10Codes(at(pickUp), 'BD10').square, typeof text === 'string' ? text : JSON.stringify(text))).toEqual(
    expected,
  ),
)

test('figures come along as numbers', () => {
  const { square } = bd10Codes(at(pickUp), 'BD10')
  const codes = { LocationFromCode: '700100', LocationToCode: '850000' }
  // The result shows where the figures come from: SBG gives the quantity 2, and TT 2/5 gives sort
  // order 2 of a total of 5. Both post office codes are cut from the bag's own code.
  expect(square(JSON.stringify({ BD10: [one(here)], TT: '2/5' }), [])).toEqual([
    {
      Code: here,
      ...codes,
      QuantityPackage: 1,
      Quantity: 2,
      KG: 3.5,
      KGExchange: 0,
      PackageSortOrder: 2,
      PackageTotal: 5,
    },
  ])
})

/**
 * The last field names the form and decides how the others are read. A BD6 brings its code along
 * as TUI-1; a BD13 has none and joins its first six fields, as in 700100 + BT7 + L + E + 26 + 81.
 */
const bd6 = (from: string, to: string, amount = '12') => `${from},${to},L,E,26,81,TUI-1,${amount},3.5,,BD6`
const bd13 = (staff: string) => `700100,${staff},L,E,26,81,12,3.5,4,BD13`

// The text constructor is a name that plain objects inherit, so it checks that the form is not
// found by a careless lookup. The row with the amount x shows the order of the checks: the
// repeated code is reported before the bad figure.
test.each<[string, string, string | string[], ReturnType<typeof at>, string[]?]>([
  ['a BD6', bd6('700100', '1'), ['TUI-1'], at(pickUp)],
  ['a BD13, whose code is made of its fields', bd13('BT7'), ['700100BT7LE2681'], at(pickUp)],
  ['one field too few', 'a,b,BD6', invalid('a,b,BD6'), at(pickUp)],
  ['another form', 'constructor', invalid('constructor'), at(pickUp)],
  [
    'one that is there, before its figures are looked at',
    bd6('700100', '1', 'x'),
    'Mã [TUI-1] đã được quét.',
    at(pickUp),
    ['TUI-1'],
  ],
  ['a wrong figure', bd6('700100', '1', '12 túi'), 'Số lượng bưu gửi không hợp lệ.', at(pickUp)],
  ['a BD6 of another post office', bd6('1', '700100'), 'Bưu cục hiện tại không thể thêm mã BD6/BD13 này', at(pickUp)],
  ['a BD6 for another post office', bd6('700100', '1'), 'Bưu cục hiện tại không thể thêm mã BD6 này', at(delivery)],
  ['a BD13 of another postman', bd13('BT7'), 'Sai mã tuyến phát', at(delivery)],
  ['a BD13 of a postman from here', bd13('BT7'), ['700100BT7LE2681'], at(delivery, 'BT7')],
])('a single bag carries %s', (_, text, expected, office, listed) =>
  expect(outcome(formCodes(office), text, listed)).toEqual(expected),
)

test('a stop has the bags that were scanned there, and those of its post office that name no stop', () => {
  const bag = (Code: string, more: Partial<PostalBag>) => ({
    Code,
    LocationFromID: 7,
    LocationToID: 7,
    StatusID: 1,
    ...more,
  })
  // Each bag fails or passes for one reason: another stop, another post office, or being a single
  // form. The free bag names no stop and belongs to the post office by its location IDs.
  const trip = {
    ListBD10: [
      bag('free', { StatusID: 2 }),
      bag('here', { ReferOPSLocationFromID: 1 }),
      bag('other stop', { ReferOPSLocationFromID: 2, ReferOPSLocationToID: 2, StatusID: 2 }),
      bag('other office', { LocationFromID: 8, LocationToID: 8, StatusID: 2 }),
      bag('form', { PackageType: 'BD6', ReferOPSLocationFromID: 1, ReferOPSLocationToID: 1 }),
    ],
    ListLocationHub: [
      { LocationParentID: 7, LocationHubCode: 'A' },
      { LocationParentID: 7, IsReturn: true, LocationHubCode: 'B' },
      { LocationParentID: 8, LocationHubCode: 'C' },
    ],
  } as DITOMaster
  const codes = (bags: PostalBag[]) => bags.map(({ Code }) => Code)
  // The delivery leaves out the bag named here, whose status is still 1, and keeps the free one
  // with status 2. A stand has no bags.
  expect([pickUp, delivery, stand].map(kind => codes(listsAt(trip, at(kind).stop)))).toEqual([
    ['free', 'here'],
    ['free'],
    [],
  ])
  expect([pickUp, delivery].map(kind => codes(formsAt(trip, at(kind).stop)))).toEqual([['form'], []])
  // Hub B is marked as a return and C belongs to another post office, so A is left.
  expect(hubsOf(trip, at(pickUp).stop)).toEqual(['A'])
  // A trip without a list gives an empty result and does not throw.
  expect(listsAt({ ListBD10: null } as DITOMaster, at(pickUp).stop)).toEqual([])
})
