/*
 * Shows the button and panel for sending a notetaker, and the notice that tells how it went. Link,
 * problem and notice live in the store of SendNotetakerProvider, so they outlast these components;
 * what is kept here is whether the panel is open and whether the notice may speak. Both components
 * report to the store whether they are on screen, and `submit` uses that when the answer comes. A
 * successful send raises `starts`, which closes the panel, and sets the notice.
 */
import { type FormEvent, type RefObject, useEffect, useEffectEvent, useId, useRef, useState } from 'react'
import { Button } from '../../shared/controls/button'
import { cx } from '../../shared/cx'
import { FIELD_CLASS } from '../../shared/fields/field-class'
import { FormError } from '../../shared/fields/form-error'
import { keyboardStillIn } from '../../shared/focus/restore-focus'
import { CallsMockIcon } from '../../shared/icons/calls-mock-icon'
import { Popover } from '../../shared/overlays/popover'
import { useAnchoredPanel } from '../../shared/overlays/use-anchored-panel'
import { fromCalendar, MEETING_LINK_MESSAGES, RECORD_CALL_COPY } from './record-call-copy'
import { type SendNotetakerStore, useSendNotetakerStore } from './send-notetaker-provider'

const STARTED_NOTICE_MS = 10_000

type SendNotetakerProps = {
  /** No other page covers the button. */
  readonly visible: boolean
  readonly disabledReason: string | null
  /** Takes the focus when the button can't. */
  readonly heading: RefObject<HTMLElement | null>
  readonly onOpen: () => void
  readonly onOpenCall: (callId: string) => void
}

/** The button that sends the notetaker by a link, with its panel. */
export function SendNotetaker({ visible, disabledReason, heading, onOpen, onOpenCall }: SendNotetakerProps) {
  const store = useSendNotetakerStore()
  /** The number of starts when it was opened: the next start closes it. */
  const [openedAt, setOpenedAt] = useState<number | null>(null)
  // Closing while hidden keeps the panel from springing open again on return. The null check ends
  // the extra render that this causes.
  if (!visible && openedAt !== null) setOpenedAt(null)
  // Opened at 2 starts, the panel stays open through failures, as the count stays 2. A success
  // makes it 3, and the panel closes without a call to close it. Null equals no count.
  const open = openedAt === store.starts
  const buttonRef = useRef<HTMLButtonElement>(null)
  const panelRef = useRef<HTMLDivElement>(null)
  const linkRef = useRef<HTMLInputElement>(null)
  const { panelId, trigger } = useAnchoredPanel({
    open,
    onOpenChange(next) {
      setOpenedAt(next ? store.starts : null)
      if (!next) return
      // The panel shows the problem itself, so the notice's pointer to it can go.
      store.markRead()
      onOpen()
    },
    locked: store.sending,
    buttonRef,
    panelRef,
    initialFocus: linkRef,
    fallbackFocus: () => heading.current,
  })

  // The store hands out a new function on each render. As an effect event it needn't be a
  // dependency, so the effect below runs only when `open` changes.
  const setPanelShown = useEffectEvent(store.setPanelShown)
  useEffect(() => {
    setPanelShown(open)
    // Also runs on unmount, so an answer that comes after the person has left counts as not seen.
    return () => setPanelShown(false)
  }, [open])

  useEffect(() => {
    // When a send has failed, the keyboard returns to the link for correction, but only if it is
    // still in the panel. With the panel closed, `linkRef` is empty and nothing happens.
    if (!store.sending && keyboardStillIn(panelRef.current)) linkRef.current?.focus()
  }, [store.sending])

  function openExisting(callId: string) {
    // Clears the link together with its problem, so the panel doesn't offer the same call again at
    // its next opening.
    store.changeLink('')
    onOpenCall(callId)
  }

  return (
    <>
      <Button ref={buttonRef} variant="secondary" size="bar" {...trigger} disabledReason={disabledReason}>
        <CallsMockIcon name="note" className="size-4" />
        {RECORD_CALL_COPY.button}
      </Button>
      {open && (
        <Popover
          id={panelId}
          {...{ panelRef, buttonRef }}
          label={RECORD_CALL_COPY.button}
          align="end"
          className="w-100 p-4"
        >
          <SendNotetakerPanel {...{ store, linkRef, openExisting }} />
        </Popover>
      )}
    </>
  )
}

