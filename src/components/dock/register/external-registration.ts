import { cbc } from '@noble/ciphers/aes.js'
import { utf8ToBytes } from '@noble/ciphers/utils.js'
import { sha256 } from '@noble/hashes/sha2.js'
import { shallowReactive } from 'vue'
import { outside } from '@/app/addresses'
import type { Warehouse } from '@/records/dock-registration'
import type { SysSetting } from '@/records/settings'
import { generateQrCode } from '@/services/code/qr-image'
import { dates } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'
import ExternalRegistrationPopup from './external-registration.popup.vue'

/**
 * The key that proves to the public page that the link comes from this warehouse, and from today. It is empty if the
 * build was given a vector of a wrong length.
 */
export function hardKey(locationCode: string, today: string, secret = ''): string {
  const vector = utf8ToBytes(outside.registrationVector)
  if (vector.length !== 16) return ''
  const cipher = cbc(sha256(utf8ToBytes(secret)), vector)
  return btoa(String.fromCharCode(...cipher.encrypt(utf8ToBytes(`LocationCode=${locationCode}&Date=${today}`))))
}

/** The address of the page on which drivers from outside register themselves. It is valid today. */
export function registrationLink(
  { LocationCode = '', LocationName = '' }: Warehouse,
  {
    ScanQrCodeForExternalRegistrationPublicLink: site = '',
    ScanQrCodeForExternalRegistrationSecretKey: secret,
  }: SysSetting,
  today: string,
): string {
  const values = { WarehouseName: LocationName, Date: today, HardKey: hardKey(LocationCode, today, secret) }
  const query = Object.entries(values).map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
  return `${site.replace(/\/+$/, '')}/dang-tai?${query.join('&')}`
}

export interface ExternalRegistration {
  locationName: string
  today: string
  qrCode: string
}

/** Shows the address as a QR code, which the driver scans with his own phone. */
export function showRegistrationCode(warehouse: Warehouse, settings: SysSetting) {
  if (!warehouse.LocationCode) return dialogService.deny('Không lấy được thông tin kho. Vui lòng thử lại.')
  function build(): ExternalRegistration {
    const today = dates.toYYMMDD(new Date())
    return {
      locationName: warehouse.LocationName ?? '',
      today,
      qrCode: generateQrCode(registrationLink(warehouse, settings, today)),
    }
  }
  const shown = shallowReactive(build())
  function renew() {
    Object.assign(shown, build())
    return false
  }
  return dialogService.popup({
    title: 'Mã QR đăng tài',
    body: ExternalRegistrationPopup,
    popupdata: shown,
    buttons: [{ text: 'Hủy' }, { text: 'Cập nhật', main: true, onTap: renew }],
  })
}
