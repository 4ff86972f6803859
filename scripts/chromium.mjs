import { spawnSync } from 'node:child_process'

const names = ['chromium', 'chromium-browser', 'google-chrome']

function onPath() {
  const found = spawnSync('sh', ['-c', names.map(name => `command -v ${name}`).join(' || ')], { encoding: 'utf8' })
  return found.stdout?.trim() || undefined
}

/** The browser for the browser tests: the one named by CHROMIUM, one on the path, or a fresh one from the system's packages. */
export function chromium() {
  const found = process.env.CHROMIUM || onPath()
  if (found) return found
  if (process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0) {
    spawnSync('apt-get', ['update'], { stdio: 'inherit' })
    spawnSync('apt-get', ['install', '-y', 'chromium'], {
      stdio: 'inherit',
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    })
  }
  const installed = onPath()
  if (installed) return installed
  console.error(
    'The browser tests need Chromium. Install it (on Debian: apt-get install chromium) or name it: CHROMIUM=/path/to/chromium npm test',
  )
  process.exit(1)
}
