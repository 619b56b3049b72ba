import { join } from 'node:path'

export type Recorded = { readonly name: string; readonly args: readonly unknown[] }

/** The person's computer, as whoever started the app describes it. */
export const system = {
  headed: process.env.VEMRA_HOST_HEADED === '1',
  trustedKey: process.env.VEMRA_HOST_TRUSTED_KEY,
  /** Stands for the person's home where nothing may touch the real one. */
  folder: process.env.VEMRA_HOST_FOLDER,
}

/** What the host can't do for real is told to the process that started the app, where a test reads it. */
export function record(name: string, ...args: unknown[]) {
  const recorded: Recorded = { name, args }
  process.send?.({ recorded: JSON.parse(JSON.stringify(recorded)) })
}

export function inHome(home: string, ...names: string[]): string {
  return join(system.folder ?? home, ...names)
}

/** Functions that do nothing but tell that they were called. */
export function recordOnly<Name extends string>(owner: string, names: readonly Name[]) {
  const calls = names.map((name) => [name, (...args: unknown[]) => record(`${owner}.${name}`, ...args)])
  return Object.fromEntries(calls) as Record<Name, (...args: unknown[]) => void>
}
