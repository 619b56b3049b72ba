/*
 * Builds the actions by which an editor inserts, generates, changes and removes the widgets of one
 * document. Requests that are answered with a widget go through `send`, which turns the response
 * or the failure into an outcome. A new widget then goes through `place`, which needs a spot in
 * the text for it, and a changed one through `replace`. Both hand the server's record to
 * `onWidget`. Removal and the list of agent runs make their own requests, because their answers
 * hold no widget.
 */
import {
  AgentRunListResponseSchema,
  WidgetCreateResponseSchema,
  WidgetRemovalResponseSchema,
  WidgetSaveResponseSchema,
  type WidgetView,
} from '../../bridge/cortex/cortex-widget'
import { errorName } from '../../bridge/error-name'
import { noteWidgetRemoval } from '../../renderer/shared/kept-text/own-version'
import type { ToastOptions } from '../../renderer/shared/overlays/toast-list'
import type { PlaceWidget, WidgetActions, WidgetOutcome } from '../editor/dialect/cortex-widgets'
import { createLogger } from '../runtime/failures/create-logger'
import { isAbortError } from '../runtime/failures/request-failure'
import { webFetch } from '../runtime/relay/web-fetch'
import * as COPY from './widget-copy'
import { type FailureWords, JSON_HEADERS, jsonOf, sentenceOf, WidgetPanelFailure, widgetsPath } from './widget-requests'

/** A request that is answered with a widget. */
type Operation = FailureWords & {
  readonly method: 'POST' | 'PATCH'
  readonly schema: typeof WidgetCreateResponseSchema
  /**
   * Shown when the server reports success but its answer doesn't fit the schema.
   */
  readonly unreadable: string
}

/**
 * The base for both kinds of insertion below, which add only what sets them apart.
 */
const INSERT: Operation = {
  method: 'POST',
  schema: WidgetCreateResponseSchema,
  headline: COPY.WIDGET_INSERT_FAILED_HEADLINE,
  noAnswer: COPY.WIDGET_INSERT_MAY_NOT_HAVE_LANDED,
  unreadable: COPY.WIDGET_INSERT_UNREADABLE_ANSWER,
}
const INSERT_PASTED: Operation = { ...INSERT, byCode: { invalid_widget_html: COPY.WIDGET_INSERT_CODE_REFUSED } }
const INSERT_AGENT_RUN: Operation = { ...INSERT, spendsCredits: true }
const GENERATE: Operation = {
  method: 'POST',
  schema: WidgetCreateResponseSchema,
  headline: COPY.WIDGET_GENERATE_FAILED_HEADLINE,
  noAnswer: COPY.WIDGET_GENERATE_MAY_NOT_HAVE_LANDED,
  unreadable: COPY.WIDGET_GENERATE_UNREADABLE_ANSWER,
  spendsCredits: true,
}
const SAVE_CODE: Operation = {
  method: 'PATCH',
  schema: WidgetSaveResponseSchema,
  headline: COPY.WIDGET_CODE_SAVE_FAILED_HEADLINE,
  noAnswer: COPY.WIDGET_CODE_SAVE_MAY_NOT_HAVE_LANDED,
  unreadable: COPY.WIDGET_CODE_SAVE_UNREADABLE_ANSWER,
  byCode: { external_resource_refs: COPY.WIDGET_CODE_SAVE_REFUSED },
}
const REMOVE: FailureWords = {
  headline: COPY.WIDGET_REMOVE_FAILED_HEADLINE,
  noAnswer: COPY.WIDGET_REMOVE_MAY_NOT_HAVE_LANDED,
}
/**
 * Loading a list changes nothing, so a missing answer needs no words of its own about what may
 * have happened.
 */
const LIST_RUNS: FailureWords = {
  headline: COPY.WIDGET_AGENT_RUNS_LOAD_FAILED_HEADLINE,
  noAnswer: COPY.WIDGET_AGENT_RUNS_LOAD_FAILED_HEADLINE,
}

const log = createLogger('widgets')

type Deps = {
  readonly slug: string
  readonly showToast: (toast: ToastOptions) => void
  /** The server has made or changed this widget. */
  readonly onWidget: (widget: WidgetView) => void
  /** A removal has changed the stored document. */
  readonly onDocumentUpdated: (updatedAt: string) => void
}

