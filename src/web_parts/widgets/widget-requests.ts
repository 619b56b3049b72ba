import { WidgetListResponseSchema, type WidgetView } from '../../bridge/cortex/cortex-widget'
import { isOutOfCreditsResponse, OUT_OF_CREDITS_FEATURE_COPY } from '../runtime/failures/out-of-credits'
import { codeFrom, RequestFailure, serverMessageFrom, userMessageFrom } from '../runtime/failures/request-failure'
import { webFetch } from '../runtime/relay/web-fetch'

export const JSON_HEADERS = { 'Content-Type': 'application/json' }

/** Its message is the whole sentence that a widget's panel shows. */
export class WidgetPanelFailure extends Error {
  override readonly name = 'WidgetPanelFailure'
}

export type FailureWords = {
  /** Opens every refusal. */
  readonly headline: string
  /** The server may have done it all the same. */
  readonly noAnswer: string
  /** Whole sentences, by the refusal's code. */
  readonly byCode?: Readonly<Record<string, string>>
  /** Whether the request can be refused for lack of credits. */
  readonly spendsCredits?: boolean
}

/** The route of a document's widgets, or one below it. */
export function widgetsPath(slug: string, ...segments: string[]): string {
  return `/api/cortex/documents/${[slug, 'widgets', ...segments].map(encodeURIComponent).join('/')}`
}

/** A refused or malformed list is empty. It rejects when no answer comes. */
export async function readWidgets(slug: string): Promise<readonly WidgetView[]> {
  const response = await webFetch(widgetsPath(slug))
  if (!response.ok) return []
  return WidgetListResponseSchema.safeParse(await jsonOf(response)).data?.widgets ?? []
}

/** Whether people have entered something into the widget, as far as can be told: without an answer they may have. */
export async function mayHoldEntries(slug: string, widgetId: string): Promise<boolean> {
  const response = await webFetch(widgetsPath(slug)).catch(() => null)
  const list = response?.ok ? WidgetListResponseSchema.safeParse(await jsonOf(response)).data : null
  return list ? list.widgets.some(({ id, hasState }) => id === widgetId && hasState) : true
}

export const jsonOf = (response: Response): Promise<unknown> => response.json().catch(() => null)

/** `failure` is a refusing response, or what the request threw. */
export async function sentenceOf(failure: unknown, words: FailureWords): Promise<string> {
  if (!(failure instanceof Response)) return words.noAnswer
  const { status, body } = await RequestFailure.fromResponse(failure)
  // Without a headline: the panel recognises this very sentence, and adds the link to billing.
  if (words.spendsCredits && isOutOfCreditsResponse(status, body)) return OUT_OF_CREDITS_FEATURE_COPY

  const { headline, byCode = {} } = words
  const code = codeFrom(body)
  if (code !== null && Object.hasOwn(byCode, code)) return byCode[code] || headline
  const serverWords = userMessageFrom(body) ?? serverMessageFrom(body)
  return serverWords ? `${headline} ${serverWords}` : headline
}
