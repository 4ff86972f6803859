/*
 * Checks the rules behind decisions about weight differences: which fields a decision shows and
 * demands, how products are grouped by type, and how earlier decisions are read. The tables feed
 * plain records straight to the functions, without a screen or server.
 */
import { expect, test } from 'vitest'
import type { ApprovalEntry, DecisionField } from '@/records/dock'
import { isApproval, levelOf, photosOf } from './approval-history'
import { fieldsOf, typesOf, type WeightDecision } from './weight-fields'

/**
 * Makes fieldsOf look for names that begin with 'RejectLevel2'. A setting for 'ApproveLevel2Image'
 * therefore matches no field, yet it still counts as named and hides all three.
 */
const second: WeightDecision = { ActionType: 'UnApproved', Level: 2 }
const all = (shown: boolean, required: boolean) => ({ shown, required })

// In the last case the reason is hidden, so its IsRequired has no effect. The image is named twice
// and the later entry wins, which makes it required. The product field has no flags: shown, but
// not demanded.
test.each<[string, DecisionField[] | null, object]>([
  ['nothing is said', null, { reason: all(true, true), photos: all(true, false), products: all(false, false) }],
  [
    'other decisions are spoken of',
    [{ Field: 'ApproveLevel2Image', IsRequired: true }],
    { reason: all(false, false), photos: all(false, false), products: all(false, false) },
  ],
  [
    'a hidden field is demanded',
    [
      { Field: 'RejectLevel2Reason', IsRequired: true, IsHidden: true },
      { Field: 'RejectLevel2Image', IsRequired: false },
      { Field: 'RejectLevel2Image', IsRequired: true },
      { Field: 'RejectLevel2ProductDifference' },
    ],
    { reason: all(false, false), photos: all(true, true), products: all(true, false) },
  ],
])('the fields of a decision where %s', (_, settings, fields) => {
  expect(fieldsOf(second, settings)).toEqual(fields)
})

test('products of one type are chosen together', () => {
  // The name contains the product's number, so the result reveals which product gave a type its
  // name.
  const product = (TypeOfProductCode: string, CUSProductID: number | null) => ({
    TypeOfProductCode,
    TypeOfProductName: `Loại ${CUSProductID}`,
    CUSProductID,
  })
  const types = typesOf([
    product('SUA', 1),
    null,
    product('', 2),
    product('12', 3),
    product('SUA', 4),
    product('SUA', null),
  ])
  // Object.values lists integer-like keys first, so '12' precedes 'SUA' although it came later.
  // 'SUA' keeps the name from product 1 and collects 1 and 4; its null number adds nothing.
  expect(types.map(type => [type.TypeOfProductCode, type.TypeOfProductName, type.CUSProductIDs])).toEqual([
    ['12', 'Loại 3', [3]],
    ['SUA', 'Loại 1', [1, 4]],
  ])
})

// The rows also fix precedence: with Level 0, an ApproveLevel of 1 outweighs the 2 in the reason's
// text, and IsApproved false outweighs an ActionType of 'Approved'.
test.each<[ApprovalEntry, string]>([
  [{ Level: 2, ActionType: 'UnApproved' }, 'refused 2'],
  [{ Level: '2', ActionType: 'Approved' }, 'approved 2'],
  [{ Level: 0, ReasonName: 'Duyệt cấp 2' }, 'approved 2'],
  [{ Level: 0, ApproveLevel: 1, ReasonName: 'Hủy duyệt cấp 2' }, 'refused 1'],
  [{ IsApproved: false, ActionType: 'Approved' }, 'refused 1'],
  [{ ActionType: '', StatusName: 'Đã duyệt' }, 'approved 1'],
  [{ StatusName: 'Đã HỦY', ReasonName: 'Duyệt' }, 'refused 1'],
  [{}, 'approved 1'],
])('an earlier decision %o is %s', (entry, said) => {
  expect(`${isApproval(entry) ? 'approved' : 'refused'} ${levelOf(entry)}`).toBe(said)
})

test('the photos of an earlier decision come from all its lists, or from itself', () => {
  const addresses = (entry: ApprovalEntry) => photosOf(entry).map(({ AttachmentFile }) => AttachmentFile)
  const itself = { FilePath: 'own.jpg' }
  // 'a' is expected first although ListFile is written first; entries without an address drop out,
  // and the entry's own path is left out.
  expect(addresses({ ListFile: [{ AttachmentFile: 'b' }, {}], Files: ['a', null], ...itself })).toEqual(['a', 'b'])
  expect(addresses({ Files: [], ...itself })).toEqual(['own.jpg'])
  expect(addresses({})).toEqual([])
})
