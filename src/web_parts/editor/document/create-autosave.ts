// Each edit restarts a wait, after which a save chain runs: it sends the text, and again if that has changed meanwhile.
// Chains run one at a time. Every send names the version it builds on, so it can't overwrite somebody else's change.
// After a confirmed conflict nothing is sent, until the person has kept this editor's text.
import { z } from 'zod'
import { CORTEX_DOC_CONTENT_MAX_BYTES } from '../../../bridge/cortex/cortex-limits'
import { createListeners } from '../../../bridge/create-listeners'
import { isLargerThan } from '../../../renderer/shared/kept-text/is-larger-than'
import { isOwnVersion } from '../../../renderer/shared/kept-text/own-version'
import { describeWriteFailure, reportFailure } from '../../runtime/failures/describe-failure'
import { codeFrom, isAbortError, RequestFailure } from '../../runtime/failures/request-failure'
import { cortexDocumentApiPath, readStoredDocument, requestJson, SAVE_TIMEOUT_MS } from './document-requests'
import type { KeptDocumentWriter } from './kept-document-writer'
import { claimBriefMountGeneration, hasNewerBriefEditor, trackLeavingSave } from './leaving-saves'

const AUTOSAVE_DELAY_MS = 1_500
const MAX_SENDS_PER_CHAIN = 3
const KEEPALIVE_MAX_BYTES = 64_000
const SAVE_CONTEXT = { context: 'cortex.document.save' }

const SAVE_TIMEOUT_MESSAGE = 'Save timed out — retries on your next edit'
const SAVE_FAILED_HEADLINE = "Couldn't save your changes."
const SAVE_MAY_NOT_HAVE_LANDED =
  "Your changes may or may not have been saved. They'll be sent again on your next edit, so keep this page open. Copy your text first if you need to leave."
const RETRY_SPENT_MESSAGE = `${SAVE_FAILED_HEADLINE} The document changed again, so they'll be saved on your next edit.`
const REREAD_FAILED_MESSAGE = `${SAVE_FAILED_HEADLINE} We couldn't check whether the document changed, so they'll be saved on your next edit.`

const documentAnswer = z.object({
  document: z.object({ contentMarkdown: z.string().nullish(), updatedAt: z.string().nullish() }),
})

/** What the save line shows. */
export type SaveView = {
  readonly dirty: boolean
  readonly saving: boolean
  readonly overCap: boolean
  readonly conflict: boolean
  readonly lastSavedISO: string
  readonly error: string | null
}

export type Autosave = ReturnType<typeof createAutosave>

type Options = {
  readonly docSlug: string
  readonly initialContent: string
  readonly initialSavedAtISO: string
  readonly keptCopy: () => KeptDocumentWriter | undefined
  readonly onConflict: () => void
}

type SendOutcome = 'saved' | 'retry' | 'failed' | 'conflict'

