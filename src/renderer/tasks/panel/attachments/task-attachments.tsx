/*
 * Shows a task's attachments as chips and lets the user open, remove and add them. useTaskPart
 * reads the list; attach handles new files and links, and act handles opening and removing. Both
 * take a request that is already under way, wait for its answer, put the result in the one shared
 * outcome line and read the list again where it may have changed. A removal has to be confirmed in
 * its chip first, and the link form replaces its own button while it is open.
 */
import { type FormEvent, useState } from 'react'
import { formatSize } from '../../../../bridge/format-size'
import type { TaskAttachment } from '../../../../bridge/tasks/task-attachment'
import { Button } from '../../../shared/controls/button'
import { FIELD_CLASS } from '../../../shared/fields/field-class'
import { takesEscape } from '../../../shared/fields/typing-keys'
import { keyboardStillIn } from '../../../shared/focus/restore-focus'
import { PANEL_COPY } from '../../../shared/tasks/panel-copy'
import { beginUndoableChange } from '../../../shared/undo-offers'
import { NOT_KNOWN } from '../../../shared/writes/settle'
import { TaskIcon } from '../../common/task-icon'
import { useSayIfGone } from '../../common/use-say-if-gone'
import { logged, mayBeDone, type NotDone } from '../../edits/save-failure'
import { useFocusLater } from '../../pickers/use-focus-later'
import { viewOnlyUnless } from '../panel-parts'
import {
  CHIP_ROW_CLASS,
  Chip,
  ChipButton,
  ChipRemove,
  focusSection,
  PanelSection,
  ReadFailed,
  StatusLine,
} from '../section-parts'
import { useTaskPart } from '../use-task-part'
import { ATTACHMENT_COPY, attachNotDone } from './attachment-copy'

type Done = { readonly status: 'ok' }
type Outcome = { readonly text: string; readonly isError?: boolean }

/** A task's files and links. Main shows the file dialog and uploads, so no file passes through the page. */
export function TaskAttachments({ taskId, canEdit }: { taskId: string; canEdit: boolean }) {
  const { state, reload } = useTaskPart(taskId, readAttachments, 'tasks.attachments_unread')
  const [busy, setBusy] = useState(false)
  const [outcome, setOutcome] = useState<Outcome | null>(null)
  // One id for the whole section, so asking about a second attachment withdraws the question on
  // the first.
  const [askingId, setAskingId] = useState<string | null>(null)
  const [isLinking, setLinking] = useState(false)
  const [link, setLink] = useState('')
  const { ref, focusLater } = useFocusLater()
  const sayIfGone = useSayIfGone()
  // Has to stay below the hooks, which must run in the same order on every render.
  if (state.status === 'not-available') return null

  function fail(text: string) {
    setOutcome({ text, isError: true })
    sayIfGone(text)
  }

  // Given to reload as its callback. Once the list has been read again the user can see what
  // happened, so the "not known" message goes; other messages stay.
  const settled = () => setOutcome((shown) => (shown?.text === NOT_KNOWN ? null : shown))

  // Resolves to true only when the attachment was made, which submitLink uses to decide whether
  // the form may close.
  async function attach(request: Promise<Done | NotDone<'attachFile' | 'attachLink'>>): Promise<boolean> {
    beginUndoableChange()
    setBusy(true)
    setOutcome(null)
    const answer = await request.catch(logged('tasks.attach_failed'))
    setBusy(false)
    if (answer.status !== 'ok') {
      // Closing the file dialog without a choice is no failure, so 'cancelled' shows nothing.
      if (answer.status !== 'cancelled') fail(attachNotDone(answer))
      // The file or link may be there after all, and only a new read can tell.
      if (mayBeDone(answer)) reload(settled)
      return false
    }
    setOutcome({ text: ATTACHMENT_COPY.uploaded })
    reload()
    return true
  }

  // `success` is given only for an action that changes the task. Its presence starts an undoable
  // change, lets an unclear answer be reported as not known, and has the list read again after
  // 'ok'. Opening a file leaves it out.
  async function act(request: Promise<Parameters<typeof mayBeDone>[0]>, failure: string, success?: string) {
    if (success) beginUndoableChange()
    const answer = await request.catch(logged('tasks.attachment_action_failed'))
    const { status } = answer
    // A failure that has come since belongs to another file, and stays.
    const done = success ? { text: success } : null
    // `outcome` is what was shown when the action began. Say an error from file A was showing when
    // B was opened: it is the same object, so B's success clears it. If C fails while B is
    // opening, its error is a new object and is kept.
    if (status === 'ok') setOutcome((shown) => (shown?.isError && shown !== outcome ? shown : done))
    else if (success && mayBeDone(answer)) fail(NOT_KNOWN)
    else fail(status === 'gone' ? ATTACHMENT_COPY.gone : failure)
    // After 'ok' the list is read again only for a removal, as opening changes nothing. After a
    // failure it is read again for both, since the attachment may be gone, but not when the call
    // itself threw.
    if (status === 'ok' ? success : status !== 'thrown') reload(settled)
  }

  function openLinkForm() {
    setLinking(true)
    focusLater('input')
  }
  function closeLinkForm() {
    // Asked while the form still exists, because closing it takes the focused element away. Focus
    // goes to the "Add link" button only if the keyboard was still in this row, so a user who has
    // moved on isn't pulled back.
    if (keyboardStillIn(ref.current)) focusLater('[data-add-link]')
    setLinking(false)
  }
  async function submitLink(event: FormEvent) {
    event.preventDefault()
    // The order matters: attachLink is called only after the first two checks pass, so a busy
    // section or a blank address sends nothing. After a failure the form and its text stay.
    if (busy || link.trim() === '' || !(await attach(vemra.tasks.attachLink(taskId, link.trim())))) return
    setLink('')
    closeLinkForm()
  }

  const viewOnly = viewOnlyUnless(canEdit)
  return (
    <PanelSection id={`attachments-${taskId}`} icon="attach" heading={ATTACHMENT_COPY.heading}>
      {state.status === 'loading' && <StatusLine>{ATTACHMENT_COPY.loading}</StatusLine>}
      {state.status === 'failed' && <ReadFailed copy={ATTACHMENT_COPY} onRetry={reload} />}
      <div ref={ref} className={CHIP_ROW_CLASS}>
        {state.status === 'ready' &&
          state.data.map(({ id, ...attachment }) => (
            <AttachmentChip
              key={id}
              attachment={attachment}
              viewOnly={viewOnly}
              isAsking={askingId === id}
              onAsk={(isAsking) => {
                setAskingId(isAsking ? id : null)
                // The focused remove button is replaced by the question, so focus moves to Cancel.
                // Pressing Enter again then keeps the attachment.
                if (isAsking) focusLater('[data-keep]')
              }}
              onOpen={() => act(vemra.tasks.openAttachment(taskId, id), ATTACHMENT_COPY.openFailed)}
              onRemove={() =>
                act(vemra.tasks.deleteAttachment(taskId, id), ATTACHMENT_COPY.removeFailed, ATTACHMENT_COPY.removed)
              }
            />
          ))}
        <div className="-ml-2.75 flex w-full flex-wrap gap-y-1.5">
          <ChipButton
            icon="attach"
            busy={busy}
            disabledReason={viewOnly}
            onClick={() => attach(vemra.tasks.attachFile(taskId))}
          >
            {busy ? ATTACHMENT_COPY.uploading : ATTACHMENT_COPY.attachFile}
          </ChipButton>
          {isLinking ? (
            <form onSubmit={submitLink} className="ml-2.75 flex w-full gap-2">
              <input
                type="url"
                aria-label={ATTACHMENT_COPY.linkLabel}
                placeholder="https://"
                value={link}
                readOnly={busy}
                onChange={({ target }) => setLink(target.value)}
                onKeyDown={(event) => takesEscape(event) && closeLinkForm()}
                className={`${FIELD_CLASS} min-h-8 min-w-0 grow`}
              />
              <Button variant="quiet" size="bar" onClick={closeLinkForm}>
                {ATTACHMENT_COPY.cancel}
              </Button>
              <Button type="submit" variant="secondary" size="bar" busy={busy}>
                {ATTACHMENT_COPY.add}
              </Button>
            </form>
          ) : (
            <ChipButton data-add-link icon="link" disabled={busy} disabledReason={viewOnly} onClick={openLinkForm}>
              {ATTACHMENT_COPY.addLink}
            </ChipButton>
          )}
        </div>
      </div>
      {outcome && <StatusLine isError={outcome.isError}>{outcome.text}</StatusLine>}
    </PanelSection>
  )
}

