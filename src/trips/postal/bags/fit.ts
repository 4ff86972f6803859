import { stopKind, type DITOLocation } from '@/records/distribution'
import type { PostalBag } from '@/records/postal'

/** The code of a bag that decides, and the message for a bag that does not belong here. */
type Rule = [code: 'LocationFromCode' | 'LocationToCode' | 'StaffCode', refusal: string]

/** Which bags belong to a post office: where they are loaded, and where they are handed over. */
const rules = {
  BD10: {
    load: ['LocationFromCode', 'Bưu cục hiện tại không thể thêm mã BD10 này'],
    unload: ['LocationToCode', 'Bưu cục hiện tại không thể thêm mã BD10 này'],
  },
  BD6: {
    load: ['LocationFromCode', 'Bưu cục hiện tại không thể thêm mã BD6/BD13 này'],
    unload: ['LocationToCode', 'Bưu cục hiện tại không thể thêm mã BD6 này'],
  },
  BD13: {
    load: ['LocationFromCode', 'Bưu cục hiện tại không thể thêm mã BD6/BD13 này'],
    unload: ['StaffCode', 'Sai mã tuyến phát'],
  },
  /** BD10 again, with the messages for the staff of a post office. */
  staff: { load: ['LocationFromCode', 'Sai mã BC NHẬN'], unload: ['LocationToCode', 'Sai mã BC GIAO'] },
} satisfies Record<string, Record<'load' | 'unload', Rule>>

export type Fit = keyof typeof rules

export interface Office {
  stop: DITOLocation
  /** The codes of the post offices that are served from here. They may arrive late. */
  hubs: () => string[]
}

/** Why a bag does not belong here. Where nothing is loaded or handed over, every bag does. */
export function misfit(bag: PostalBag, fit: Fit, { stop, hubs }: Office): string | undefined {
  if (stop.LocationType !== stopKind.pickUp && stop.LocationType !== stopKind.delivery) return undefined
  const [field, refusal] = rules[fit][stop.LocationType === stopKind.pickUp ? 'load' : 'unload']
  const code = bag[field]
  return code && (code === stop.LocationCode || hubs().includes(code)) ? undefined : refusal
}
