/*
 * Compares the Android and iOS projects with the web code, the installed packages and the build
 * settings, by reading them as text. Nothing is built or started, so a setting counts only in the
 * spelling that is searched for. Sources, plug-in list, manifest and property list are read once,
 * and the tests share them. Paths are relative, so the tests have to run from the project's root.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { VERSION_ANDROID, VERSION_IOS } from '@/app/build'

const read = (file: string) => readFileSync(file, 'utf8')
const { dependencies, devDependencies } = JSON.parse(read('package.json')) as Record<
  'dependencies' | 'devDependencies',
  Record<string, string>
>
const sources = Object.values(
  import.meta.glob<string>('/src/**/*.{ts,vue}', { query: '?raw', import: 'default', eager: true }),
).join('\n')
/**
 * Only direct dependencies with an Android project count; a plug-in among the development
 * dependencies is not in this list.
 */
const plugins = Object.keys(dependencies).filter(name => existsSync(`node_modules/${name}/android/build.gradle`))
const manifest = read('android/app/src/main/AndroidManifest.xml')
const info = read('ios/App/App/Info.plist')

test('both shells hold every plug-in that the code uses, on the same core', () => {
  const isPlugin = (name: string) => {
    const file = `node_modules/${name}/package.json`
    return existsSync(file) && !!JSON.parse(read(file)).capacitor
  }
  const imports = [...sources.matchAll(/(?:from|import\() ?'([^'./]+(?:\/[^'/]+)?)'/g)].map(([, name]) => name)
  const used = new Set(imports.filter(isPlugin))
  // Guards the next check, which an empty set would pass if the pattern above stopped matching.
  expect(used.size).toBeGreaterThan(15)
  expect([...used].filter(name => !plugins.includes(name))).toEqual([])

  const gradle = read('android/capacitor.settings.gradle')
  const pods = read('ios/App/Podfile')
  expect(
    plugins.filter(
      name => !gradle.includes(`'../node_modules/${name}/android'`) || !pods.includes(`'../../node_modules/${name}'`),
    ),
  ).toEqual([])
  // The version ranges are compared as strings, so '^1.0.0' and '1.0.0' would count as different.
  const core = dependencies['@capacitor/core']
  expect([
    devDependencies['@capacitor/android'],
    devDependencies['@capacitor/ios'],
    devDependencies['@capacitor/cli'],
  ]).toEqual([core, core, core])
})

test.each([
  [
    '@capacitor/camera',
    [],
    ['NSCameraUsageDescription', 'NSPhotoLibraryUsageDescription', 'NSPhotoLibraryAddUsageDescription'],
  ],
  ['@capacitor-mlkit/barcode-scanning', ['CAMERA'], ['NSCameraUsageDescription']],
  [
    '@capacitor/geolocation',
    ['ACCESS_COARSE_LOCATION', 'ACCESS_FINE_LOCATION'],
    ['NSLocationWhenInUseUsageDescription', 'NSLocationAlwaysAndWhenInUseUsageDescription'],
  ],
  ['@capgo/background-geolocation', ['ACCESS_FINE_LOCATION', 'FOREGROUND_SERVICE_LOCATION', 'POST_NOTIFICATIONS'], []],
  [
    '@capacitor-community/bluetooth-le',
    ['BLUETOOTH', 'BLUETOOTH_ADMIN', 'BLUETOOTH_SCAN', 'BLUETOOTH_CONNECT'],
    ['NSBluetoothAlwaysUsageDescription'],
  ],
  ['@capacitor/filesystem', ['READ_EXTERNAL_STORAGE', 'WRITE_EXTERNAL_STORAGE'], []],
  ['@capacitor-firebase/messaging', ['POST_NOTIFICATIONS'], []],
  ['@capacitor/haptics', ['VIBRATE'], []],
])('what %s needs to ask for is declared', (name, android, ios) => {
  // A plug-in's own declarations are merged into the app's.
  const declared =
    manifest +
    plugins
      .map(plugin => `node_modules/${plugin}/android/src/main/AndroidManifest.xml`)
      .filter(existsSync)
      .map(read)
      .join('')
  expect(plugins).toContain(name)
  // A plug-in may declare a permission that the app's own manifest strikes out again when they are
  // merged.
  const isTakenAway = (permission: string) =>
    new RegExp(`<uses-permission[^>]*\\.${permission}"[^>]*node="remove"`).test(manifest)
  // The closing quote matters: without it, BLUETOOTH_SCAN would pass for BLUETOOTH.
  expect(
    android.filter(permission => !declared.includes(`"android.permission.${permission}"`) || isTakenAway(permission)),
  ).toEqual([])
  // The key alone is not enough: an empty text fails too, since iOS shows it to the user when it
  // asks.
  expect(ios.filter(key => !new RegExp(`<key>${key}</key>\\s*<string>[^<]+`).test(info))).toEqual([])
})

test('Android takes no plain HTTP, and no other app reaches into this one', () => {
  expect(manifest).toContain('android:usesCleartextTraffic="false"')
  const services = plugins.flatMap(plugin => {
    const file = `node_modules/${plugin}/android/src/main/AndroidManifest.xml`
    return existsSync(file)
      ? [...read(file).matchAll(/<(?:service|receiver|provider|activity)\b[^>]*>/g)].map(([element]) => element)
      : []
  })
  const open = services
    .filter(element => element.includes('android:exported="true"'))
    .map(element => /android:name="([^"]+)"/.exec(element)![1])
  // For each component that a plug-in exports, the app's manifest must repeat the name with
  // `exported="false"` as the very next attribute.
  expect(open.filter(name => !new RegExp(`android:name="${name}"\\s+android:exported="false"`).test(manifest))).toEqual(
    [],
  )
})

test('Android goes on telling positions after five minutes in the background', () => {
  expect(JSON.parse(read('capacitor.config.json')).android).toMatchObject({ useLegacyBridge: true })
})

test('phones that the plug-ins and the build leave out are left out by both shells', () => {
  // The code reader brings a library along that wants more than its podspec says.
  const oldest = '15.5'
  // Targets become numbers, so '14.0' counts as 14. A podspec that names no target makes this
  // throw.
  const wanted = plugins.flatMap(name =>
    readdirSync(`node_modules/${name}`)
      .filter(file => file.endsWith('.podspec'))
      .map(file => Number(/deployment_target *= *'([\d.]+)'/.exec(read(`node_modules/${name}/${file}`))![1])),
  )
  // One podspec for each plug-in: a missing one would otherwise be overlooked by the maximum
  // below.
  expect(wanted).toHaveLength(plugins.length)
  expect(Math.max(...wanted)).toBeLessThanOrEqual(Number(oldest))
  expect(read('ios/App/Podfile')).toContain(`platform :ios, '${oldest}'`)
  // The set folds equal lines of all build configurations into one, so a single deviating
  // configuration adds a second entry and fails.
  expect(new Set(read('ios/App/App.xcodeproj/project.pbxproj').match(/IPHONEOS_DEPLOYMENT_TARGET = .*/g))).toEqual(
    new Set([`IPHONEOS_DEPLOYMENT_TARGET = ${oldest};`]),
  )
  const { android, server } = JSON.parse(read('capacitor.config.json'))
  // The web build has to aim at the same oldest browsers: a `minWebViewVersion` of 90 would call
  // for 'chrome90' beside 'ios15.5'.
  expect(read('vite.config.ts')).toContain(`target: ['chrome${android.minWebViewVersion}', 'ios${oldest}']`)
  expect(read(`public/${server.errorPath}`)).not.toContain('<script')
})

test('each shell is stamped with the version that the app shows', () => {
  expect(read('android/app/build.gradle')).toContain(`versionName "${VERSION_ANDROID}"`)
  expect(new Set(read('ios/App/App.xcodeproj/project.pbxproj').match(/MARKETING_VERSION = .*/g))).toEqual(
    new Set([`MARKETING_VERSION = ${VERSION_IOS};`]),
  )
})
