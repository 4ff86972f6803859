import { platform } from '@/device/platform'
import { VERSION_ANDROID, VERSION_IOS } from '@/app/build'

/** The version that people see. */
export const versionNumber = () => (platform.name() === 'android' ? VERSION_ANDROID : VERSION_IOS)
