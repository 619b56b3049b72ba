/*
 * Shows the workspace's tags with the dialogs that create, edit and delete them, and a banner for
 * tagging older calls. Reads come from `useCallTags`, and the run of older calls from
 * `useTagOlderCalls`. A finished dialog passes through `finish` and then `report`, which sets the
 * message, reads the tags again and tells the parent that calls may have changed; the run is
 * handed `report` directly. Without `canManage` the tab keeps the list but offers no banner, no
 * new-tag button and no row actions.
 */
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import type { CallTag } from '../../../bridge/calls/call-tags'
import { Button } from '../../shared/controls/button'
import { canTakeKeyboard, restoreFocus } from '../../shared/focus/restore-focus'
import { CallIcon } from '../../shared/icons/call-icon'
import { FailedState } from '../../shared/states/failed-state'
import { type PanelMessage, ReviewMessageLine } from '../../shared/states/review-message-line'
import { Bone } from '../../shared/states/skeleton'
import { TagDeleteDialog, type TagDeleteOutcome } from './tag-delete-dialog'
import { TagFormDialog, type TagFormEnd, type TagFormTarget } from './tag-form-dialog'
import { olderBannerLead, olderRunningLead, TAG_OLDER_COPY, TAGS_COPY } from './tags-copy'
import { TagsTable, type TagsTableProps } from './tags-table'
import { useCallTags } from './use-call-tags'
import { type OlderCallsRun, useTagOlderCalls } from './use-tag-older-calls'

const HEADING_ID = 'calls-tags-heading'
/**
 * Works on a heading only because it carries `tabIndex={-1}`, which lets script focus it without
 * adding a tab stop.
 */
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
  // The tag that a dialog found or made gone, handed to the table. It is kept apart from the read,
  // which may still list that tag until the next one arrives.
  const [goneId, setGoneId] = useState<string | null>(null)
  const newTagRef = useRef<HTMLButtonElement>(null)
  const older = useTagOlderCalls(canManage, report)

  // An effect event, so it sees the current `canManage` without making the effect run again when
  // that changes. The request is marked as seen even if no dialog may open.
  const takeRequest = useEffectEvent((name: string) => {
    if (canManage) setDialog({ kind: 'new', name })
    onNewTagRequestSeen()
  })
  // Depends on the request object, not its name, so asking twice for the same name in two objects
  // opens the form twice.
  useEffect(() => {
    if (newTagRequest) takeRequest(newTagRequest.name)
  }, [newTagRequest])

  // A null message clears the line, while the reads still happen.
  function report(next: PanelMessage | null) {
    setMessage(next)
    reload()
    onCallsChanged()
  }

  function startOlder() {
    setMessage(null)
    void older.start()
  }

  function open(next: Dialog) {
    setMessage(null)
    setDialog(next)
  }

  // A new tag has no id to mark as gone, hence the check on the kind. The older-calls state is
  // reloaded here and not in `report`, which the run itself also uses.
  function finish(outcome: TagDeleteOutcome) {
    if (outcome.gone && dialog?.kind !== 'new') setGoneId(dialog?.tag.id ?? null)
    setDialog(null)
    report(outcome.message)
    older.reload()
  }

  // A cancelled form closes without a read. Every other end leads to one, but only 'gone' brings a
  // message and marks the row: editing a tag that someone else deleted shows `deleteGone`.
  function formDone(end: TagFormEnd) {
    if (end === 'cancelled') return setDialog(null)
    finish({ gone: end === 'gone', message: end === 'gone' ? { tone: 'error', text: TAGS_COPY.deleteGone } : null })
  }

  // Takes the first element that can hold focus. The opener may have left with its row, in which
  // case the new-tag button steps in; if neither can take it, nothing is focused.
  const returnFocus = (opener: HTMLElement | null) => [opener, newTagRef.current].find(canTakeKeyboard)?.focus()

  // Stands after the hooks, which have to run in the same order on each render.
  if (view.status === 'hidden') return null
  return (
    <section aria-labelledby={HEADING_ID} className="grid grid-cols-1 gap-4 py-6">
      {canManage && Boolean(older.remaining) && <TagOlderCallsBanner run={older} onStart={startOlder} />}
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
      <TagsBody
        {...{ view, reload, goneId, onFilterByTag }}
        onManage={canManage ? (kind, tag) => open({ kind, tag }) : null}
      />
      {dialog?.kind === 'delete' && (
        <TagDeleteDialog tag={dialog.tag} onDone={finish} onCancel={() => setDialog(null)} returnFocus={returnFocus} />
      )}
      {dialog && dialog.kind !== 'delete' && (
        <TagFormDialog target={dialog} onDone={formDone} returnFocus={returnFocus} />
      )}
    </section>
  )
}

/**
 * `read` and `pending` are left out because they exist only on a ready view, from which `TagsBody`
 * passes them on.
 */
type TagsBodyProps = Omit<TagsTableProps, 'read' | 'pending'> & {
  readonly view: ReturnType<typeof useCallTags>['view']
  readonly reload: () => void
}

function TagsBody({ view, reload, ...table }: TagsBodyProps) {
  function retry() {
    focusHeading() // The pressed button is about to unmount.
    reload()
  }
  if (view.status === 'ready') return <TagsTable read={view.read} pending={view.pending} {...table} />
  if (view.status === 'loading') return <TagsSkeleton />
  if (view.status === 'needs-workspace') return <p className="text-secondary">{TAGS_COPY.needsWorkspace}</p>
  return <FailedState onRetry={retry}>{TAGS_COPY.loadFailed}</FailedState>
}

/**
 * Only the first bone has a label, so the loading state is named once.
 */
function TagsSkeleton() {
  return (
    <div className="grid gap-3">
      <Bone label={TAGS_COPY.loading} className="h-8" />
      <Bone className="h-8" />
      <Bone className="h-8" />
    </div>
  )
}

/**
 * Mounted only while `remaining` is above zero, so it disappears when a run brings it to 0. While
 * held, the reason stands in the text and also disables the button.
 */
function TagOlderCallsBanner({ run, onStart }: { readonly run: OlderCallsRun; readonly onStart: () => void }) {
  const { remaining, running, held } = run
  const ref = useRef<HTMLElement>(null)
  // A layout effect's cleanup runs before the banner leaves the page, while focus inside it can
  // still be detected. A plain effect's cleanup could come too late, with focus already lost. The
  // element is copied first because the ref may be cleared by then.
  useLayoutEffect(() => {
    const banner = ref.current
    return () => {
      if (banner?.contains(document.activeElement)) restoreFocus(() => document.getElementById(HEADING_ID))
    }
  }, [])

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
        onClick={onStart}
      >
        {running ? TAG_OLDER_COPY.buttonBusy : TAG_OLDER_COPY.button}
      </Button>
    </section>
  )
}
