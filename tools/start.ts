// npm start [-- --calls 10000] [a first command, such as drop]: the app in a window, on the local platform.
import { type ChildProcess, spawn, spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { createInterface } from 'node:readline'
import { parseArgs } from 'node:util'
import { seedClips } from '../stand_in/clips/seed-clips'
import { followHost, HOST_HELP } from '../stand_in/desktop/follow-host'
import { startOnHost } from '../stand_in/desktop/start-on-host'
import { runCommand } from '../stand_in/platform/commands'
import { LOCAL_PASSWORD, PEOPLE } from '../stand_in/platform/company/people'
import { START_OPTIONS } from '../stand_in/platform/domains'
import { type Platform, startPlatform } from '../stand_in/platform/start-platform'
import { buildApp } from './build-app'

const ELECTRON = 'node_modules/electron'
/** Each checkout has its own, so that their apps run side by side. */
const USER_DATA = resolve('out/user-data')
/** Longer than the app itself waits for what must end before it quits. */
const QUIT_LIMIT_MS = 15_000
/** Soon enough for its card to show before the first simulated call, which closes it. */
const FIRST_MEETING_MINUTES = 4
/** Calls come and go, are offered, and land on the local platform. */
const SIMULATED_CALLS = {
  VEMRA_SIMULATE_RECORDER: '1',
  VEMRA_SIMULATE_UNSCHEDULED: '1',
  VEMRA_SIMULATE_UPLOADS_FROM_VEMRA: '1',
}

if (process.platform === 'linux' && !process.env.DISPLAY) {
  console.error('There is no display here to open a window on. To see the app all the same: npm run pictures')
  process.exit(1)
}
const { options, firstCommand } = readArguments()

await buildApp()
if (!existsSync(join(USER_DATA, 'clips'))) seedClips(USER_DATA)
const platform = await startPlatform({ firstMeeting: FIRST_MEETING_MINUTES, ...options })
if (firstCommand) console.log(runCommand(firstCommand, platform))
const app = startApp(platform)
const runHostCommand = app.connected ? followHost(app, console.log) : null // Electron has real menus.

console.log(`
Vemra is starting, on the local platform.
  Sign in as  ${PEOPLE.maren.email}, password ${LOCAL_PASSWORD}
  Or as       ${PEOPLE.noor.email}, who also needs a code, which is printed here

${runCommand('help', platform)}
${runHostCommand ? HOST_HELP : ''}
`)
const terminal = createInterface({ input: process.stdin })
terminal.on('line', (line) => {
  if (!line.trim() || runHostCommand?.(line)) return
  console.log(runCommand(line, platform))
  if (runHostCommand && line.trim() === 'help') console.log(HOST_HELP)
})

process.on('SIGINT', endApp) // The terminal signals the app too; a second signal does no harm.
process.on('SIGTERM', endApp)
app.on('exit', async (code) => {
  terminal.close()
  await platform.stop()
  process.exit(code ?? 0)
})

function readArguments() {
  const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: Object.fromEntries(Object.keys(START_OPTIONS).map((name) => [name, { type: 'string' } as const])),
  })
  const options = Object.entries(values).map(([name, text]) => {
    if (!/^\d+$/.test(String(text))) throw new Error(`--${name} takes a whole number`)
    return [name, Number(text)] as const
  })
  return { options: Object.fromEntries(options), firstCommand: positionals.join(' ') }
}

function endApp() {
  app.kill()
  setTimeout(() => app.kill('SIGKILL'), QUIT_LIMIT_MS)
}

function startApp(platform: Platform): ChildProcess {
  const hasOwnSimulation = Object.keys(process.env).some((name) => /^VEMRA_SIMULATE_(?!UPDATE_)/.test(name))
  const env = { ...platform.env, ...(!hasOwnSimulation && SIMULATED_CALLS), VEMRA_USER_DATA: USER_DATA }
  const electron = process.platform === 'linux' ? null : electronProgram()
  // Through the IPC channel the host notices when this process is killed, and ends the app.
  if (!electron) return startOnHost({ headed: true, env }, { stdio: ['inherit', 'inherit', 'inherit', 'ipc'] })
  const switches = [
    `--ignore-certificate-errors-spki-list=${env.VEMRA_HOST_TRUSTED_KEY}`,
    '--disable-features=LocalNetworkAccessChecks', // Or pages may not show pictures from this machine.
  ]
  return spawn(electron, ['.', ...switches], { stdio: 'inherit', env: { ...process.env, ...env } })
}

/** Electron's own installer fetches its program once. Importing the package would do so in the middle of a run. */
function electronProgram(): string | null {
  spawnSync(process.execPath, [join(ELECTRON, 'install.js')], { stdio: 'inherit' })
  const pathFile = join(ELECTRON, 'path.txt')
  return existsSync(pathFile) ? join(ELECTRON, 'dist', readFileSync(pathFile, 'utf8')) : null
}