async function readAttachments(taskId: string) {
  const answer = await vemra.tasks.attachments(taskId)
  // useTaskPart expects the content under `data`. Other answers are passed on as they are, and
  // their status decides what the section shows.
  return answer.status === 'ok' ? ({ status: 'ok', data: answer.attachments } as const) : answer
}

type AttachmentChipProps = {
  readonly attachment: Omit<TaskAttachment, 'id'>
  /**
   * The reason why the attachment can't be removed, or null if it can. Opening doesn't depend on
   * it.
   */
  readonly viewOnly: string | null
  /** Its removal waits for confirmation. */
  readonly isAsking: boolean
  readonly onAsk: (isAsking: boolean) => void
  readonly onOpen: () => void
  readonly onRemove: () => void
}

function AttachmentChip({ attachment, viewOnly, isAsking, onAsk, onOpen, onRemove }: AttachmentChipProps) {
  const name = attachment.name ?? ATTACHMENT_COPY.unnamed
  // Both answers end the question; only `removes` also sends the removal.
  function answer(event: { readonly currentTarget: Element }, removes: boolean) {
    // Comes first, because the button that was pressed disappears with the question and would take
    // the focus with it.
    focusSection(event)
    onAsk(false)
    if (removes) onRemove()
  }
  return (
    <Chip>
      <TaskIcon name={attachment.kind === 'url' ? 'link' : 'file'} className="size-3.5 text-muted" />
      <button
        type="button"
        dir="auto"
        data-tip={name}
        onClick={onOpen}
        className="min-h-6 max-w-56 truncate hover:underline"
      >
        {name}
      </button>
      {attachment.sizeBytes !== null && <span className="shrink-0 text-muted">{formatSize(attachment.sizeBytes)}</span>}
      {isAsking ? (
        <>
          <button
            type="button"
            onClick={(event) => answer(event, true)}
            className="min-h-6 shrink-0 px-1 text-destructive hover:underline"
          >
            {ATTACHMENT_COPY.remove}
          </button>
          <button
            type="button"
            data-keep
            onClick={(event) => answer(event, false)}
            onKeyDown={(event) => takesEscape(event) && answer(event, false)}
            className="min-h-6 shrink-0 text-secondary hover:underline"
          >
            {ATTACHMENT_COPY.cancel}
          </button>
        </>
      ) : (
        <ChipRemove label={PANEL_COPY.removeFile(name)} disabledReason={viewOnly} onRemove={() => onAsk(true)} />
      )}
    </Chip>
  )
}
