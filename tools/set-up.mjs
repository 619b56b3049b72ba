// node tools/set-up.mjs <name>: makes a fresh clone ready, then runs tools/<name>.ts.
// Plain JavaScript on Node's own modules, because it runs before anything is installed.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, lstatSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

const STAMP = 'node_modules/.installed' // Inside the folder, so that deleting the packages deletes it too.
const INSTALL_LIMIT_MS = 15 * 60_000
const LINUX_BROWSER = '/usr/lib/chromium/chromium'
// The fonts are for names and emoji of every script, which would be boxes in pictures.
const DEBIAN_PACKAGES = ['chromium', 'chromium-headless-shell', 'fonts-noto-core', 'fonts-noto-color-emoji']
// Tests and benchmarks make and judge video files with it. The app never needs it.
const TEST_PACKAGES = ['ffmpeg']
const TOOLS_THAT_TEST = ['check', 'bench']

const [tool = '', ...toolArguments] = process.argv.slice(2)
process.chdir(join(import.meta.dirname, '..'))
installPackages()
if (process.platform === 'linux' && tool !== 'package') installDebianPackages()

const { register } = await import('tsx/esm/api')
register()
process.argv = [process.argv[0], join(import.meta.dirname, `${tool}.ts`), ...toolArguments]
await import(`./${tool}.ts`)

function installPackages() {
  if (lstatSync('node_modules', { throwIfNoEntry: false })?.isSymbolicLink()) return // Shared with another checkout.
  const wanted = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex')
  if (existsSync(STAMP) && readFileSync(STAMP, 'utf8') === wanted) return
  console.log('Installing packages…')
  // Everything is a devDependency: with NODE_ENV=production npm would install nothing.
  run('npm', ['ci', '--include=dev', '--ignore-scripts', '--no-audit', '--no-fund', '--loglevel=error'])
  writeFileSync(STAMP, wanted)
}

/** Where Electron can't run, the desktop host shows the app in Chromium. */
function installDebianPackages() {
  const wanted = [...DEBIAN_PACKAGES, ...(TOOLS_THAT_TEST.includes(tool) ? TEST_PACKAGES : [])]
  const missing = wanted.filter((name) => !isInstalled(name))
  if (missing.length === 0) return
  if (process.getuid() === 0 && spawnSync('apt-get', ['--version']).status === 0) {
    console.log(`Installing ${missing.join(', ')}…`)
    const apt = ['-qq', '-y', '-o', 'DPkg::Lock::Timeout=300'] // Another checkout may be installing, too.
    run('apt-get', [...apt, 'update'])
    run('apt-get', [...apt, 'install', '--no-install-recommends', ...missing], { DEBIAN_FRONTEND: 'noninteractive' })
  } else if (!existsSync(LINUX_BROWSER)) {
    fail(`Vemra needs Chromium here: sudo apt-get install ${missing.join(' ')}`)
  } else if (missing.includes('ffmpeg') && spawnSync('ffmpeg', ['-version']).status !== 0) {
    console.warn('The tests of clips and pictures need ffmpeg: sudo apt-get install ffmpeg')
  }
}

function isInstalled(name) {
  const { stdout } = spawnSync('dpkg-query', ['--status', name], { encoding: 'utf8' })
  return stdout?.includes('Status: install ok installed') // There is no output on a system without dpkg.
}

function run(program, programArguments, env = {}) {
  const { status, error } = spawnSync(program, programArguments, {
    stdio: ['ignore', 'ignore', 'inherit'],
    timeout: INSTALL_LIMIT_MS,
    shell: process.platform === 'win32', // npm is a script there.
    env: { ...process.env, ...env },
  })
  if (status !== 0) fail(`${program} ${programArguments.join(' ')} failed. ${error?.message ?? ''}`)
}

function fail(message) {
  console.error(message)
  process.exit(1)
}
