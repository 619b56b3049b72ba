/*
 * Lets a rectangle be dragged out over a screen, and frames it while a clip is live. The stored
 * rectangle and the screen's size come from useArea, and the recorder's state decides between
 * picker and frame. During a gesture the drag sits in a ref and the rectangle in state: a press
 * begins it, each move passes through dragged and redraws, and the release sends the result to
 * setArea. Moves and releases without a begun drag do nothing.
 */
import { type PointerEvent, useRef, useState } from 'react'
import { CORNERS, type Point, type Rect, type Size } from '../../../bridge/clips/clip-area'
import { CLIP_PANEL_COPY } from '../../../bridge/clips/clip-panel-copy'
import { isClipLive } from '../../../bridge/clips/clip-recording'
import { cx } from '../../shared/cx'
import { useEscapeCloses } from '../../shared/layout/use-escape-closes'
import { useArea, useClipRecorder } from '../use-clip-states'
import { type Drag, dragged } from './dragged'

const CLIP_AREA_COPY = {
  label: 'Pick the part of the screen to record',
  start: 'Drag to pick the part to record. Press Esc to cancel.',
  // Rounds for the label only; the rectangle that is stored doesn't pass through here.
  size: ({ width, height }: Rect) => CLIP_PANEL_COPY.areaSize(Math.round(width), Math.round(height)),
  recording: 'Recording this part',
}
/**
 * With Tailwind's default spacing a handle is 12 px wide and starts 7 px outside the inner edge of
 * the border, which centres it on the 2 px line.
 */
const CORNER_PLACE = {
  'top-left': '-top-1.75 -left-1.75 cursor-nwse-resize',
  'top-right': '-top-1.75 -right-1.75 cursor-nesw-resize',
  'bottom-left': '-bottom-1.75 -left-1.75 cursor-nesw-resize',
  'bottom-right': '-right-1.75 -bottom-1.75 cursor-nwse-resize',
}
const LABEL_CLASS = 'absolute whitespace-nowrap rounded-full px-2.5 py-1 type-caption'
/**
 * Must equal the width of the `border-3` class on the frame.
 */
const EDGE = 3
const RECORDING_LABEL_ABOVE = 36
const SIZE_LABEL_ABOVE = 32

/** The page of the window that covers a screen: it picks a part of it, and frames that part during the clip. */
export function ClipAreaApp() {
  const state = useArea()
  const isLive = isClipLive(useClipRecorder())
  if (state.status === 'none') return null
  // Checked before the picker, so the rectangle can't be dragged during a clip. A live clip
  // without an area draws nothing.
  if (isLive) return state.area && <RecordedArea area={state.area} />
  return <AreaPicker picked={state.area} screen={state.screen} />
}

function RecordedArea({ area: { x, y, width, height } }: { area: Rect }) {
  // Grows the area by the border on each side, so that the line lies around the recorded part and
  // not over it: x 100 and width 200 become 97 and 206.
  const frame = { x: x - EDGE, y: y - EDGE, width: width + 2 * EDGE, height: height + 2 * EDGE }
  // The label is kept inside the window: with y at 20 it would start at -16, so it starts at 0 and
  // overlaps the part.
  return (
    <div aria-hidden className="pointer-events-none fixed inset-0 select-none">
      <div style={placed(frame)} className="absolute border-3 border-notch-record" />
      <p
        style={{ left: Math.max(0, frame.x), top: Math.max(0, y - RECORDING_LABEL_ABOVE) }}
        className={cx(LABEL_CLASS, 'bg-notch-record text-notch-text')}
      >
        {CLIP_AREA_COPY.recording}
      </p>
    </div>
  )
}

