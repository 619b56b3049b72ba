import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import type { CallTag } from '../../../bridge/calls/call-tags'
import { Button } from '../../shared/controls/button'
import { FailedState } from '../../shared/controls/failed-state'
import { type PanelMessage, ReviewMessageLine } from '../../shared/controls/review-message-line'
import { Bone } from '../../shared/controls/skeleton'
import { CallIcon } from '../../shared/icons/call-icon'
import { canTakeKeyboard, restoreFocus } from '../../shared/overlays/restore-focus'
import { useWorkspaces } from '../../shared/workspace/use-workspaces'
import { refusedView } from '../library/reads/refused-view'
import { useHeldRead } from '../use-held-read'
import { TagDeleteDialog, type TagDeleteOutcome } from './tag-delete-dialog'
import { TagFormDialog, type TagFormEnd, type TagFormTarget } from './tag-form-dialog'
import { olderBannerLead, olderRunningLead, TAG_OLDER_COPY, TAGS_COPY } from './tags-copy'
import { TagsTable } from './tags-table'
import { type OlderCallsRun, useTagOlderCalls } from './use-tag-older-calls'

const HEADING_ID = 'calls-tags-heading'
const focusHeading = () => document.getElementById(HEADING_ID)?.focus()

type Dialog = TagFormTarget | { readonly kind: 'delete'; readonly tag: CallTag }
type CallTagsTabProps = {
  readonly canManage: boolean
  readonly onCallsChanged: () => void
  readonly onFilterByTag: (tag: CallTag) => void
  /** A wish from the filter panel to make a tag of this name. */
  readonly newTagRequest: { readonly name: string } | null
  readonly onNewTagRequestSeen: () => void
}

/** The workspace's tags. The table never changes by itself: every change shows through a new read. */
export function CallTagsTab({
  canManage,
  onCallsChanged,
  onFilterByTag,
  newTagRequest,
  onNewTagRequestSeen,
}: CallTagsTabProps) {
  const { view, reload } = useCallTags()
  const [dialog, setDialog] = useState<Dialog | null>(null)
  const [message, setMessage] = useState<PanelMessage | null>(null)
  const [goneId, setGoneId] = useState<string | null>(null)
  const newTagRef = useRef<HTMLButtonElement>(null)
  const older = useTagOlderCalls(canManage, report)

  const takeRequest = useEffectEvent((name: string) => {
    if (canManage) setDialog({ kind: 'new', name })
    onNewTagRequestSeen()
  })
  useEffect(() => {
    if (newTagRequest) takeRequest(newTagRequest.name)
  }, [newTagRequest])

  function report(next: PanelMessage | null) {
    setMessage(next)
    reload()
    onCallsChanged()
  }

  function open(next: Dialog) {
    setMessage(null)
    setDialog(next)
  }

  function finish(outcome: TagDeleteOutcome) {
    if (outcome.gone && dialog?.kind !== 'new') setGoneId(dialog?.tag.id ?? null)
    setDialog(null)
    report(outcome.message)
    older.reload()
  }

  function formDone(end: TagFormEnd) {
    if (end === 'cancelled') return setDialog(null)
    finish({ gone: end === 'gone', message: end === 'gone' ? { tone: 'error', text: TAGS_COPY.deleteGone } : null })
  }

  const returnFocus = (opener: HTMLElement | null) => [opener, newTagRef.current].find(canTakeKeyboard)?.focus()

  if (view.status === 'hidden') return null
  return (
    <section aria-labelledby={HEADING_ID} className="grid grid-cols-1 gap-4 py-6">
      {canManage && Boolean(older.remaining) && <TagOlderCallsBanner run={older} onStart={() => setMessage(null)} />}
      <div className="flex items-start gap-4">
        <div className="min-w-0 flex-1">
          <h2 id={HEADING_ID} tabIndex={-1} className="type-heading outline-hidden">
            {TAGS_COPY.heading}
          </h2>
          <p className="text-muted">{TAGS_COPY.helper}</p>
        </div>
        {canManage && (
          <Button ref={newTagRef} size="bar" onClick={() => open({ kind: 'new', name: '' })}>
            {TAGS_COPY.newTag}
          </Button>
        )}
      </div>
      <ReviewMessageLine message={message} />
      {view.status === 'loading' && (
        <div className="grid gap-3">
          <Bone label={TAGS_COPY.loading} className="h-8" />
          <Bone className="h-8" />
          <Bone className="h-8" />
        </div>
      )}
      {view.status === 'failed' && (
        <FailedState
          onRetry={() => {
            focusHeading()
            reload()
          }}
        >
          {TAGS_COPY.loadFailed}
        </FailedState>
      )}
      {view.status === 'needs-workspace' && <p className="text-secondary">{TAGS_COPY.needsWorkspace}</p>}
      {view.status === 'ready' && (
        <TagsTable
          read={view.read}
          pending={view.pending}
          {...{ goneId, onFilterByTag }}
          onManage={canManage ? (kind, tag) => open({ kind, tag }) : null}
        />
      )}
      {dialog?.kind === 'delete' && (
        <TagDeleteDialog tag={dialog.tag} onDone={finish} onCancel={() => setDialog(null)} returnFocus={returnFocus} />
      )}
      {dialog && dialog.kind !== 'delete' && (
        <TagFormDialog target={dialog} onDone={formDone} returnFocus={returnFocus} />
      )}
    </section>
  )
}

/** A read that fails leaves the last table on screen; a refused one takes it away. */
function useCallTags() {
  const workspaces = useWorkspaces()
  const { answer, held, reload } = useHeldRead('call_tags.list_failed', () => vemra.callTags.list())
  const pending = answer.status === 'loading'
  const status = pending || answer.status === 'ok' ? 'loading' : refusedView(answer.status, workspaces)
  const view =
    held && (status === 'loading' || status === 'failed')
      ? ({ status: 'ready', read: held.answer, pending } as const)
      : ({ status } as const)
  return { view, reload }
}

function TagOlderCallsBanner({ run, onStart }: { readonly run: OlderCallsRun; readonly onStart: () => void }) {
  const { remaining, running, held } = run
  const ref = useRef<HTMLElement>(null)
  useLayoutEffect(() => {
    const banner = ref.current
    return () => {
      if (banner?.contains(document.activeElement)) restoreFocus(() => document.getElementById(HEADING_ID))
    }
  }, [])

  function start() {
    onStart()
    void run.start()
  }

  return (
    <section
      ref={ref}
      aria-label={TAG_OLDER_COPY.bannerLabel}
      className="flex items-center gap-3 rounded-card border border-border bg-surface px-4 py-3"
    >
      <CallIcon name="info" className="size-4 shrink-0 text-secondary" />
      <p role="status" className="min-w-0 flex-1 text-secondary">
        <strong className="text-primary type-strong">
          {(running ? olderRunningLead : olderBannerLead)(remaining ?? 0)}
        </strong>{' '}
        {!running && (held ? TAG_OLDER_COPY.heldReason : TAG_OLDER_COPY.bannerTail)}
      </p>
      <Button
        variant="secondary"
        size="bar"
        busy={running}
        disabledReason={held ? TAG_OLDER_COPY.heldReason : null}
        onClick={start}
      >
        {running ? TAG_OLDER_COPY.buttonBusy : TAG_OLDER_COPY.button}
      </Button>
    </section>
  )
}
