const env = import.meta.env
const dev = `${globalThis.location?.origin ?? ''}/dev`

/** The development server's public key. It verifies only the configuration that this server signs. */
const sampleKey =
  '{"kty":"EC","crv":"P-256","x":"VbEFiTVISNN5YwuPGDXElQZuzmN4ohzND4L-UXNRLIY","y":"sWk9KWvt1VKa23Sm0R52_94OQ03Bl6bNPEpXFRsNCtY"}'

/**
 * Every address and credential of a service outside the app. The build's environment sets them (see the README);
 * what it leaves out is served by the development server.
 */
export const outside = {
  signIn: env.VITE_SIGN_IN ?? `${dev}/sign-in`,
  signInTest: env.VITE_SIGN_IN_TEST ?? `${dev}/sign-in-test`,
  clientID: env.VITE_CLIENT_ID ?? 'devclienta',
  clientSecret: env.VITE_CLIENT_SECRET ?? 'devclienta',
  configuration: env.VITE_CONFIGURATION ?? `${dev}/configuration`,
  /** The public key for the remote configuration's signature, a JSON Web Key as text. If empty, none is read. */
  configurationKey: env.VITE_CONFIGURATION_KEY ?? (env.VITE_CONFIGURATION ? '' : sampleKey),

  gps: env.VITE_GPS ?? `${dev}/gps`,
  gpsToken: env.VITE_GPS_TOKEN ?? 'devtoken0devtoken0devtoken0devt',
  tender: env.VITE_TENDER ?? `${dev}/tender`,
  tenderTest: env.VITE_TENDER_TEST ?? `${dev}/tender-test`,

  /** Ends with "/". */
  chat: env.VITE_CHAT ?? `${dev}/chat/`,
  chatKey: env.VITE_CHAT_KEY ?? 'dev_000000000000000000000000000000000000',
  chatUser: env.VITE_CHAT_USER ?? 'dod',
  /** Answers a picture with a name's initials. The app adds the query `name`. */
  avatars: env.VITE_AVATARS ?? `${dev}/avatars`,

  route: env.VITE_ROUTE ?? `${dev}/route`,
  tiles: env.VITE_TILES ?? `${dev}/tiles/{z}/{x}/{y}.svg`,
  qrImages: env.VITE_QR_IMAGES ?? `${dev}/qr`,
  /** The carrier's web address, as printed on its labels. */
  carrier: env.VITE_CARRIER ?? 'www.mekong.example',
  /** A web page that shows the way to a place. The app adds the query `api=1` and `destination`. */
  directions: env.VITE_DIRECTIONS ?? `${dev}/directions`,
  /** The cipher's initialisation vector, 16 letters. The page where outside drivers register has the same one. */
  registrationVector: env.VITE_REGISTRATION_VECTOR ?? 'dev-registration',
  documentViewer: env.VITE_DOCUMENT_VIEWER ?? `${dev}/viewer`,
  analytics: env.VITE_ANALYTICS ?? `${dev}/analytics`,

  /** Where a browser gets push messages. Only the development server sends them, so a delivered app has no address. */
  push: env.MODE === 'production' ? '' : `${dev}/push/stream`,

  storeAndroid: env.VITE_STORE_ANDROID ?? `${dev}/store/android`,
  storeIOS: env.VITE_STORE_IOS ?? `${dev}/store/ios`,
  newAppStoreAndroid: env.VITE_NEW_APP_STORE_ANDROID ?? `${dev}/store/new-android`,
  newAppStoreIOS: env.VITE_NEW_APP_STORE_IOS ?? `${dev}/store/new-ios`,

  supportMail: env.VITE_SUPPORT_MAIL ?? 'scm@example.test',
} as const
