import type { TenantRecord } from '../tenants.ts'

/** Firms whose flags are all that sets them apart. Who signs in under a firm's name holds every role there. */
export const flagged = [
  'ZHQ',
  'EKT',
  'Wiraf',
  'Brumo',
  'Pransk',
  'Kalvorin',
  'Wembrix',
  'Zanfir',
  'Monbri',
  'Beltrova',
  'Drimbu',
  'KWF',
  'Ferunbal',
  'Tolveg',
  'Jexlar',
  'HBR7',
  'IXO',
].map((name): TenantRecord => {
  const id = name.toLowerCase()
  return { id, name: `Kho ${name}`, host: `${id}.example`, accounts: { [id]: 'everyone' } }
})
