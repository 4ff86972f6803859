const env = import.meta.env
const dev = `${globalThis.location?.origin ?? ''}/dev`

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
  /** The public half of the key that signs the remote configuration: a JSON Web Key, as text. */
  configurationKey: env.VITE_CONFIGURATION_KEY ?? '',

  gps: env.VITE_GPS ?? `${dev}/gps`,
  gpsToken: env.VITE_GPS_TOKEN ?? 'devtoken0devtoken0devtoken0devt',
  tender: env.VITE_TENDER ?? `${dev}/tender`,
  tenderTest: env.VITE_TENDER_TEST ?? `${dev}/tender-test`,

  /** Ends with "/". */
  chat: env.VITE_CHAT ?? `${dev}/chat/`,
  chatKey: env.VITE_CHAT_KEY ?? 'dev_000000000000000000000000000000000000',
  chatUser: env.VITE_CHAT_USER ?? 'dod',

  route: env.VITE_ROUTE ?? `${dev}/route`,
  tiles: env.VITE_TILES ?? `${dev}/tiles/{z}/{x}/{y}.svg`,
  qrImages: env.VITE_QR_IMAGES ?? `${dev}/qr`,
  documentViewer: env.VITE_DOCUMENT_VIEWER ?? `${dev}/viewer`,
  analytics: env.VITE_ANALYTICS ?? `${dev}/analytics`,

  storeAndroid: env.VITE_STORE_ANDROID ?? `${dev}/store/android`,
  storeIOS: env.VITE_STORE_IOS ?? `${dev}/store/ios`,
  newAppStoreAndroid: env.VITE_NEW_APP_STORE_ANDROID ?? `${dev}/store/new-android`,
  newAppStoreIOS: env.VITE_NEW_APP_STORE_IOS ?? `${dev}/store/new-ios`,

  supportMail: env.VITE_SUPPORT_MAIL ?? 'scm@example.test',
} as const
