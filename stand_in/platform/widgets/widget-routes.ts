/*
 * Serves the widgets inside a document: pasting, taking over from a finished run, generating,
 * editing, refreshing and deleting them. Every route passes through inDocument, which finds the
 * document and checks the right to edit, and those for one widget also pass through onWidget,
 * which adds the widget to the request. New and changed widgets are written by the put of
 * widgetStore, which takes whole widgets, so a change spreads the old one first. Deleting also
 * takes the widget's lines out of the document's markdown.
 */
import { setTimeout as wait } from 'node:timers/promises'
import { z } from 'zod'
import {
  WIDGET_PROMPT_MAX_CHARS,
  WIDGET_STATE_MAX_BYTES,
  type WidgetView,
} from '../../../src/bridge/cortex/cortex-widget'
import { scanWidgetLines } from '../../../src/bridge/markdown/widget-envelopes'
import { composeWidgetSrcdoc } from '../../../src/bridge/widgets/compose-widget-srcdoc'
import {
  findExternalReference,
  findWidgetExternalRefs,
  SCRIPT_BLOCK_RE,
} from '../../../src/bridge/widgets/external-refs'
import { agentRuns } from '../agents/agent-run'
import { cortexStore } from '../cortex/cortex-store'
import { canWrite, type StoredDocument } from '../cortex/create-library'
import type { Domain } from '../domain'
import {
  type Answer,
  empty,
  file,
  json,
  type Method,
  type ProductRequest,
  type ProductRoute,
  refuse,
  withBody,
} from '../route'
import type { PlatformState } from '../state'
import { finishedRuns, widgetStore } from './widget-store'
import { templateFor } from './widget-templates'

const WIDGETS = '/api/desktop/cortex/documents/:slug/widgets'
/**
 * Used when the 'generating' option isn't set. An option of 0 counts as set and gives no delay.
 */
const GENERATE_MS = 3_000

const pasteSchema = z.object({ html: z.string().min(1) })
const runSchema = z.object({ runId: z.string() })
const promptSchema = z.object({
  prompt: z.string().trim().min(1).max(WIDGET_PROMPT_MAX_CHARS),
  widgetId: z.string().optional(),
})
/**
 * All three parts are required, so a save replaces the whole code and can't leave an old script
 * beside new markup.
 */
const codeSchema = z.object({ html: z.string(), css: z.string(), js: z.string() })
const stateSchema = z.object({ state: z.json() })

/**
 * The requests grow in steps: inDocument adds the document and onWidget then adds the widget, so a
 * handler can rely on both being there.
 */
type InDocument = ProductRequest & { readonly document: StoredDocument }
type OnWidget = InDocument & { readonly widget: WidgetView }
type Answerer<Request> = (request: Request) => Answer | Promise<Answer>

export const widgetsDomain = {
  productRoutes: (state) => [...creatingRoutes(state), ...widgetRoutes(state)],
  options: { generating: 'how many milliseconds it takes to generate a widget' },
} satisfies Domain

function creatingRoutes(state: PlatformState): ProductRoute[] {
  const create: ReturnType<typeof widgetStore>['put'] = (fields) => widgetStore(state).put(fields)
  // Asked on each request, so a change of the outcome takes effect at once. Null means that the
  // work may go on.
  const outOfCredits = () =>
    agentRuns(state).outcome === 'no-credits'
      ? refuse(402, 'out_of_credits', { message: 'Your workspace has used up its credits for this month.' })
      : null

  const paste = withBody<z.infer<typeof pasteSchema>, InDocument>(pasteSchema, ({ document, body }) => {
    // Checks the markup as pasted, before the scripts are split off, so references inside them
    // count too.
    if (findExternalReference(body.html) !== null) return refuse(400, 'invalid_widget_html')
    const fields = { ...splitOffScripts(body.html), css: '', title: 'Pasted widget', dataSource: null }
    return json({ widget: create({ ...fields, documentId: document.id, source: 'paste' }) }, 201)
  })

  const fromRun = withBody<z.infer<typeof runSchema>, InDocument>(runSchema, ({ document, body }) => {
    const run = finishedRuns(state).find(({ option }) => option.id === body.runId)
    if (!run) return refuse(404, 'not_found', { userMessage: 'That run no longer exists.' })
    const fields = { ...run.template, runName: run.option.name, documentId: document.id }
    // The widget is created on the right of ??, so nothing is stored when the credits have run
    // out.
    return outOfCredits() ?? json({ widget: create({ ...fields, source: 'agent_output' }) }, 201)
  })

  const generate = withBody<z.infer<typeof promptSchema>, InDocument>(promptSchema, async ({ document, body }) => {
    // Credits are checked before the wait, so a refusal comes at once.
    const refusal = outOfCredits()
    if (refusal) return refusal
    // With ref set to false, a pending generation doesn't keep the process alive.
    await wait(state.options.generating ?? GENERATE_MS, null, { ref: false })
    const { prompt, widgetId } = body
    const fields = { ...templateFor(prompt), prompt, documentId: document.id, source: 'ai' } as const
    if (widgetId === undefined) return json({ widget: create(fields) }, 201)

    // Looked up after the wait on purpose: a widget that was deleted meanwhile gives a 404 and
    // isn't brought back by the put below.
    const old = widgetIn(state, document, widgetId)
    if (!old) return refuse(404, 'not_found', { userMessage: 'This widget no longer exists.' })
    // Generating again keeps the id, so the document's lines still point at the widget, and it
    // keeps the state that was saved in it.
    return json({ widget: create({ ...fields, id: old.id, state: old.state, hasState: old.hasState }) })
  })

  return [
    inDocument(state, 'GET', '', ({ document }) =>
      json({
        widgets: [...widgetStore(state).widgets.values()].filter(({ documentId }) => documentId === document.id),
      }),
    ),
    inDocument(state, 'GET', '/agent-runs', () => json({ runs: finishedRuns(state).map(({ option }) => option) })),
    inDocument(state, 'POST', '', paste),
    inDocument(state, 'POST', '/from-agent-run', fromRun),
    inDocument(state, 'POST', '/generate', generate),
  ]
}

