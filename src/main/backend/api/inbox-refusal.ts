import type { InboxRefusal } from '../../../bridge/inbox/inbox-answers'
import type { Refused } from './api-answer'
import type { Requests } from './create-calls-requests'
import type { RefusalMapping } from './refusals'

/**
 * The refusal chain of the inbox and the e-mail drafts, for `askRoute`. Unlike `mapWorkspaceRefusal` it tells a rate
 * limit from an outage, and goes by the code "forbidden" rather than by the status.
 */
export function mapInboxRefusal<const Own = never>(
  requests: Requests,
  own?: (refused: Refused) => Own | null,
): RefusalMapping<Own | InboxRefusal> {
  return (route, answer, asked) => {
    function inboxRule({ status, code, retryAfterMs }: Refused): InboxRefusal | null {
      if (status === 429 || code === 'rate_limited') return { status: 'rate-limited', retryAfterMs }
      if (code !== 'forbidden') return null
      requests.forgetPick(asked)
      return { status: 'forbidden' }
    }
    const rules = (refused: Refused) => own?.(refused) ?? inboxRule(refused)
    return requests.refusal<Own | InboxRefusal>(route, answer, asked, rules) ?? { status: 'not-found' }
  }
}