export function createAutosave({ docSlug, initialContent, initialSavedAtISO, keptCopy, onConflict }: Options) {
  const saveUrl = cortexDocumentApiPath(docSlug)
  const listeners = createListeners()
  let version = initialSavedAtISO
  let savedContent = initialContent
  let content = initialContent
  let hasSaved = false
  /** The server may hold something other than `savedContent`, so even a return to that text must be sent. */
  let isInDoubt = false
  let isMounted = false
  let generation = 0
  let wait: ReturnType<typeof setTimeout> | undefined
  let running: Promise<void> | null = null
  let view: SaveView = {
    dirty: false,
    saving: false,
    overCap: false,
    conflict: false,
    lastSavedISO: initialSavedAtISO,
    error: null,
  }

  const isDirty = () => isInDoubt || content !== savedContent
  const canSend = () => view.dirty && !view.conflict && !view.overCap

  function show(change: Partial<SaveView> = {}) {
    const next = { ...view, ...change, dirty: isDirty(), overCap: isLargerThan(content, CORTEX_DOC_CONTENT_MAX_BYTES) }
    if (JSON.stringify(next) === JSON.stringify(view)) return
    view = next
    listeners.notify()
  }

  /** With nothing running, the task starts at once: a leaving save must be asked for before the next editor opens. */
  function inOrder(task: () => Promise<void>): Promise<void> {
    const own = (running ? running.then(task) : task()).finally(() => {
      if (running === own) running = null
    })
    running = own
    return own
  }

  async function runChain() {
    show({ saving: canSend(), error: null })
    let mayRetry = true
    for (let sends = 0; sends < MAX_SENDS_PER_CHAIN && canSend(); sends++) {
      if (!isMounted && hasNewerBriefEditor(saveUrl, generation)) {
        console.warn('cortex doc autosave stood down: the document was reopened', docSlug)
        break
      }
      const outcome = await send(content, mayRetry)
      if (outcome === 'retry') mayRetry = false
      else if (outcome !== 'saved') break
    }
    show({ saving: false })
  }

  async function send(body: string, mayRetry: boolean): Promise<SendOutcome> {
    const sentVersion = version
    try {
      const answer = await requestJson(saveUrl, SAVE_TIMEOUT_MS, {
        method: 'PATCH',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ contentMarkdown: body, expectedUpdatedAt: sentVersion }),
        keepalive: !isMounted && !isLargerThan(body, KEEPALIVE_MAX_BYTES),
      })
      const { updatedAt } = documentIn(answer)
      if (!updatedAt) {
        const error = new Error('cortex doc save answered without document.updatedAt')
        reportFailure(error, { context: 'cortex.documents.save' })
      }
      keptCopy()?.saved(answer)
      confirm(body, updatedAt ?? version)
      return 'saved'
    } catch (error) {
      if (isVersionConflict(error)) return reconcile(error, sentVersion, mayRetry)
      isInDoubt ||= !(error instanceof RequestFailure && error.status < 500)
      if (isAbortError(error)) return fail(SAVE_TIMEOUT_MESSAGE)
      return fail(describeWriteFailure(SAVE_FAILED_HEADLINE, SAVE_MAY_NOT_HAVE_LANDED, error, SAVE_CONTEXT))
    }
  }

  /** A new title moves the version too. Only another text is a conflict. */
  async function reconcile(refusal: RequestFailure, sentVersion: string, mayRetry: boolean): Promise<SendOutcome> {
    const retry = () => (mayRetry ? 'retry' : fail(RETRY_SPENT_MESSAGE))
    if (version !== sentVersion) return retry()

    const answer = await requestJson(saveUrl, SAVE_TIMEOUT_MS).catch(() => null)
    if (answer === null) return fail(REREAD_FAILED_MESSAGE)
    const { contentMarkdown, updatedAt } = documentIn(answer)
    // A document without a stored text may have opened with one that was built from its other fields.
    const isOwn = typeof contentMarkdown === 'string' && isOwnVersion(contentMarkdown, savedContent, content)
    if (updatedAt && (isOwn || (contentMarkdown === '' && !hasSaved))) {
      if (isOwn) savedContent = contentMarkdown
      version = updatedAt
      return retry()
    }

    keptCopy()?.outOfDate()
    reportFailure(refusal, SAVE_CONTEXT)
    show({ conflict: true })
    if (isMounted) onConflict()
    return 'conflict'
  }

  function confirm(text: string, updatedAt: string) {
    savedContent = text
    version = updatedAt
    hasSaved = true
    isInDoubt = false
    show({ lastSavedISO: new Date().toISOString(), error: null })
  }

  function fail(error: string): SendOutcome {
    show({ error })
    return 'failed'
  }

  function leave() {
    isMounted = false
    clearTimeout(wait)
    if (canSend()) keptCopy()?.leaving(content)
    if (canSend() || running) trackLeavingSave(saveUrl, inOrder(runChain))
  }

  return {
    saveUrl,
    view: () => view,
    subscribe: listeners.add,

    /** Returns what to call when the editor goes, which sends any unsaved text at once. */
    mount(): () => void {
      isMounted = true
      generation = claimBriefMountGeneration(saveUrl)
      return leave
    },

    edit(markdown: string): void {
      content = markdown
      show()
      clearTimeout(wait)
      wait = setTimeout(() => void inOrder(runChain), AUTOSAVE_DELAY_MS)
    },

    /** The editor now shows a stored text that it loaded itself. */
    load(markdown: string, updatedAt: string): void {
      content = markdown
      savedContent = markdown
      version = updatedAt
      show({ lastSavedISO: updatedAt })
    },

    /** The kept text's queue saved this window's text by itself, as after "Try again" or "Keep mine" in its notice. */
    savedByQueue(markdown: string, updatedAt: string, hasTypedOn: boolean): void {
      if (view.conflict || (hasTypedOn && markdown !== savedContent && !isInDoubt && !running)) {
        show({ conflict: false })
        confirm(markdown, updatedAt)
        void inOrder(runChain)
      } else if (!hasTypedOn && markdown === content && canSend() && !running) confirm(markdown, updatedAt)
    },

    /** Removing a widget changes the stored text too. Its new version is taken only if nothing else has changed. */
    followWidgetRemoval(): void {
      void inOrder(async () => {
        const read = await readStoredDocument(saveUrl, SAVE_TIMEOUT_MS)
        if (!read.ok || !isOwnVersion(read.document.contentMarkdown, savedContent, content)) return
        savedContent = read.document.contentMarkdown
        version = read.document.updatedAt
        isInDoubt = true // The kept text ends only with a save.
        show()
      })
    },
  }
}

const documentIn = (answer: unknown) => documentAnswer.safeParse(answer).data?.document ?? {}

function isVersionConflict(error: unknown): error is RequestFailure {
  return error instanceof RequestFailure && error.status === 409 && codeFrom(error.body) === 'version_conflict'
}
