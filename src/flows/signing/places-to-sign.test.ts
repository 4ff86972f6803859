/*
 * Checks which places are open for signing, how they are grouped by signer, and what each signer
 * is asked for. The first test follows whole documents through `placesToSign` into `bySigner`; the
 * table tries single places, where a value may come from the place, its detail or its document.
 */
import { expect, test } from 'vitest'
import type { EPOD, SigningPosition } from '@/records/epod'
import { bySigner, drawsName, givesDetails, placesToSign } from './places-to-sign'

const detail = (ID: number, more?: Partial<SigningPosition>): SigningPosition => ({
  ID,
  AllowSign: true,
  EventOfSignatureID: 1,
  ...more,
})

// In document 1, place 10 may not be signed and 11 belongs to another event, so 12 is taken with
// its related 13. Place 14 would fit too, but only the first match counts.
test('each document is signed at its first open place and those beside it, the last document first', () => {
  const epods: EPOD[] = [1, 2].map(ID => ({
    ID,
    Details: [
      detail(ID * 10, { AllowSign: false }),
      detail(ID * 10 + 1, { EventOfSignatureID: 2 }),
      detail(ID * 10 + 2, { GroupName: 'Kho', RelatedSigningPositions: [{ ID: ID * 10 + 3, GroupName: 'Khách' }] }),
      detail(ID * 10 + 4),
    ],
  }))
  // Documents 3 and 4 add nothing: one has no details, the other no open place.
  const places = placesToSign(
    [...epods, { ID: 3, Details: null }, { ID: 4, Details: [detail(41, { AllowSign: false })] }],
    1,
  )
  expect(places.map(({ receiver }) => receiver.ID)).toEqual([22, 23, 12, 13])
  expect(bySigner(places).map(signer => signer.map(({ receiver }) => receiver.ID))).toEqual([
    [22, 12],
    [23, 13],
  ])
})

const byHand = { AttachSignatureToEpodTypeID: 1 }

// An absent type becomes NaN and passes the choice on to the detail, but null becomes 0 and
// decides. For the customer info the mere presence of the key decides, even if it is null.
test.each<[string, receiver: object, detail: object, epod: object, draws: boolean, gives: boolean]>([
  ['says nothing', {}, {}, {}, false, true],
  ['is drawn at', byHand, {}, {}, true, false],
  ['follows its detail', {}, byHand, {}, true, false],
  [
    'follows its detail, as its own value is no number',
    { AttachSignatureToEpodTypeID: 'x' },
    { AttachSignatureToEpodTypeID: '1' },
    {},
    true,
    false,
  ],
  ['says null, which is an answer', { AttachSignatureToEpodTypeID: null }, byHand, {}, false, true],
  ['wants details as its document does', byHand, {}, { AllowEnterCustomerInfo: true }, true, true],
  [
    'wants none, whatever its document says',
    { AllowEnterCustomerInfo: null },
    {},
    { AllowEnterCustomerInfo: true },
    false,
    false,
  ],
])('a place that %s', (_, receiver, detail, epod, draws, gives) => {
  const place = { receiver: { ID: 1, ...receiver }, detail: { ID: 2, ...detail }, epod: { ID: 3, ...epod } }
  expect([drawsName(place), givesDetails(place)]).toEqual([draws, gives])
})
