import { readdirSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { getRequestListener } from '@hono/node-server'
import vue from '@vitejs/plugin-vue'
import { createServer as createVite, type Connect, type Plugin, type ResolvedConfig } from 'vite'
import { defineConfig } from 'vitest/config'

type DevServerModule = typeof import('./server/index.ts')

/** Serves the development server under /dev, beside the app or its build. */
function developmentServer(): Plugin {
  function serve(middlewares: Connect.Server, load: () => Promise<DevServerModule>) {
    let module: DevServerModule | undefined
    let server: ReturnType<DevServerModule['createServer']> | undefined
    async function takeUp() {
      const loaded = await load()
      if (module !== loaded) server = loaded.createServer(server)
      module = loaded
    }
    const listener = getRequestListener(
      async request => {
        await takeUp().catch((error: Error) => {
          // Half-written code leaves the server as it was.
          console.error(`The development server does not take up its new code: ${error.message}`)
          if (!server) throw error
        })
        return server!.fetch(request)
      },
      { overrideGlobalObjects: false },
    )
    middlewares.use((request, response, next) =>
      request.url?.startsWith('/dev/') ? void listener(request, response) : next(),
    )
  }
  return {
    name: 'development-server',
    configureServer(vite) {
      vite.httpServer?.once('listening', async () => {
        const { sampleAccounts } = (await vite.ssrLoadModule(
          '/server/data/accounts.ts',
        )) as typeof import('./server/data/accounts.ts')
        vite.config.logger.info(
          `\n  Sample accounts, all with the password "demo": ${sampleAccounts()
            .map(({ userName }) => userName)
            .join(', ')}\n`,
        )
      })
      serve(vite.middlewares, () => vite.ssrLoadModule('/server/index.ts') as Promise<DevServerModule>)
    },
    async configurePreviewServer(preview) {
      const vite = await createVite({
        configFile: false,
        appType: 'custom',
        server: { middlewareMode: true, watch: null, ws: false },
        resolve: { alias },
        optimizeDeps: { noDiscovery: true },
        cacheDir: '.cache/preview',
        logLevel: 'error',
      })
      preview.httpServer.on('close', () => void vite.close())
      serve(preview.middlewares, () => vite.ssrLoadModule('/server/index.ts') as Promise<DevServerModule>)
    },
  }
}

/** Adds the styles of exactly those widgets that a file imports. */
function widgetStyles(): Plugin {
  const kebab = (name: string) => name.replace(/\B([A-Z])/g, '-$1').toLowerCase()
  return {
    name: 'widget-styles',
    transform(code, id) {
      if (!id.includes('/src/')) return
      const names = [...code.matchAll(/import \{([^}]+)\} from ['"]vant['"]/g)].flatMap(([, list]) =>
        list.split(',').map(name => name.trim()),
      )
      const widgets = names.filter(name => /^[A-Z]/.test(name) && name !== 'Locale')
      return widgets.length
        ? {
            code: `${widgets.map(name => `import 'vant/es/${kebab(name)}/style/index'`).join('\n')}\n${code}`,
            map: null,
          }
        : undefined
    },
  }
}

/** Takes the widgets' icons from the build alone, not from the public host that their styles name too, and hides their characters from screen readers. */
function ownIcons(): Plugin {
  return {
    name: 'own-icons',
    enforce: 'pre',
    transform: (code, id) =>
      id.includes('vant/es/icon/index.css')
        ? {
            code: code
              .replace(/,\s*url\(\/\/[^)]+\)\s*format\("woff"\)/, '')
              .replace(/content:("\\\w+")/g, 'content:$1;content:$1/""'),
            map: null,
          }
        : undefined,
  }
}

/** Puts the licence texts beside the build that `licences.md` does not hold. */
function moreLicences(): Plugin {
  const texts = {
    'libheif-licence.txt': ['libheif-js/libheif-wasm/LICENSE'],
    'echarts-notices.txt': ['echarts/NOTICE', 'echarts/licenses/LICENSE-d3'],
    'phone-plug-ins-licences.txt': [
      '@capgo/background-geolocation/LICENSE',
      '@capacitor-firebase/messaging/LICENSE',
      '@capacitor/splash-screen/LICENSE',
      '@capacitor/android/LICENSE',
      '@capacitor/ios/LICENSE',
    ],
  }
  return {
    name: 'more-licences',
    generateBundle() {
      for (const [fileName, files] of Object.entries(texts))
        this.emitFile({
          type: 'asset',
          fileName,
          source: files.map(file => `${file}\n\n${readFileSync(`node_modules/${file}`, 'utf8')}`).join('\n\n'),
        })
    },
  }
}

/** Whether a setting names a server without encryption. */
const isPlain = (setting: string) => /^http:/.test(setting)

/** Names the settings that a release lacks, and those that phones refuse: nobody would notice before the first sign-in. */
function doubtfulSettings(): Plugin {
  let config: ResolvedConfig
  return {
    name: 'doubtful-settings',
    apply: (_, { mode }) => mode === 'production',
    configResolved: resolved => void (config = resolved),
    closeBundle() {
      const names = new Set(readFileSync('src/app/addresses.ts', 'utf8').match(/VITE_\w+/g))
      const missing = [...names].filter(name => !(name in config.env))
      if (missing.length)
        config.logger.warn(
          `\nNot set: ${missing.join(', ')}.\nIn their place the app takes those of the development server, which no phone reaches. The README says how to set them.`,
        )
      const plain = Object.keys(config.env).filter(name => isPlain(config.env[name]))
      if (plain.length)
        config.logger.warn(
          `\nWithout encryption: ${plain.join(', ')}.\nPhones refuse "http:", so there the app does without these servers. A browser reaches them.`,
        )
      const { VITE_REGISTRATION_VECTOR: vector } = config.env
      if (vector !== undefined && Buffer.byteLength(vector) !== 16)
        config.logger.warn(
          '\nNot 16 letters long: VITE_REGISTRATION_VECTOR.\nSo the link with which drivers from outside register has no key, and the public page refuses it.',
        )
    },
  }
}

/** Writes the page's icon into the page, as a PNG: a browser loads and draws it again with every step of the history. */
function pageIcon(): Plugin {
  const path = '/src/look/icon.png'
  return {
    name: 'page-icon',
    transformIndexHtml: {
      order: 'pre',
      handler: html => html.replace(path, `data:image/png;base64,${readFileSync(`.${path}`, 'base64')}`),
    },
  }
}

/** What a page may load. On an iPhone the app's own files have the scheme `capacitor:`. */
function contentPolicy(): Plugin {
  const own = ["'self'", 'capacitor:']
  const plain: string[] = []
  return {
    name: 'content-policy',
    configResolved({ env }) {
      // The tenants' servers may have no encryption either.
      if (Object.values(env).some(isPlain)) plain.push('http:', 'ws:')
    },
    transformIndexHtml() {
      const rules = {
        'default-src': own,
        'script-src': [...own, "'wasm-unsafe-eval'"],
        'style-src': [...own, "'unsafe-inline'"],
        // A tenant's servers are known only from the sign-in.
        'connect-src': [...own, 'https:', 'wss:', 'blob:', ...plain],
        'img-src': [...own, 'https:', 'data:', 'blob:', ...plain],
        'font-src': [...own, 'data:'],
        // A page in a frame would reach the phone's plug-ins, and a form would leave its answer in the app's place.
        'frame-src': ["'none'"],
        'form-action': ["'none'"],
        'object-src': ["'none'"],
        'base-uri': ["'none'"],
      }
      const content = Object.entries(rules)
        .map(([name, sources]) => [name, ...sources].join(' '))
        .join('; ')
      return [{ tag: 'meta', attrs: { 'http-equiv': 'Content-Security-Policy', content }, injectTo: 'head-prepend' }]
    },
  }
}

interface Modules {
  getModuleInfo(id: string): { importedIds: string[] } | null
}

/**
 * What the start needs, what the first screens need, and what many others share is one file each: a cheap phone spends longer on a
 * hundred small ones than on what they hold.
 */
function chunks() {
  /** A file of ours with all that it imports, but for what is loaded later. */
  const needs = (...files: string[]) => {
    let known: Set<string> | undefined
    return (id: string, modules: Modules) => {
      if (!known) {
        known = new Set(files.map(file => fileURLToPath(new URL(`src/${file}`, import.meta.url))))
        for (const needed of known) modules.getModuleInfo(needed)?.importedIds.forEach(imported => known!.add(imported))
      }
      return known.has(id)
    }
  }
  // `main.ts` itself starts the app: the playground shares what it needs, not that.
  const atStart = needs('shell/start.ts')
  const atHome = needs('components/home/login.component.vue', 'components/home/main.component.vue')
  return [
    {
      name: (id: string, modules: Modules) => (atStart(id, modules) ? 'start' : null),
      debugName: 'start',
      priority: 3,
    },
    { name: (id: string, modules: Modules) => (atHome(id, modules) ? 'home' : null), debugName: 'home', priority: 2 },
    { name: 'screens', test: /\/(src|vant)\//, minShareCount: 4, priority: 1 },
  ]
}

/** Not every web server takes a `.mjs` for a script. */
const assetFileNames = ({ names: [name = ''] }: { names: string[] }) =>
  `assets/[name]-[hash]${name.endsWith('.mjs') ? '.js' : '[extname]'}`

/** Caches the transformed files between test runs, except for those whose result also depends on other files. */
function testCache(): Plugin {
  const dependsOnOthers = /import\.meta\.glob|defineProps<[A-Z]/
  return {
    name: 'test-cache',
    configureVitest: ({ experimental_defineCacheKeyGenerator }) =>
      experimental_defineCacheKeyGenerator(({ sourceCode }) => (dependsOnOthers.test(sourceCode) ? false : undefined)),
  }
}

/**
 * Files that replace modules load an app of their own, as do those that say "own app" in a comment. All others share one,
 * which takes half the time.
 */
function testProjects() {
  const files = ['src', 'server', 'tests'].flatMap(folder =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter(name => name.endsWith('.test.ts'))
      .map(name => `${folder}/${name}`),
  )
  const apart = /\bvi\.(mock|unmock|doMock|resetModules)\(|\/\/ own app\b/i
  const [own, shared] = [true, false].map(wanted =>
    files.filter(file => apart.test(readFileSync(file, 'utf8')) === wanted),
  )
  return [
    { extends: true as const, test: { name: 'own app', include: own } },
    { extends: true as const, test: { name: 'shared app', include: shared, isolate: false } },
  ]
}

const alias = { '@': fileURLToPath(new URL('src', import.meta.url)) }

export default defineConfig(({ mode }) => ({
  plugins: [
    vue(),
    mode !== 'test' && widgetStyles(),
    ownIcons(),
    mode !== 'test' && developmentServer(),
    moreLicences(),
    doubtfulSettings(),
    pageIcon(),
    contentPolicy(),
    mode === 'test' && testCache(),
  ],
  resolve: { alias },
  // Found one after the other, the widgets' styles would reload the page again and again at the first start.
  optimizeDeps: {
    include: 'button cell cell-group checkbox field form icon loading pull-refresh radio radio-group'
      .split(' ')
      .map(widget => `vant/es/${widget}/style/index`),
  },
  base: './',
  server: {
    port: Number(process.env.PORT ?? 8100),
    strictPort: true,
    // A build that is made while the app runs must not reload the app.
    watch: { ignored: ['**/.cache/**', '**/android/**', '**/ios/**'] },
  },
  preview: { port: Number(process.env.PORT ?? 8100), strictPort: true },
  build: {
    outDir: 'www',
    // The oldest web views that the phone shells open the app in.
    target: ['chrome108', 'ios15.5'],
    license: { fileName: 'licences.md' },
    rollupOptions: {
      input: mode === 'trial' ? ['index.html', 'playground.html'] : 'index.html',
      checks: {
        // What one screen loads later may come with another from the beginning.
        ineffectiveDynamicImport: false,
        // A busy machine is no fault of the plug-ins.
        bundlerTimings: false,
      },
      output: { assetFileNames, codeSplitting: { groups: chunks() } },
    },
  },
  test: {
    environment: 'jsdom',
    setupFiles: ['tests/setup.ts'],
    silent: 'passed-only',
    // Limits for a machine that is busy with others; `tests/setup.ts` has those of a single wait.
    testTimeout: 60_000,
    hookTimeout: 60_000,
    experimental: { fsModuleCache: true },
    projects: mode === 'test' ? testProjects() : undefined,
  },
}))