type PanelProps = {
  readonly store: SendNotetakerStore
  readonly linkRef: RefObject<HTMLInputElement | null>
  readonly openExisting: (callId: string) => void
}

/**
 * Has no form state of its own: a panel that was closed and opened again shows the same link and
 * problem from the store.
 */
function SendNotetakerPanel({ store, linkRef, openExisting }: PanelProps) {
  const { link, calendarTitle, problem, sending } = store
  const linesId = useId()
  function submit(event: FormEvent) {
    // Otherwise the browser would submit the form itself and load a page.
    event.preventDefault()
    store.submit()
  }
  return (
    <form noValidate onSubmit={submit} className="grid grid-cols-[minmax(0,1fr)_auto] gap-2">
      <div className="relative grid items-center">
        <CallsMockIcon name="video" className="pointer-events-none absolute left-2.5 size-4 text-secondary" />
        <input
          ref={linkRef}
          type="url"
          name="meetingUrl"
          autoComplete="off"
          aria-label={RECORD_CALL_COPY.linkLabel}
          aria-describedby={linesId}
          aria-invalid={problem?.kind === 'link-error'}
          placeholder={RECORD_CALL_COPY.linkPlaceholder}
          readOnly={sending}
          value={link}
          onChange={(event) => store.changeLink(event.target.value)}
          className={cx(FIELD_CLASS, 'min-h-9 w-full pl-9')}
        />
      </div>
      <Button type="submit" size="form" data-tip={RECORD_CALL_COPY.notice} busy={sending} disabled={link.trim() === ''}>
        {sending ? RECORD_CALL_COPY.submitting : RECORD_CALL_COPY.submit}
      </Button>
      <div id={linesId} className="col-span-full text-secondary wrap-anywhere">
        <p className={calendarTitle || problem ? 'sr-only' : 'text-muted type-caption'}>{RECORD_CALL_COPY.linkHelp}</p>
        {calendarTitle && <p>{fromCalendar(calendarTitle)}</p>}
        {problem?.kind === 'link-error' && <FormError>{MEETING_LINK_MESSAGES[problem.reason]}</FormError>}
        <p role="status">
          {problem?.kind === 'recording' && RECORD_CALL_COPY.alreadyRecording}
          {problem?.kind === 'scheduled' && (
            <>
              {RECORD_CALL_COPY.alreadyScheduled}{' '}
              <Button variant="link" onClick={() => openExisting(problem.callSessionId)}>
                {RECORD_CALL_COPY.openExisting}
              </Button>
            </>
          )}
        </p>
        {problem?.kind === 'failed' && <FormError>{problem.text}</FormError>}
      </div>
    </form>
  )
}

/** Says that the notetaker is on its way, or that a send failed while the person was elsewhere. */
export function RecordCallNotice({ visible }: { readonly visible: boolean }) {
  // A start is told before a failed send: while `notice` is set, `notSent` isn't shown.
  const { notice, notSent, clearNotice, setNoticeShown } = useSendNotetakerStore()
  // The region starts empty, so that screen readers hear its first text as a change.
  const [isReady, setIsReady] = useState(false)
  useEffect(() => {
    // Even without a delay the timer fires after the first render, when the empty region is
    // already in the document.
    const timer = setTimeout(() => setIsReady(true))
    return () => clearTimeout(timer)
  }, [])

  const tellShown = useEffectEvent(setNoticeShown)
  useEffect(() => {
    tellShown(visible)
    // On hiding or unmounting, the store learns that nobody can read the notice, so later failures
    // are told elsewhere.
    return () => tellShown(false)
  }, [visible])

  const expire = useEffectEvent(clearNotice)
  useEffect(() => {
    // The time runs only in view: hiding the notice stops the timer, and coming back starts the
    // full ten seconds again. Typing a link keeps the same `notice` object, so it doesn't restart
    // the timer.
    if (!notice || !visible) return
    const timer = setTimeout(expire, STARTED_NOTICE_MS)
    return () => clearTimeout(timer)
  }, [notice, visible])

  return (
    <div role="status" className="px-4 wrap-anywhere not-empty:pb-3 sm:px-8">
      {isReady && notice && (
        <p key={notice.key} className="text-success">
          {notice.text}
        </p>
      )}
      {isReady && !notice && notSent && <p className="text-warning">{RECORD_CALL_COPY.notSent}</p>}
    </div>
  )
}
