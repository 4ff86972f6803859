/** The sample tenants. Their host names select the settings files in `src/settings`. */
export interface TenantRecord {
  id: string
  /** The name of the site, as the switcher shows it. */
  name: string
  host: string
  /** Signs people in, but its server never answers. */
  silent?: true
}

export const tenants = [
  { id: 'mekong', name: 'Kho Nam', host: 'mekong.example' },
  { id: 'meridox', name: 'Kho Miền Trung', host: 'meridox.example' },
  { id: 'buuchinh', name: 'Bưu Chính', host: 'buuchinh.example' },
  { id: 'khobac', name: 'Kho Bắc', host: 'khobac.example', silent: true },
] as const satisfies TenantRecord[]

export type TenantID = (typeof tenants)[number]['id']
