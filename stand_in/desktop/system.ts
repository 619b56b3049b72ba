import { join } from 'node:path'

export type Recorded = { readonly name: string; readonly args: readonly unknown[] }

/** The person's computer, as the parent process describes it. */
export const system = {
  headed: process.env.VEMRA_HOST_HEADED === '1',
  trustedKey: process.env.VEMRA_HOST_TRUSTED_KEY,
  /** Replaces the home folder, so that tests never touch the real one. */
  folder: process.env.VEMRA_HOST_FOLDER,
}

/** Reports a call that the host can't carry out to the parent process, where a test reads it. */
export function record(name: string, ...args: unknown[]) {
  const recorded: Recorded = { name, args }
  process.send?.({ recorded: JSON.parse(JSON.stringify(recorded)) })
}

export function inHome(home: string, ...names: string[]): string {
  return join(system.folder ?? home, ...names)
}

/** Methods that only record their calls. */
export function recordOnly<Name extends string>(owner: string, names: readonly Name[]) {
  const calls = names.map((name) => [name, (...args: unknown[]) => record(`${owner}.${name}`, ...args)])
  return Object.fromEntries(calls) as Record<Name, (...args: unknown[]) => void>
}
