import { type ZodType, z } from 'zod'
import type { CortexRefusal } from '../../bridge/cortex/cortex-refusal'
import type { ApiRequest, Refused } from '../backend/api/api-answer'
import { askRoute } from '../backend/api/ask-route'
import type { Requests } from '../backend/api/create-calls-requests'
import { isUnknownRoute, type RefusalMapping } from '../backend/api/refusals'

const optionalText = z.string().optional().catch(undefined)
const refusalWordsSchema = z.object({ message: optionalText, userMessage: optionalText }).catch({})

/** For writes whose reply holds nothing that the app needs. */
export const NO_REPLY = z.unknown()

type RefusalOptions<Own> = {
  /** The page has its own sentence for a conflict. */
  readonly ownWords?: boolean
  /** Tried before the shared rules. */
  readonly own?: (refused: Refused) => Own | null
}
type Change<Reply, Own> = RefusalOptions<Own> & {
  /** Names the request in the log. */
  readonly route: string
  readonly request: ApiRequest
  readonly reply: ZodType<Reply>
}

/** One write of the knowledge base. Anything but "ok" can be returned to the page as it is. */
export function sendChange<Reply, Own = never>(requests: Requests, change: Change<Reply, Own>) {
  return askRoute(requests, { ...change, refused: cortexChangeRefusal(requests, change) })
}

/** A 403 on a write is about that one thing. Unlike on a read, it leaves the chosen workspace alone. */
function cortexChangeRefusal<Own>(
  requests: Requests,
  { ownWords = false, own }: RefusalOptions<Own>,
): RefusalMapping<Own | CortexRefusal> {
  function statusOf(refused: Refused): Own | CortexRefusal | null {
    if (isUnknownRoute(refused)) return { status: 'needs-newer' }
    const owned = own?.(refused)
    if (owned) return owned
    if (refused.status === 403) return { status: 'refused', message: null }
    if (refused.status === 409) return { status: 'refused', message: ownWords ? null : refusalMessage(refused) }
    return null
  }
  return (route, answer, asked) => requests.refusal(route, answer, asked, statusOf) ?? { status: 'not-found' }
}

export const refusalWords = ({ body }: Refused) => refusalWordsSchema.parse(body)

/** What the platform wants the person to read. */
export function refusalMessage(refused: Refused): string | null {
  const { userMessage, message } = refusalWords(refused)
  return userMessage || message || null
}
