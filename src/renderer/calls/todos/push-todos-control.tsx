/*
 * Turns a call's raised to-dos into tasks of a chosen list, by way of a trigger that the parent
 * places and a dialog that opens from it. One state value drives the dialog: null is closed, and
 * otherwise it holds the chosen list, whether a push is running, and its outcome. A push goes over
 * the bridge, and pushTodosOutcome decides from the answer whether the dialog closes and whether
 * the call is read again. The message then appears in the dialog if that stays open, or on the
 * page if it closes. Focus is checked last, after the re-read.
 */
import { type ReactNode, useId, useLayoutEffect, useRef, useState } from 'react'
import { Button } from '../../shared/controls/button'
import { keyboardStillIn } from '../../shared/focus/restore-focus'
import { useSayAfterLeaving, withSubject } from '../../shared/navigation/late-notes'
import { DialogContent } from '../../shared/overlays/dialog-content'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { type PanelMessage, ReviewMessageLine } from '../../shared/states/review-message-line'
import type { ReviewMessage } from '../review/use-review-decisions'
import { ListPicker, PICKER_BOX_CLASS, type TaskList, useListLocations } from './list-picker'
import { type PushOutcome, pushTodosOutcome } from './push-todos-outcome'
import { PUSH_TODOS_COPY, pushTodosBusySummary, pushTodosCountLine } from './todos-copy'

export type PushContext = {
  readonly callId: string
  readonly callsAreaOff: boolean
  /**
   * The push awaits this promise before it requests the focus check.
   */
  readonly onRefresh: () => Promise<unknown>
  /** Shows a message above the to-dos, where it outlasts the dialog. */
  readonly onMessage: (message: ReviewMessage) => void
}

type Props = {
  readonly pushableCount: number
  readonly push: PushContext
  readonly announce: (text: string) => void
  /** What takes the focus when the trigger is gone. */
  readonly focusFallbackId: string
  /** Places the trigger. */
  readonly children: (trigger: ReactNode) => ReactNode
}

/**
 * Choosing a list fills selected, a push sets busy and countAtPush, and the answer sets outcome. A
 * failed push leaves selected in place, so the person need not choose again.
 */
type DialogState = {
  readonly selected: TaskList | null
  readonly busy: boolean
  /** Frozen at the push, so that the re-read doesn't change the number under the person's eyes. */
  readonly countAtPush: number | null
  readonly outcome: PushOutcome | null
}

/**
 * Each opening starts from here, so an earlier list or error doesn't come back.
 */
const OPENED: DialogState = { selected: null, busy: false, countAtPush: null, outcome: null }

