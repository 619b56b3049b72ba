/*
 * Lets the target operating margin be moved by pointer or keys while the board previews it, or
 * shows it on a disabled slider when there is no editor. The first step of a move calls `begin`,
 * each step calls `preview`, and the end of a drag, a key up or a blur leads to `commit`, Escape
 * to `cancel`. The handlers share `movingRef` and `drag`, which decide whether an event saves,
 * drops or ignores a value. The preview is cleared before a commit or a cancel.
 */
import { type KeyboardEvent, type PointerEvent, useEffect, useEffectEvent, useRef, useState } from 'react'
import { FoundationSlider } from '../../../../kit/controls/foundation-slider'
import type { BoardEditor } from '../../editing/board-editor'
import type { OverrideTarget } from '../../overrides/leadership-override'
import type { BoardFigure } from '../../view/board-figures'

export const TARGET_MARGIN_LABEL = 'Target operating margin'
const NOT_SET_TEXT = 'Not set'

/** In percent. */
const SLIDER_MIN = 0
const SLIDER_MAX = 60
/** The board takes no target of 100% or more. */
const HIGHEST_TARGET = 99

/**
 * Only these keys save on key up. Others, such as Tab or Shift, leave an open move as it is.
 */
const MOVING_KEYS: ReadonlySet<string> = new Set([
  'ArrowUp',
  'ArrowDown',
  'ArrowLeft',
  'ArrowRight',
  'PageUp',
  'PageDown',
  'Home',
  'End',
])

type MovingSliderProps = { readonly saved: number | null; readonly cell: OverrideTarget; readonly editor: BoardEditor }
type TargetSliderProps = Omit<MovingSliderProps, 'editor'> & {
  readonly margin: BoardFigure
  readonly editor: BoardEditor | null
  readonly tip: string
}

export function TargetSlider({ margin, saved, cell, editor, tip }: TargetSliderProps) {
  // These are separate components, so losing the editor unmounts the moving one, and its cleanup
  // clears an open preview.
  return editor ? <MovingSlider saved={saved} cell={cell} editor={editor} /> : <InertSlider margin={margin} tip={tip} />
}

function InertSlider({ margin: { text, value }, tip }: Pick<TargetSliderProps, 'margin' | 'tip'>) {
  // A figure of 72 is off the track of 0 to 60: the thumb is hidden, and only the text tells the
  // value.
  const placed = onTrack(value) ? value : null
  return (
    <FoundationSlider
      label={TARGET_MARGIN_LABEL}
      value={placed ?? SLIDER_MIN}
      min={SLIDER_MIN}
      max={SLIDER_MAX}
      valueText={text}
      onChange={() => {}}
      disabledReason={tip}
      thumbHidden={placed === null}
    />
  )
}

/** The whole board follows the slider. Letting go saves the margin, and Escape brings the saved one back. */
function MovingSlider({ saved, cell, editor }: MovingSliderProps) {
  const [moving, setMoving] = useState<number | null>(null)
  // Holds the same value as `moving`, but can be read at once, even when a change and a release
  // come before the next render.
  const movingRef = useRef<number | null>(null)
  // 'abandoned' lasts from Escape until the pointer is let go, and makes `move` ignore the rest of
  // that drag.
  const drag = useRef<'none' | 'dragging' | 'abandoned'>('none')
  const value = moving ?? saved

  function move(next: number) {
    if (drag.current === 'abandoned') return
    // Dragging from 20 through 22 to 25 gives one `begin`, two previews and, on release, one
    // commit of 25.
    if (movingRef.current === null) editor.begin(cell)
    movingRef.current = next
    setMoving(next)
    editor.preview(cell, next)
  }
  /** Gives where the slider was. */
  function endMove(): number | null {
    const last = movingRef.current
    if (last === null) return null
    movingRef.current = null
    setMoving(null)
    editor.preview(cell, null)
    return last
  }
  function commit() {
    const last = endMove()
    if (last !== null) editor.commit(cell, last)
  }
  function endDrag() {
    const ended = drag.current
    // One release can arrive both as pointerup and as lost capture. Resetting before the commit
    // makes the second call find 'none' and do nothing.
    drag.current = 'none'
    if (ended === 'dragging') commit()
  }
  function onPointerDown(event: PointerEvent) {
    if (event.button === 0) drag.current = 'dragging'
  }
  function onEscape(event: KeyboardEvent) {
    if (event.key !== 'Escape') return
    if (drag.current === 'dragging') drag.current = 'abandoned'
    // With no open move, Escape keeps its default action.
    if (endMove() === null) return
    event.preventDefault()
    editor.cancel(cell)
  }

  const onRelease = useEffectEvent(endDrag)
  useEffect(() => {
    const listening = new AbortController()
    for (const type of ['pointerup', 'pointercancel']) {
      // Listens on the window because the pointer can be let go outside the slider.
      window.addEventListener(type, onRelease, { signal: listening.signal })
    }
    return () => listening.abort()
  }, [])
  // A preview would outlive the slider that shows it.
  const onLeave = useEffectEvent(() => {
    if (movingRef.current !== null) editor.preview(cell, null)
  })
  useEffect(() => () => onLeave(), [])

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the slider in it takes the keys and the pointer.
    <div
      onPointerDownCapture={onPointerDown}
      onContextMenu={endDrag}
      onLostPointerCapture={endDrag}
      onKeyDown={onEscape}
      onKeyUp={(event) => MOVING_KEYS.has(event.key) && drag.current === 'none' && commit()}
      onBlurCapture={() => drag.current === 'none' && commit()}
    >
      <FoundationSlider
        label={TARGET_MARGIN_LABEL}
        value={value ?? SLIDER_MIN}
        min={SLIDER_MIN}
        max={trackMax(saved)}
        valueText={value === null ? NOT_SET_TEXT : `${value}%`}
        onChange={move}
      />
    </div>
  )
}

function onTrack(value: number | null): value is number {
  return value !== null && value >= SLIDER_MIN && value <= SLIDER_MAX
}

/** A saved target beyond the usual range has to be on the track too. */
function trackMax(saved: number | null): number {
  // Gives 60 for null or 45, 73 for 72.4 and 99 for 120. Rounding up keeps a fractional target on
  // the track.
  return Math.min(HIGHEST_TARGET, Math.max(SLIDER_MAX, Math.ceil(saved ?? 0)))
}
