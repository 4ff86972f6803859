// Runs the project's commands on any machine that has Node.js, and installs first what is missing.
import { spawn, spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { chromium } from './chromium.mjs'

process.chdir(`${import.meta.dirname}/..`)

function run(command, ...args) {
  const { status, signal } = spawnSync(command, args, { stdio: 'inherit' })
  if (status !== 0) process.exit(status ?? (signal ? 130 : 1))
}
const tool = (name, ...args) => run(process.execPath, `node_modules/${name}`, ...args)

/** Runs several tools at once. Each is a file below `node_modules/` and its arguments. */
async function sideBySide(...tools) {
  const ends = tools.map(
    ([name, ...args]) =>
      new Promise(resolve =>
        spawn(process.execPath, [`node_modules/${name}`, ...args], { stdio: 'inherit' }).on('close', resolve),
      ),
  )
  if ((await Promise.all(ends)).some(status => status !== 0)) process.exit(1)
}

function install() {
  const stamp = 'node_modules/.installed'
  const wanted = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex')
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted) return
  console.log('Installing what the project needs: a minute or two …')
  run('npm', 'ci', '--loglevel=error')
  writeFileSync(stamp, wanted)
}

const vite = 'vite/bin/vite.js'
const vitest = 'vitest/vitest.mjs'
/** The build for browser tests and the bench: the app and the playground. */
const trialBuild = () => tool(vite, 'build', '--mode', 'trial', '--outDir', '.cache/www', '--logLevel', 'warn')

const commands = {
  format: () => tool('prettier/bin/prettier.cjs', '--write', '--log-level', 'warn', '.'),
  /** Several servers may run at once, each on a `PORT` of its own. */
  start: () => tool(vite, '--bypass-lock'),
  build: () => tool(vite, 'build'),
  /** The phone shells' tool needs Node.js 22: an older machine fetches one for it. */
  phones() {
    commands.build()
    const sync = ['node_modules/@capacitor/cli/bin/capacitor', 'sync']
    if (parseInt(process.versions.node) >= 22) run(process.execPath, ...sync)
    else run('npx', '--yes', '--package', 'node@24', 'node', ...sync)
  },
  async test() {
    process.env.CHROMIUM = chromium()
    await sideBySide(
      ['vue-tsc/bin/vue-tsc.js', '--noEmit'],
      ['eslint/bin/eslint.js', '--max-warnings', '0', '.'],
      ['prettier/bin/prettier.cjs', '--check', '--log-level', 'warn', '.'],
    )
    tool(vitest, 'run')
    trialBuild()
    tool(vitest, 'run', '--config', 'e2e/vitest.config.ts')
  },
  bench() {
    process.env.CHROMIUM = chromium()
    trialBuild()
    run(process.execPath, 'bench/run.mjs', ...process.argv.slice(3))
  },
}

install()
await commands[process.argv[2]]()
