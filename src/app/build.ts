/** The versions of this build. The first goes out with writes to the tenant server, the user sees the other two. */
export const VERSION_STRING = '20260831'
/** The fields in which most writes send the version. */
export const versions = { Version: VERSION_STRING, VersionString: VERSION_STRING }
export const VERSION_ANDROID = '1.9.320'
export const VERSION_IOS = '1.9.176'

/** The size to which photos are reduced where a tenant asks for the fixed size. */
export const IMG_RESIZE_WIDTH = 1496
export const IMG_RESIZE_HEIGHT = 967

/** Notes that tell the GPS service how a position was taken. */
export const GPS_FOREGROUND_MODE = '[MA] Foreground mode'
export const GPS_BACKGROUND_MODE = '[MA] Background mode'
