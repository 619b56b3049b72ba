import { z } from 'zod'
import type { Refused } from '../api/api-answer'
import type { RequestScope, Requests } from '../api/create-calls-requests'
import type { CancelReason } from './create-flight-table'

// What every service does alike when it starts an agent run.

const TIME_ZONE_NAME = /^[A-Za-z][\w+-]{0,31}(\/[\w+-]{1,32}){0,2}$/
const refusalMessage = z.object({ message: z.string().trim().max(1_000) })

/** For the request's body. The server refuses a whole message for a zone it can't read, so an odd one is left out. */
export function clientTimezoneField(timeZone: string | undefined): { readonly clientTimezone?: string } {
  return timeZone && TIME_ZONE_NAME.test(timeZone) ? { clientTimezone: timeZone } : {}
}

/** The refusals of a thread's routes. They come before the request helper's shared rules. */
export function threadRefusal(requests: Requests, { code }: Refused, asked: RequestScope) {
  if (code === 'thread_not_found') return { status: 'not-found' } as const
  if (code !== 'forbidden') return null
  requests.forgetPick(asked)
  return { status: 'forbidden' } as const
}

/** `message` is the server's text for the person, or empty when it sent none. */
export function outOfCredits({ code, body }: Refused) {
  if (code !== 'out_of_credits') return null
  return { status: 'out-of-credits', message: refusalMessage.safeParse(body).data?.message ?? '' } as const
}

/** The answer of a start that was cancelled before its stream began. */
export function cancelledStart(reason: CancelReason | null): { readonly status: 'signed-out' | 'cancelled' } {
  return { status: reason === 'signed-out' ? 'signed-out' : 'cancelled' }
}