/** What an editor can do to a document's widgets. Nothing is optimistic: each action shows what the server answered. */
export function createWidgetActions({
  slug,
  showToast,
  onWidget,
  onDocumentUpdated,
}: Deps): Required<Omit<WidgetActions, 'noteStateSaved'>> {
  // Used for a removal that was asked for and for taking back an unplaced widget. The removal is
  // noted before the request leaves, so the note is there before any answer can be.
  const sendRemoval = (widgetId: string) => {
    noteWidgetRemoval(widgetId)
    return webFetch(widgetsPath(slug, widgetId), { method: 'DELETE' })
  }

  /** A widget whose place in the text has gone meanwhile is removed again. */
  async function place(outcome: WidgetOutcome, placeWidget: PlaceWidget | undefined): Promise<WidgetOutcome> {
    if (!outcome.ok || !outcome.widget) return outcome
    const { widget } = outcome
    // A missing callback counts as a lost place too: the widget is on the server by now, and would
    // otherwise stay there without standing in the text.
    if (!placeWidget?.(widget.id)) {
      // A request that throws here is only logged, as the person is told the same thing either
      // way.
      await sendRemoval(widget.id).catch((error) => warnOf('cortex.widget_rollback_failed', error))
      return { ok: false, message: COPY.WIDGET_INSERT_PLACEMENT_LOST_MESSAGE }
    }
    // Comes after the placement, so that a widget that is taken back is never announced.
    onWidget(widget)
    showToast({ message: COPY.WIDGET_INSERTED_TOAST, tone: 'success' })
    return outcome
  }

  // The widget already has its place in the text, so only its record is passed on. A failure is
  // left to the caller to show.
  function replace(outcome: WidgetOutcome): WidgetOutcome {
    if (outcome.ok && outcome.widget) onWidget(outcome.widget)
    return outcome
  }

  return {
    async insertPastedWidget(html, placeWidget) {
      return place(await send(INSERT_PASTED, widgetsPath(slug), { html }), placeWidget)
    },

    async insertAgentRunWidget(runId, placeWidget, { signal } = {}) {
      return place(await send(INSERT_AGENT_RUN, widgetsPath(slug, 'from-agent-run'), { runId }, signal), placeWidget)
    },

    async generateWidget({ prompt, widgetId, signal, placeWidget }) {
      // For a new widget `widgetId` is undefined, and JSON.stringify leaves it out of the body.
      const outcome = await send(GENERATE, widgetsPath(slug, 'generate'), { prompt, widgetId }, signal)
      return widgetId === undefined ? place(outcome, placeWidget) : replace(outcome)
    },

    async saveWidgetCode(widgetId, { html, css, js }) {
      // Names the three fields so that nothing else on the object that was passed in is sent
      // along.
      return replace(await send(SAVE_CODE, widgetsPath(slug, widgetId), { html, css, js }))
    },

    async removeWidget(widgetId) {
      const response = await sendRemoval(widgetId).catch(() => null)
      // A 404 means that the widget is already gone, which is what was wanted, so it counts as
      // removed.
      if (!response || (!response.ok && response.status !== 404)) {
        showToast({ message: await sentenceOf(response, REMOVE), tone: 'error' })
        return false
      }
      const removal = WidgetRemovalResponseSchema.safeParse(await jsonOf(response))
      // After a 404 or an unreadable answer there is no new document time to report, but the
      // removal still succeeds.
      if (response.ok && removal.success) onDocumentUpdated(removal.data.documentUpdatedAt)
      showToast({ message: COPY.WIDGET_REMOVED_TOAST, tone: 'success' })
      return true
    },

    // Unlike the other actions it throws, with a message that can be shown, since a list has no
    // outcome to carry one.
    async listAgentRunOptions() {
      const response = await webFetch(widgetsPath(slug, 'agent-runs')).catch(() => null)
      if (!response?.ok) throw new WidgetPanelFailure(await sentenceOf(response, LIST_RUNS))
      const list = AgentRunListResponseSchema.safeParse(await jsonOf(response))
      if (!list.success) throw new WidgetPanelFailure(LIST_RUNS.headline)
      return list.data.runs
    },
  }
}

/**
 * Logs the error's name alone, without its message.
 */
export function warnOf(event: string, error: unknown): void {
  log.warn(event, { error: errorName(error) })
}

/**
 * Reports failures as an outcome, so that callers need no catch for a lost connection, a refusal
 * or a cancelled request.
 */
async function send(operation: Operation, path: string, body: object, signal?: AbortSignal): Promise<WidgetOutcome> {
  const { method, schema, unreadable } = operation
  try {
    const response = await webFetch(path, { method, headers: JSON_HEADERS, body: JSON.stringify(body), signal })
    if (!response.ok) return { ok: false, message: await sentenceOf(response, operation) }
    const answer = schema.safeParse(await jsonOf(response))
    return answer.success ? { ok: true, widget: answer.data.widget } : { ok: false, message: unreadable }
  } catch (error) {
    // The cancellation is told apart first, because the person caused it and it shouldn't read as
    // a failed connection.
    const message = isAbortError(error) ? COPY.WIDGET_GENERATION_CANCELLED_MESSAGE : await sentenceOf(error, operation)
    return { ok: false, message }
  }
}
