import { createHmac } from 'node:crypto'
import type { Person } from '../company/people'

const STEP_MS = 30_000

/** The six digits that the person's authenticator app would show now. */
export function oneTimeCode({ id }: Person, now: number): string {
  const step = Buffer.alloc(8)
  step.writeBigUInt64BE(BigInt(Math.floor(now / STEP_MS)))
  const digest = createHmac('sha1', id).update(step).digest()
  const offset = (digest.at(-1) ?? 0) & 0xf
  return String((digest.readUInt32BE(offset) & 0x7fffffff) % 1_000_000).padStart(6, '0')
}

/** The code before and the one after count too: people type slowly, and clocks differ. */
export function isOneTimeCode(person: Person, code: string, now: number): boolean {
  return [-STEP_MS, 0, STEP_MS].some((away) => oneTimeCode(person, now + away) === code)
}
