// npm start [-- --calls 10000] [trouble from the start, such as drop]: the app in a window, with a platform of its own.
import { type ChildProcess, spawn, spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { createInterface } from 'node:readline'
import { parseArgs } from 'node:util'
import { startOnHost } from '../stand_in/desktop/start-on-host'
import { LOCAL_PASSWORD, PEOPLE } from '../stand_in/platform/company/people'
import { runFaultCommand } from '../stand_in/platform/run-fault-command'
import { type Platform, startPlatform } from '../stand_in/platform/start-platform'
import { buildApp } from './build-app'

const ELECTRON = 'node_modules/electron'
/** Each checkout has its own, so that their apps run side by side. */
const USER_DATA = resolve('out/user-data')
/** Longer than the app itself waits for what must end before it quits. */
const QUIT_LIMIT_MS = 15_000

if (process.platform === 'linux' && !process.env.DISPLAY) {
  console.error('There is no display here to open a window on. To see the app all the same: npm run pictures')
  process.exit(1)
}
const { values: wishes, positionals: trouble } = parseArgs({
  allowPositionals: true,
  options: { calls: { type: 'string' } },
})

await buildApp()
const platform = await startPlatform({ calls: Number(wishes.calls) || undefined })
const initialFault = trouble.join(' ')
if (initialFault) console.log(runFaultCommand(initialFault, platform))
const app = startApp(platform)

console.log(`
Vemra is starting, with a platform of its own on this machine.
  Sign in as  ${PEOPLE.maren.email}, password ${LOCAL_PASSWORD}
  Or as       ${PEOPLE.noor.email}, who needs a code, too: it will stand here

${runFaultCommand('help', platform)}
`)
const terminal = createInterface({ input: process.stdin })
terminal.on('line', (line) => line.trim() && console.log(runFaultCommand(line, platform)))

process.on('SIGINT', endApp) // The terminal tells the app, too; whoever comes second changes nothing.
process.on('SIGTERM', endApp)
app.on('exit', async (code) => {
  terminal.close()
  await platform.stop()
  process.exit(code ?? 0)
})

function endApp() {
  app.kill()
  setTimeout(() => app.kill('SIGKILL'), QUIT_LIMIT_MS)
}

function startApp(platform: Platform): ChildProcess {
  const env = { ...platform.env, VEMRA_USER_DATA: USER_DATA }
  const electron = process.platform === 'linux' ? null : electronProgram()
  // By the channel the host notices when this process is killed, and ends the app.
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
