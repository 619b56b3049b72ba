import { spawn } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'

const PACKAGES: Partial<Record<string, string>> = { biome: '@biomejs/biome', tsc: 'typescript' }

/** Test runners print as they go, so only a hung one stays silent this long, however large the suite. */
const SILENCE_LIMIT_SECONDS = 300

export type ProgramResult = { readonly ok: boolean; readonly output: string; readonly seconds: number }

/**
 * Runs a package's program to its end, or kills it and all that it started once it has been silent too long.
 * `onMessage` gets what the program sends to its parent process.
 */
export function runProgram(
  name: string,
  programArguments: readonly string[],
  onMessage?: (message: unknown) => void,
): Promise<ProgramResult> {
  const startedAt = performance.now()
  const child = spawn(process.execPath, [programFile(name), ...programArguments], {
    stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
    env: { ...process.env, [process.stdout.isTTY ? 'FORCE_COLOR' : 'NO_COLOR']: '1' },
    detached: process.platform !== 'win32', // Its own process group, which can be killed as one.
  })
  let output = ''
  function killAll() {
    if (!child.pid || child.exitCode !== null) return
    if (process.platform === 'win32') child.kill()
    else process.kill(-child.pid, 'SIGKILL')
  }
  process.once('exit', killAll)

  return new Promise((resolve) => {
    const end = (ok: boolean, note = '') => {
      clearTimeout(limit)
      process.off('exit', killAll)
      resolve({ ok, output: output + note, seconds: (performance.now() - startedAt) / 1000 })
    }
    const limit = setTimeout(() => {
      killAll()
      end(false, `\nKilled after ${SILENCE_LIMIT_SECONDS} s without output: ${name} ${programArguments.join(' ')}\n`)
    }, SILENCE_LIMIT_SECONDS * 1000)
    for (const stream of [child.stdout, child.stderr]) {
      stream?.setEncoding('utf8').on('data', (text) => {
        output += text
        limit.refresh()
      })
    }
    if (onMessage) child.on('message', onMessage)
    child.on('error', (error) => end(false, error.message))
    child.on('close', (code) => end(code === 0))
  })
}

/** The script behind a package's command. Running it directly leaves no shell or wrapper to outlive a kill. */
function programFile(name: string): string {
  const folder = join('node_modules', PACKAGES[name] ?? name)
  const { bin } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))
  return join(folder, typeof bin === 'string' ? bin : bin[name])
}
