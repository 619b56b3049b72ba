import { useEffect, useRef, useState } from 'react'
import type { ShownCard } from '../../../bridge/meetings/meeting-card'
import { meetingCardArea } from '../../shared/reads/state-areas'
import { type RecorderView, useRecorderState, useRetryableRemoteState } from '../../shared/reads/use-remote-state'
import { closesTo, type NotchView, notchViewOf } from './notch-shape'

/** Longer than main's wait before it asks to close the notch, so that the close is pending when the page rests. */
const ENDED_SHOWN_MS = 5_000
const CONTENT_EXIT_MS = 120

export type OpenedBy = 'keyboard' | 'pointer'
/** A view with the states that it draws. */
export type NotchContent = {
  readonly view: NotchView
  readonly recorder: RecorderView
  readonly reminder: ShownCard | 'failed' | null
}

/** What the notch should show, what it shows while old content is still leaving, and how to open and shrink it. */
export function useNotchView() {
  const recorder = useRecorderState()
  const { view: card, retry: retryCard } = useRetryableRemoteState(meetingCardArea)
  const lastStart = useLastRecordingStart(recorder)
  const [endedShownFor, setEndedShownFor] = useState<string | null>(null)
  const [opened, setOpened] = useState<{ readonly id: string; readonly by: OpenedBy } | null>(null)
  /** The view whose first button gets the focus once it shows. */
  const focusNext = useRef<'open' | 'compact' | null>(null)
  const contentRef = useRef<HTMLDivElement>(null)

  const recordingId = recorder.status === 'recording' ? recorder.meeting.id : null
  const openedBy = opened?.id === recordingId ? opened.by : null
  const cardFailure = card.status === 'error' && lastStart === null ? 'failed' : null
  const reminder = card.status === 'shown' && card.place === 'notch' ? card : cardFailure
  const view = notchViewOf(recorder, {
    opened: openedBy !== null,
    endedIsDue: lastStart !== endedShownFor,
    hasReminder: reminder !== null,
  })
  const { shown, leaving } = useShownView({ view, recorder, reminder })

  useEffect(() => {
    if (view !== 'ended') return
    const timer = setTimeout(() => setEndedShownFor(lastStart), ENDED_SHOWN_MS)
    return () => clearTimeout(timer)
  }, [view, lastStart])

  useEffect(() => {
    if (leaving) return
    if (focusNext.current === shown.view) contentRef.current?.querySelector('button')?.focus({ preventScroll: true })
    focusNext.current = null
  }, [shown.view, leaving])

  return {
    view,
    shown,
    leaving,
    openedBy,
    contentRef,
    retryCard,
    open(by: OpenedBy) {
      if (recordingId === null) return
      if (by === 'keyboard') focusNext.current = 'open'
      setOpened({ id: recordingId, by })
    },
    shrink() {
      if (openedBy === 'keyboard') focusNext.current = 'compact'
      setOpened(null)
    },
  }
}

function useLastRecordingStart(recorder: RecorderView): string | null {
  const [lastStart, setLastStart] = useState<string | null>(null)
  if (recorder.status === 'recording' && recorder.startedAt !== lastStart) setLastStart(recorder.startedAt)
  return lastStart
}

/** Holds the old content for a moment when the shape is about to close. */
function useShownView(next: NotchContent) {
  const [current, setCurrent] = useState(next)
  const [left, setLeft] = useState<NotchContent | null>(null)
  if (next.view !== current.view || next.recorder !== current.recorder || next.reminder !== current.reminder) {
    if (!left && closesTo(current.view, next.view)) setLeft(current)
    setCurrent(next)
  }
  useEffect(() => {
    if (!left) return
    const timer = setTimeout(() => setLeft(null), CONTENT_EXIT_MS)
    return () => clearTimeout(timer)
  }, [left])
  return { shown: left ?? current, leaving: left !== null }
}
