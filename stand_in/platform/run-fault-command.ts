/*
 * Carries out one typed command on a running platform and returns the reply to show. `clear`,
 * `expire` and `pausing` act at once on the faults, tokens and notetaker options passed in; other
 * lines go to `readFault`, which parses without changing anything. When it returns null, the help
 * text is the reply and no fault is added.
 */
import { PAUSINGS } from './calls/notetaker-routes'
import type { Fault } from './faults'
import type { Platform } from './start-platform'

const FAULT_HELP = `Trouble is a line typed here:
  slow 3000                  every answer takes 3 seconds longer
  refuse 503 upstream_error  every answer is this refusal
  drop                       the line is dead
  nonsense                   a Wi-Fi sign-in page answers instead
  expire                     everybody's access token ends now
  pausing leaves             the notetaker leaves when it is paused; also: unconfirmed, stays
  clear                      all is well again
After the first four may stand the beginning of a path, such as /api/desktop/me, and how often, such as x2.`

/** Does what a person typed, and answers with what now holds. */
export function runFaultCommand(
  line: string,
  { faults, tokens, notetaker }: Pick<Platform, 'faults' | 'tokens' | 'notetaker'>,
): string {
  const words = line.trim().split(/\s+/)
  if (words[0] === 'clear') {
    faults.clear()
    return 'All is well again.'
  }
  if (words[0] === 'expire') {
    tokens.expireAll()
    return "Everybody's access token has ended."
  }
  // An unknown manner leaves this undefined; `readFault` then knows no kind `pausing` either, so
  // the help appears.
  const pausing = words[0] === 'pausing' && PAUSINGS.find((manner) => manner === words[1])
  if (pausing) {
    notetaker.pausing = pausing
    return `From now on: ${words.join(' ')}`
  }
  const fault = readFault(words)
  if (!fault) return FAULT_HELP
  faults.add(fault)
  return `From now on: ${words.join(' ')}`
}

export function readFault(words: readonly string[]): Fault | null {
  const path = words.find((word) => word.startsWith('/'))
  const times = words.find((word) => /^x[1-9]\d*$/.test(word))
  // Path and count are taken out first, so they may stand anywhere: `drop x1 /auth/` leaves just
  // `drop`.
  const [kind, amount, code] = words.filter((word) => word !== path && word !== times)
  const where = { path, times: times ? Number(times.slice(1)) : undefined }
  if (kind === 'drop' || kind === 'nonsense') return { kind, ...where }
  // A missing amount becomes NaN, which fails this comparison and the status range below.
  if (kind === 'slow' && Number(amount) > 0) return { kind, ms: Number(amount), ...where }
  const status = Number(amount)
  if (kind === 'refuse' && status >= 400 && status < 600) return { kind, status, code: code ?? 'refused', ...where }
  return null
}
