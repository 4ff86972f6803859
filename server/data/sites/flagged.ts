import type { TenantRecord } from '../tenants.ts'

/** Firms that differ from others in their flags alone. Every user of such a firm holds all roles there. */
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
