/*
 * Draws the notch as a single shape that changes its size with the view inside it. `useNotchView`
 * decides what is shown and when old content is on its way out, and `Content` turns that into one
 * of the views. The content's measured height flows back into the shape unless the view has a
 * fixed one. Once nothing is shown and the shape has folded, main is told, so that it can close
 * the window.
 */
import { type RefObject, type TransitionEvent, useEffect, useLayoutEffect, useState } from 'react'
import { cx } from '../../shared/cx'
import { type LiveState, useLiveCall } from '../../shared/recorder/use-live-call'
import { DetectView, EndedView, FailedView, PreparingView } from './call-views'
import { FIRST_BODY_HEIGHT, type NotchView, notchShapeOf, restSize, shapeCorners, shapeDurationMs } from './notch-shape'
import { CompactView, OpenView } from './recording-views'
import { ReminderFailedView, ReminderView } from './reminder-views'
import { useNotchHover, useNotchPointer } from './use-notch-pointer'
import { useNotchView } from './use-notch-view'

const FADE_MS = 200
/**
 * The transitions whose end can mean that the shape has folded. Opacity is among them because the
 * capsule also fades out. Others, such as the corners, don't count.
 */
const RESTING_PROPERTIES = ['width', 'height', 'opacity']

/** The root of the drawn notch. `capsule`: the screen has no notch, so the shape stands free under the menu bar. */
export function NotchApp({ capsule }: { capsule: boolean }) {
  const notch = useNotchView()
  const live = useLiveCall()
  const { shown, leaving, contentRef } = notch
  const hover = useNotchHover(notch)
  // Pointer handling follows `notch.view`, while rest depends on what is still drawn: it has to
  // wait until the old content has left.
  const pointer = useNotchPointer(notch.view !== 'none')
  const onTransitionEnd = useAtRest(shown.view === 'none' && !leaving)
  const measuredHeight = useMeasuredHeight(contentRef, shown.view)
  const shape = notchShapeOf(shown.view, restSize(capsule), capsule, hover.puffed)
  // A fixed height wins, then the measured one. The last is an estimate for the first render, when
  // no element has been measured yet.
  const height = shape.height ?? measuredHeight ?? shape.paddingTop + FIRST_BODY_HEIGHT
  const style = {
    width: shape.width,
    height,
    borderRadius: shapeCorners(shape, height, capsule),
    '--shape-duration': `${shapeDurationMs(shown.view)}ms`,
  }

  return (
    <main
      onMouseEnter={() => {
        hover.onEnter()
        pointer.onEnter()
      }}
      onMouseLeave={() => {
        hover.onLeave()
        pointer.onLeave()
      }}
      className="mx-auto flex w-fit select-none items-start text-notch-text"
    >
      {!capsule && <Shoulder corner="bottom left" />}
      <div
        style={style}
        onTransitionEnd={onTransitionEnd}
        className={cx(
          'flex origin-top items-start justify-center overflow-clip bg-notch notch-spring',
          !shape.slim && 'shadow-notch',
          capsule && shown.view === 'none' && 'scale-60 opacity-0',
        )}
      >
        <div
          key={shown.view}
          ref={contentRef}
          style={{ width: shape.width, paddingTop: shape.paddingTop }}
          className={cx('shrink-0', shape.slim && 'h-full', leaving ? 'notch-content-out' : 'notch-content-in')}
        >
          <Content notch={notch} live={live} />
        </div>
      </div>
      {!capsule && <Shoulder corner="bottom right" />}
    </main>
  )
}

/**
 * Reads `notch.shown` and not the newest state, so what is drawn matches the shape around it. The
 * first three views are checked before the recorder's status, which can be anything while they
 * show. The keys give a new call or reminder fresh state. In a recording, every view but `open` is
 * drawn compact.
 */
function Content({ notch, live }: { notch: ReturnType<typeof useNotchView>; live: LiveState }) {
  const { view, recorder, reminder } = notch.shown
  if (view === 'failed') return <FailedView />
  if (view === 'ended') return <EndedView />
  if (view === 'reminder' && reminder) {
    if (reminder === 'failed') return <ReminderFailedView retry={notch.retryCard} />
    // The look is part of the key, so the same reminder starts afresh when its look changes.
    return <ReminderView key={`${reminder.key} ${reminder.look}`} card={reminder} />
  }
  if (recorder.status === 'call-detected') return <DetectView key={recorder.meeting.id} meeting={recorder.meeting} />
  if (recorder.status === 'preparing') return <PreparingView meeting={recorder.meeting} />
  if (recorder.status !== 'recording') return null
  if (view === 'open')
    return <OpenView key={recorder.meeting.id} recording={recorder} live={live} onShrink={notch.shrink} />
  return <CompactView recording={recorder} onOpen={notch.open} />
}

/** A black square less a quarter circle, which lets the shape flow into the top edge of the screen. */
function Shoulder({ corner }: { corner: string }) {
  // The circle's centre is the corner away from both the screen's edge and the shape, so black is
  // left only where those two meet. The half pixel between the stops smooths the curve.
  const background = `radial-gradient(circle at ${corner}, transparent 9.5px, var(--notch) 10px)`
  return <span aria-hidden style={{ background }} className="size-2.5" />
}

/** Each view has a content element of its own, which is observed anew. */
function useMeasuredHeight(ref: RefObject<HTMLElement | null>, view: NotchView): number | null {
  const [height, setHeight] = useState<number | null>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new view is a new element
  useLayoutEffect(() => {
    // Until there is an element the last height stays, so the shape doesn't jump.
    const element = ref.current
    if (!element) return
    // `offsetHeight` includes the padding and ignores transforms, so the capsule's `scale-60`
    // doesn't distort it.
    const measure = () => setHeight(element.offsetHeight)
    // Measured at once because the observer reports only later; in a layout effect the new height
    // is in place before the browser paints.
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    return () => observer.disconnect()
  }, [ref, view])
  return height
}

/** Tells main when the shape has folded back, so that it can close the window. Gives the shape's transition handler. */
function useAtRest(resting: boolean) {
  useEffect(() => {
    // With reduced motion the size doesn't animate, so no transition may end.
    if (!resting || !matchMedia('(prefers-reduced-motion: reduce)').matches) return
    // Stands in for the transition's end. If a view comes back within the 200 ms, the cleanup
    // cancels the message and the window stays.
    const timer = setTimeout(tellAtRest, FADE_MS)
    return () => clearTimeout(timer)
  }, [resting])

  return ({ target, currentTarget, propertyName }: TransitionEvent) => {
    // `transitionend` bubbles, so without the check on the target a transition inside the content
    // would pass for the shape's own.
    if (resting && target === currentTarget && RESTING_PROPERTIES.includes(propertyName)) tellAtRest()
  }
}

/**
 * A failure is logged and not retried. Without the `catch` it would be an unhandled rejection,
 * since no caller waits for the result.
 */
function tellAtRest() {
  vemra.floating.notchAtRest().catch((error) => console.error('floating.notch_at_rest_failed', error))
}
