import { type ChildProcess, type SpawnOptions, spawn } from 'node:child_process'
import { resolve } from 'node:path'
import { fileURLToPath } from 'node:url'

const LOADER = new URL('./register-host.ts', import.meta.url).href
const REPOSITORY = fileURLToPath(new URL('../../', import.meta.url))

export type HostOptions = {
  /** The main script. Without one: the built app. */
  readonly entry?: string
  /** With windows on the screen, for a person. */
  readonly headed?: boolean
  readonly env?: Readonly<Record<string, string | undefined>>
}

/** Starts a main script in a process of its own, with the host in Electron's place. */
export function startOnHost(
  { entry = 'dist/main/main.js', headed = false, env }: HostOptions,
  options: SpawnOptions = { stdio: 'inherit' },
): ChildProcess {
  return spawn(process.execPath, ['--import', 'tsx/esm', '--import', LOADER, resolve(REPOSITORY, entry)], {
    ...options,
    cwd: REPOSITORY,
    env: { ...process.env, ...(headed ? { VEMRA_HOST_HEADED: '1' } : {}), ...env },
  })
}