function AreaPicker({ picked, screen }: { picked: Rect | null; screen: Size }) {
  const root = useRef<HTMLDivElement>(null)
  // A ref, because the next pointer event must see a change at once, without waiting for a render.
  const drag = useRef<Drag | null>(null)
  /** Shown from the press until main has fitted it, so that the old rectangle doesn't flash in between. */
  const [drawn, setDrawn] = useState<Rect | null>(null)
  const shown = drawn ?? picked

  useEscapeCloses(() => {
    vemra.clips.cancelArea().catch((error) => console.error('clip area: it did not close', error))
  })

  function begin(event: PointerEvent, started: Drag) {
    if (event.button !== 0 || event.ctrlKey) return // On a Mac, Ctrl and a click is a right click.
    event.preventDefault()
    // Corners lie inside the rectangle, and that inside the root. Without this, a press on a
    // corner would go on to begin a move and then a new drawing.
    event.stopPropagation()
    // Sends the following moves and the release to the root, which has the handlers for them,
    // whichever element was pressed.
    root.current?.setPointerCapture(event.pointerId)
    drag.current = started
    // A new drawing starts as an empty rectangle at the press; a move or resize starts from the
    // one in sight.
    setDrawn(started.kind === 'draw' ? { ...started.from, width: 0, height: 0 } : started.start)
  }

  async function end(event: PointerEvent) {
    if (!drag.current) return
    const rect = dragged(drag.current, pointOf(event), screen)
    // Cleared before the wait, so that moves made while setArea runs no longer redraw.
    drag.current = null
    setDrawn(rect)
    await vemra.clips.setArea(rect).catch((error) => console.error('clip area: the part was not kept', error))
    // Another drag may have begun during the wait, and `drawn` is then its own. Otherwise the
    // stored rectangle takes over again, also when setArea failed.
    if (!drag.current) setDrawn(null)
  }

  return (
    <div
      ref={root}
      role="application"
      aria-label={CLIP_AREA_COPY.label}
      onPointerDown={(event) => begin(event, { kind: 'draw', from: pointOf(event) })}
      onPointerMove={(event) => drag.current && setDrawn(dragged(drag.current, pointOf(event), screen))}
      onPointerUp={end}
      className="fixed inset-0 cursor-crosshair touch-none select-none"
    >
      <Dim clear={shown} />
      {shown ? (
        <>
          {/* Its faint fill makes it take clicks: some systems pass them through fully transparent pixels. */}
          <div
            style={placed(shown)}
            onPointerDown={(event) => begin(event, { kind: 'move', from: pointOf(event), start: shown })}
            className="absolute cursor-move border-2 border-notch-text border-dashed bg-notch/1"
          >
            {CORNERS.map((corner) => (
              <div
                key={corner}
                onPointerDown={(event) => begin(event, { kind: 'corner', corner, start: shown })}
                className={cx('absolute size-3 border border-notch bg-notch-text', CORNER_PLACE[corner])}
              />
            ))}
          </div>
          <p
            style={{ left: shown.x, top: Math.max(0, shown.y - SIZE_LABEL_ABOVE) }}
            className={cx(LABEL_CLASS, 'pointer-events-none bg-notch text-notch-text tabular-nums')}
          >
            {CLIP_AREA_COPY.size(shown)}
          </p>
        </>
      ) : (
        <p className="absolute top-1/3 left-1/2 -translate-x-1/2 rounded-full bg-notch px-4 py-2 text-notch-text type-strong">
          {CLIP_AREA_COPY.start}
        </p>
      )}
    </div>
  )
}

/** Darkens the screen around the rectangle. */
function Dim({ clear }: { clear: Rect | null }) {
  const layer = 'absolute inset-0 bg-notch/32'
  if (!clear) return <div className={layer} />
  const { x, y, width, height } = clear
  // Four strips that don't overlap, as a doubled layer would be darker. For x 100, y 50, width 200
  // and height 80: one 50 high above, one from 130 down, and between them one 100 wide and one
  // from 300 rightwards.
  return (
    <>
      <div className={layer} style={{ height: y }} />
      <div className={layer} style={{ top: y + height }} />
      <div className={layer} style={{ top: y, height, width: x }} />
      <div className={layer} style={{ top: y, height, left: x + width }} />
    </>
  )
}

/**
 * Pointer positions, rectangles and styles all count in pixels from the window's top left corner,
 * so nothing is converted between them.
 */
const pointOf = ({ clientX, clientY }: PointerEvent): Point => ({ x: clientX, y: clientY })
const placed = ({ x, y, width, height }: Rect) => ({ left: x, top: y, width, height })