function widgetRoutes(state: PlatformState): ProductRoute[] {
  const onWidget = (method: Method, tail: string, answer: Answerer<OnWidget>) =>
    inDocument(state, method, `/:widgetId${tail}`, (request) => {
      const widget = widgetIn(state, request.document, request.params.widgetId)
      return widget ? answer({ ...request, widget }) : refuse(404, 'not_found')
    })
  // Later keys win, so only the given fields change. The id comes from the old widget, which makes
  // this a replacement and not a second widget.
  const change = (widget: WidgetView, fields: Partial<WidgetView>) => widgetStore(state).put({ ...widget, ...fields })
  const now = () => new Date(state.now()).toISOString()

  const saveCode = withBody<z.infer<typeof codeSchema>, OnWidget>(codeSchema, ({ widget, body }) => {
    // Markup, styles and script are checked together, and a single external reference in any of
    // them stops the save.
    if (findWidgetExternalRefs(body).length > 0) return refuse(400, 'external_resource_refs')
    return json({ widget: change(widget, { ...body, generatedAt: now() }) })
  })

  const saveState = withBody<z.infer<typeof stateSchema>, OnWidget>(stateSchema, ({ widget, body }) => {
    // The limit is in bytes of the JSON text, not in characters: an 'é' counts as two. A state of
    // exactly the maximum still passes.
    if (Buffer.byteLength(JSON.stringify(body.state)) > WIDGET_STATE_MAX_BYTES) return refuse(413, 'state_too_large')
    // hasState is set apart from the value, because null is a valid state to save.
    change(widget, { state: body.state, hasState: true })
    return empty(204)
  })

  // No route here is a GET or POST on the bare widget id, so paths such as '/agent-runs' and
  // '/generate' can't be mistaken for one.
  return [
    onWidget('GET', '/frame', ({ widget }) => {
      const page = composeWidgetSrcdoc({
        ...widget,
        widgetId: widget.id,
        state: widget.state,
        data: widget.snapshotData,
      })
      return file(Buffer.from(page), 'text/html; charset=utf-8')
    }),
    onWidget('PATCH', '', saveCode),
    onWidget('PATCH', '/state', saveState),
    onWidget('POST', '/refresh', ({ widget }) => {
      // A pasted widget has a null dataSource, for example, so there is nothing to read again.
      if (!widget.dataSource) return refuse(400, 'no_data_source')
      const data = widgetStore(state).readActivity()
      change(widget, { snapshotData: data, snapshotAt: now() })
      return json({ data })
    }),
    onWidget('DELETE', '', ({ widget, document, workspace }) => {
      widgetStore(state).widgets.delete(widget.id)
      // Drops each line that belongs to this widget and keeps the others in order, so the document
      // doesn't point at a widget that is gone.
      const kept = [...scanWidgetLines(document.markdown)].filter(({ widgetId }) => widgetId !== widget.id)
      const markdown = kept.map(({ line }) => line).join('\n')
      // If the document never mentioned the widget, it is left untouched and there is no new time
      // to report.
      if (markdown === document.markdown) return empty(204)
      cortexStore(state).libraryOf(workspace).change(document, { markdown })
      return json({ documentUpdatedAt: document.updatedAt })
    }),
  ]
}

/** A route below a document that the person can see. Only those who may edit it change its widgets. */
function inDocument(state: PlatformState, method: Method, tail: string, answer: Answerer<InDocument>): ProductRoute {
  return {
    method,
    path: WIDGETS + tail,
    answer(request) {
      const document = cortexStore(state).libraryOf(request.workspace).documentFor(request, request.params.slug)
      // Being unable to see the document comes first and gives a 404, so the 403 reaches only
      // those who can see it. Saving a widget's state is a PATCH and so needs the right to edit as
      // well.
      if (!document) return refuse(404, 'not_found')
      if (method !== 'GET' && !canWrite(request)) return refuse(403, 'read_only')
      return answer({ ...request, document })
    },
  }
}

function widgetIn(state: PlatformState, document: StoredDocument, widgetId = ''): WidgetView | undefined {
  const widget = widgetStore(state).widgets.get(widgetId)
  // A widget of another document counts as missing. Otherwise the right to edit one document would
  // reach the widgets of all the others.
  return widget?.documentId === document.id ? widget : undefined
}

/** Markup runs before `vemra` exists, so its scripts become the widget's script. Data blocks stay where they are. */
function splitOffScripts(pasted: string) {
  const scripts: string[] = []
  const html = pasted.replace(SCRIPT_BLOCK_RE, (element) => {
    // Looks at the opening tag only, up to its first closing bracket, so a script that merely
    // mentions JSON in its code is still moved.
    if (/^[^>]*json/i.test(element)) return element
    // Removes the opening tag with its attributes and the closing tag, which leaves the bare code.
    scripts.push(element.replace(/^[^>]*>|<\/script\s*>$/gi, '').trim())
    return ''
  })
  // The semicolon keeps scripts apart: without it, one that ends without its own could run on into
  // a next one that starts with a bracket.
  return { html: html.trim(), js: scripts.join(';\n') }
}