/** Makes tasks of a call's raised to-dos, in a list that the person chooses. The server decides which to-dos those are. */
export function PushTodosControl({ pushableCount, push, announce, focusFallbackId, children }: Props) {
  const titleId = useId()
  const triggerRef = useRef<HTMLButtonElement>(null)
  const [dialog, setDialog] = useState<DialogState | null>(null)
  /** A second press may come before the next render. */
  const isPushing = useRef(false)
  // A counter and not a flag, because each push has to give the effect below a new value.
  const [focusRequests, setFocusRequests] = useState(0)
  const sayAfterLeaving = useSayAfterLeaving()

  // The ref is read when the focus moves, not before: it is null once the trigger has been
  // unmounted, and then the fallback element is looked up.
  const returnFocus = () => (triggerRef.current ?? document.getElementById(focusFallbackId))?.focus()

  // The re-read after a push may take the trigger away, and the focus with it.
  // biome-ignore lint/correctness/useExhaustiveDependencies: it runs once for each request.
  useLayoutEffect(() => {
    // Zero is the run at mount, when no push has asked for anything. An open dialog keeps the
    // focus, as after a push with failures.
    if (focusRequests > 0 && !dialog && keyboardStillIn()) returnFocus()
  }, [focusRequests])

  const showOnPage = (message: PanelMessage) => push.onMessage({ section: 'actionItems', ...message })

  function close() {
    // The dialog can't be left during a push: confirm sets its state again when the answer comes,
    // which would reopen a closed dialog.
    if (isPushing.current) return
    // The list of failures goes away with the dialog, so its message moves to the page. Errors
    // without failed to-dos aren't carried over.
    if (dialog?.outcome?.failures.length) showOnPage(dialog.outcome.message)
    setDialog(null)
  }

  async function confirm() {
    const selected = dialog?.selected
    // The ref is needed beside dialog.busy: this closure holds the state of its own render, where
    // busy is still false for a quick second press.
    if (!selected || isPushing.current) return
    isPushing.current = true
    // With 5 to-dos at the push and 2 left after the re-read, the dialog still speaks of 5.
    const pushing = { selected, busy: true, countAtPush: pushableCount, outcome: null }
    setDialog(pushing)
    // A rejected call becomes null, which pushTodosOutcome treats as unconfirmed and not as
    // failed.
    const answer = await vemra.calls.pushTodos(push.callId, selected.listId).catch((error) => {
      console.error('calls.push_todos_failed', error)
      return null
    })
    // Released before the re-read, so the dialog can be closed while that is still running.
    isPushing.current = false

    const outcome = pushTodosOutcome(answer, selected.listName)
    // This includes the answer that nothing was new: it has the error tone although it closes the
    // dialog.
    if (outcome.message.tone === 'error') sayAfterLeaving(withSubject(outcome.message.text, selected.listName))
    // Built from pushing and not from dialog, which is the state from before the push and lacks
    // the frozen count.
    setDialog(outcome.closes ? null : { ...pushing, busy: false, outcome })
    if (outcome.closes) {
      showOnPage(outcome.message)
      announce(outcome.message.text)
    }
    if (!outcome.rereads) return
    await push.onRefresh()
    // Only after the re-read can it be known whether the trigger is still there. The updater form
    // counts from the latest value, as this closure may be several renders old.
    setFocusRequests((count) => count + 1)
  }

  // Used only when the calls area is on, since that reason comes first.
  const nothingToPush = pushableCount === 0 ? PUSH_TODOS_COPY.disabledNothingToPush : null
  const trigger = (
    <Button
      ref={triggerRef}
      variant="secondary"
      size="small"
      aria-haspopup="dialog"
      data-tip={PUSH_TODOS_COPY.addAll}
      disabledReason={push.callsAreaOff ? PUSH_TODOS_COPY.callsAreaOff : nothingToPush}
      onClick={() => setDialog(OPENED)}
    >
      {PUSH_TODOS_COPY.addAll}
    </Button>
  )
  return (
    <>
      {children(trigger)}
      <ModalDialog
        open={dialog !== null}
        busy={dialog?.busy}
        labelledBy={titleId}
        onRequestClose={close}
        returnFocus={returnFocus}
      >
        {dialog && (
          <PushTodosDialogBody
            {...dialog}
            titleId={titleId}
            count={dialog.countAtPush ?? pushableCount}
            onSelect={(selected) => setDialog({ ...dialog, selected })}
            onCancel={close}
            onConfirm={confirm}
          />
        )}
      </ModalDialog>
    </>
  )
}

type BodyProps = DialogState & {
  readonly titleId: string
  readonly count: number
  readonly onSelect: (list: TaskList) => void
  readonly onCancel: () => void
  readonly onConfirm: () => void
}

/**
 * Mounted only while the dialog is open, so its hooks start afresh with each opening.
 */
function PushTodosDialogBody({ titleId, count, selected, busy, outcome, onSelect, onCancel, onConfirm }: BodyProps) {
  const failuresId = useId()
  const locations = useListLocations()
  const failures = outcome?.failures ?? []

  // The first reason that applies wins. After an error without failed to-dos there is none, so the
  // same push can be tried again from here; after a partial failure the button stays blocked.
  function confirmBlockedBy(): string | null {
    if (!selected) return PUSH_TODOS_COPY.pickListPrompt
    if (busy) return PUSH_TODOS_COPY.busy
    return failures.length > 0 ? PUSH_TODOS_COPY.retryViaInboxReason : null
  }

  const actions = (
    <>
      <Button variant="secondary" size="bar" disabledReason={busy ? PUSH_TODOS_COPY.busy : null} onClick={onCancel}>
        {failures.length > 0 ? PUSH_TODOS_COPY.close : PUSH_TODOS_COPY.cancel}
      </Button>
      <Button size="bar" busy={busy} disabledReason={confirmBlockedBy()} onClick={onConfirm}>
        {PUSH_TODOS_COPY.confirm}
      </Button>
    </>
  )
  return (
    <DialogContent
      isForm
      titleId={titleId}
      title={PUSH_TODOS_COPY.modalTitle}
      text={pushTodosCountLine(count)}
      actions={actions}
    >
      <p aria-live="polite" className={busy ? PICKER_BOX_CLASS : 'sr-only'}>
        {busy && selected && pushTodosBusySummary(selected.listName)}
      </p>
      {!busy && <ListPicker view={locations} selectedId={selected?.listId ?? null} onSelect={onSelect} />}
      {failures.length > 0 && (
        <div className="grid gap-1">
          <p id={failuresId} className="type-strong">
            {PUSH_TODOS_COPY.failuresIntro}
          </p>
          <ul aria-labelledby={failuresId} className="list-disc ps-5 text-secondary wrap-anywhere">
            {failures.map(({ title }, at) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: titles may repeat, and the list never changes.
              <li key={at}>{title}</li>
            ))}
          </ul>
        </div>
      )}
      <ReviewMessageLine message={outcome?.message ?? null} />
    </DialogContent>
  )
}
