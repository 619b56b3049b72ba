import { type Ref, type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { callName } from '../../../bridge/recorder/call-name'
import type { RecordingState } from '../../../bridge/recorder/recorder-state'
import { Button } from '../../shared/controls/button'
import { holdPresses } from '../../shared/controls/hold-presses'
import { keyboardStillIn } from '../../shared/focus/restore-focus'
import type { RecorderView } from '../../shared/reads/use-remote-state'
import { RecordingBadge } from '../../shared/recorder/recording-badge'
import { LIVE_AREA_COPY } from './calls-live-area'
import { RecorderNotice } from './recorder-notice'
import type { NoticeClosing } from './use-notice-closing'

type RecorderBannerProps = {
  readonly recorder: RecorderView
  readonly closing: NoticeClosing
  /** Takes the focus when a notice goes away with it. */
  readonly heading: RefObject<HTMLElement | null>
  readonly openLiveRef: Ref<HTMLButtonElement>
  readonly onOpenLive: () => void
}

/** The place under the calls page's header for the recorder's notice, or for the line that leads to the live call. */
export function RecorderBanner({ recorder, closing, heading, openLiveRef, onOpenLive }: RecorderBannerProps) {
  const banner = useRef<HTMLDivElement>(null)
  const hadFocus = useRef(false)
  useHoldPresses(banner)
  useLayoutEffect(() => {
    if (!hadFocus.current || !keyboardStillIn()) return
    hadFocus.current = false
    heading.current?.focus()
  })

  return (
    <div
      ref={banner}
      onFocusCapture={() => {
        hadFocus.current = true
      }}
      className="max-h-2/3 shrink-0 overflow-y-auto px-4 pb-3 [scrollbar-gutter:stable] empty:hidden sm:px-8"
    >
      <RecorderNotice state={recorder} closing={closing} />
      {recorder.status === 'recording' && recorder.live && (
        <LiveCallLine recorder={recorder} buttonRef={openLiveRef} onOpen={onOpenLive} />
      )}
    </div>
  )
}

/** The banner comes and goes by itself, and moves the page: a click on "Record by hand" would hit "Not now". */
function useHoldPresses(banner: RefObject<HTMLElement | null>) {
  useEffect(() => {
    const element = banner.current
    const page = element?.parentElement
    if (!element || !page || typeof ResizeObserver === 'undefined') return // Unit tests run without layout.
    /** Null while a call covers the page. Nothing moves when the person comes back to it. */
    const shownHeight = () => (page.offsetHeight > 0 ? element.offsetHeight : null)
    let height = shownHeight()
    const observer = new ResizeObserver(() => {
      const before = height
      height = shownHeight()
      if (before !== null && height !== null && height !== before) holdPresses(page)
    })
    observer.observe(element)
    observer.observe(page)
    return () => observer.disconnect()
  }, [banner])
}

type LiveCallLineProps = { recorder: RecordingState; buttonRef: Ref<HTMLButtonElement>; onOpen: () => void }

function LiveCallLine({ recorder, buttonRef, onOpen }: LiveCallLineProps) {
  const name = callName(recorder.meeting)
  return (
    <section
      aria-label={LIVE_AREA_COPY.openLive}
      className="flex flex-wrap items-center gap-x-3 gap-y-2 rounded-card border border-border bg-surface px-4 py-3"
    >
      <RecordingBadge paused={recorder.paused} />
      <p dir="auto" data-tip-cut className="min-w-32 flex-1 truncate text-left type-strong">
        {name}
      </p>
      {recorder.stopsAt && (
        // In a line of its own where the button would have to move.
        <p role="alert" className="text-warning max-xl:order-last max-xl:basis-full">
          {LIVE_AREA_COPY.needsAnswer}
        </p>
      )}
      <Button
        ref={buttonRef}
        variant="secondary"
        size="bar"
        aria-label={LIVE_AREA_COPY.openLiveLabel(name)}
        onClick={onOpen}
      >
        {LIVE_AREA_COPY.openLive}
      </Button>
    </section>
  )
}
