import { spawn } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'

const PACKAGES: Partial<Record<string, string>> = { biome: '@biomejs/biome', tsc: 'typescript' }

export type Ending = { readonly ok: boolean; readonly output: string; readonly seconds: number }

/** Runs a package's program to its end, or gives it up in time, together with everything that it started. */
export function runProgram(name: string, programArguments: readonly string[], limitSeconds: number): Promise<Ending> {
  const startedAt = performance.now()
  const child = spawn(process.execPath, [programFile(name), ...programArguments], {
    stdio: ['ignore', 'pipe', 'pipe'],
    env: { ...process.env, [process.stdout.isTTY ? 'FORCE_COLOR' : 'NO_COLOR']: '1' },
    detached: process.platform !== 'win32', // A group of its own, which can be ended as one.
  })
  let output = ''
  for (const stream of [child.stdout, child.stderr]) {
    stream.setEncoding('utf8').on('data', (text) => {
      output += text
    })
  }
  function endAll() {
    if (!child.pid || child.exitCode !== null) return
    if (process.platform === 'win32') child.kill()
    else process.kill(-child.pid, 'SIGKILL')
  }
  process.once('exit', endAll)

  return new Promise((resolve) => {
    const end = (ok: boolean, lastWords = '') => {
      clearTimeout(limit)
      process.off('exit', endAll)
      resolve({ ok, output: output + lastWords, seconds: (performance.now() - startedAt) / 1000 })
    }
    const limit = setTimeout(() => {
      endAll()
      end(false, `\nGiven up after ${limitSeconds} s of waiting for: ${name} ${programArguments.join(' ')}\n`)
    }, limitSeconds * 1000)
    child.on('error', (error) => end(false, error.message))
    child.on('close', (code) => end(code === 0))
  })
}

/** The file behind a package's command: no shell and no wrapper stands between us and what must be ended. */
function programFile(name: string): string {
  const folder = join('node_modules', PACKAGES[name] ?? name)
  const { bin } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))
  return join(folder, typeof bin === 'string' ? bin : bin[name])
}
