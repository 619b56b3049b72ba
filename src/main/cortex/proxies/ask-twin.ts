import { WEB_NOT_CONFIGURED, WEB_SIGNED_OUT, type WebAnswer, webJson } from '../../../bridge/web-answer'
import type { ApiRequest, Refused } from '../../backend/api/api-answer'
import type { Requests } from '../../backend/api/create-calls-requests'
import { isUnknownRoute } from '../../backend/api/refusals'
import type { Log } from '../../backend/logger'
import { refusalWords } from '../send-change'

/** `body` is JSON text, which the bridge has checked. */
type Relayed = Pick<ApiRequest, 'method' | 'path' | 'timeoutMs'> & { readonly body: string | null }

type Reports = {
  /** A write went through. */
  readonly onChanged: () => void
  readonly onRefused: (refused: Refused) => void
  /** More fields for the body of a refusal. */
  readonly detailsOf?: (refused: Refused) => object
}

/** Sends a web part's request to its twin among the desktop routes. The reply is passed on unread. */
export async function relay(requests: Requests, { body, ...request }: Relayed, reports: Reports): Promise<WebAnswer> {
  const asked = await requests.ask(body === null ? request : { ...request, body: JSON.parse(body) })
  if (!asked) return WEB_NOT_CONFIGURED
  const { answer } = asked
  switch (answer.kind) {
    case 'signed-out':
      return WEB_SIGNED_OUT
    case 'unreachable':
      return answer
    case 'refused': {
      if (isUnknownRoute(answer)) return { kind: 'needs-newer' }
      reports.onRefused(answer)
      const error = answer.code ?? 'refused'
      return webJson(answer.status, { error, ...refusalWords(answer), ...reports.detailsOf?.(answer) })
    }
    case 'ok':
      if (request.method !== 'GET') reports.onChanged()
      return answer.status === 204 ? { kind: 'answer', status: 204, body: '' } : webJson(answer.status, answer.body)
  }
}

/** The relay of the panes and the widgets. `label` names the route in the log. */
export function askTwin(requests: Requests, log: Log, { label, ...request }: Relayed & { readonly label: string }) {
  const context = { route: label, method: request.method }
  return relay(requests, request, {
    onChanged: () => log.info('cortex.pane_changed', context),
    onRefused: ({ status, code }) => log.warn('cortex.pane_refused', { ...context, status, code }),
  })
}
