/*
 * Answers a GET for a widget's address with an HTML page. The address is parsed, the page is
 * streamed from the document's widget route, its status and type are checked, and it is read whole
 * under a size limit before a Response is made. A refusal is a composed page as well, sent under
 * the same headers, so the frame has something to draw in both cases.
 */
import { composeWidgetSrcdoc, WIDGET_POLICY, WIDGET_SANDBOX } from '../../../bridge/widgets/compose-widget-srcdoc'
import { widgetFrameOf } from '../../../bridge/widgets/widget-frame-address'
import type { Requests } from '../../backend/api/create-calls-requests'
import { isUnknownRoute } from '../../backend/api/refusals'
import { errorWithoutLinks } from '../../backend/error-message'
import type { Log } from '../../backend/logger'
import { documentRoute } from '../cortex-addresses'
import { discard, readStreamed, type Stream, type Streamed, streamDocument } from './stream-document'

const FRAME_TIMEOUT_MS = 30_000
/**
 * 4,194,304 bytes. For a longer page readStreamed gives null, which pageOf turns into a 413.
 */
const WIDGET_FRAME_MAX_BYTES = 4 * 1_048_576

const CANT_SHOW = 'This widget can’t be shown right now.'
const NEEDS_NEWER = 'This widget needs a newer version of Vemra. Open the document on Vemra on the web for now.'
const REFUSAL_CSS = 'p{margin:0;padding:28px 16px;font:14px/21px system-ui,sans-serif;color:#484948;text-align:center}'

/** The policy and the sandbox hold whatever the page or its frame element says. */
const FRAME_HEADERS = {
  'content-type': 'text/html; charset=utf-8',
  'content-security-policy': `${WIDGET_POLICY}; sandbox ${WIDGET_SANDBOX}`,
  'x-content-type-options': 'nosniff',
  'x-dns-prefetch-control': 'off',
  'referrer-policy': 'no-referrer',
  'cache-control': 'no-store',
}

type Deps = { readonly requests: Requests; readonly stream: Stream | null; readonly log: Log }

/** Answers the widget scheme with a widget's page from the product API, or with a page that says why not. */
export function createWidgetFrames({ requests, stream, log }: Deps) {
  async function pageOf(answer: Streamed, widgetId: string): Promise<Response> {
    const { status, headers } = answer
    // A redirect counts as 'ok' for the stream and is turned away here by its status. startsWith
    // lets a charset follow the type. The body is still unread, so it is cancelled first.
    if (status !== 200 || !headers.get('content-type')?.startsWith('text/html')) {
      await discard(answer)
      log.warn('cortex.widget_frame_refused', { reason: 'not_a_page', status })
      return notShown(502, CANT_SHOW, widgetId)
    }
    try {
      const page = await readStreamed(answer, WIDGET_FRAME_MAX_BYTES)
      return page ? new Response(page, { headers: FRAME_HEADERS }) : notShown(413, CANT_SHOW, widgetId)
    } catch (error) {
      // The body can still fail after good headers, for instance when the time limit strikes
      // halfway. Nothing has been passed on by then, so a 502 page can take its place.
      log.warn('cortex.widget_frame_failed', { error: errorWithoutLinks(error) })
      return notShown(502, CANT_SHOW, widgetId)
    }
  }

  return {
    async widgetFrame({ method, url }: { readonly method: string; readonly url: string }): Promise<Response> {
      // Another method gives null as well, and so ends in the same 404 as a malformed address.
      const frame = method === 'GET' ? widgetFrameOf(url) : null
      if (!frame) {
        log.warn('cortex.widget_frame_refused', { reason: 'address' })
        return notShown(404, CANT_SHOW, '')
      }
      const { slug, widgetId } = frame
      if (!stream) return notShown(503, CANT_SHOW, widgetId)
      const path = `${documentRoute(slug)}/widgets/${widgetId}/frame`
      const answer = await streamDocument(stream, requests, { path }, FRAME_TIMEOUT_MS)
      if (answer.kind === 'ok') return pageOf(answer, widgetId)
      // Comes before the general refusal, because this one gets other words and is not logged.
      if (answer.kind === 'refused' && isUnknownRoute(answer)) return notShown(404, NEEDS_NEWER, widgetId)
      const status = answer.kind === 'refused' ? answer.status : null
      log.warn('cortex.widget_frame_refused', { reason: answer.kind, status })
      // A refusal with 403 stays 403. A status below 400, or an answer that is no refusal and so
      // has none, becomes 502.
      return notShown(status !== null && status >= 400 ? status : 502, CANT_SHOW, widgetId)
    },
  }
}

/** Composed like a widget, so that it reports its height: until then the host keeps its loading cover over the frame. */
function notShown(status: number, text: string, widgetId: string): Response {
  // The text goes into the markup unescaped, so callers pass the fixed sentences above. The id is
  // '' when the address could not be parsed.
  const page = composeWidgetSrcdoc({
    widgetId,
    html: `<p>${text}</p>`,
    css: REFUSAL_CSS,
    js: '',
    state: null,
    data: null,
  })
  return new Response(page, { status, headers: FRAME_HEADERS })
}
