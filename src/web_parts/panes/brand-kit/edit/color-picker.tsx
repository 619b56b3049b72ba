/*
 * Picks a color on a square of saturation and brightness, by pointer or arrow keys, and on a
 * slider for the hue. The color is held as HSV, because the code of a grey can't give its hue
 * back. Every input ends in `commit`, which updates the state and reports the code.
 */
import { type KeyboardEvent, type PointerEvent, type Ref, useRef, useState } from 'react'
import { clampUnit, type Hsv, hexToHsv, hsvToHex } from './hsv'

const STEP = 0.01
const BIG_STEP = 0.1
/**
 * Where the marker starts for an empty or malformed `value`. It isn't reported until the person
 * changes something.
 */
const NO_COLOR: Hsv = { h: 160, s: 0.5, v: 0.5 }
const COLOR_PICKER_SQUARE_LABEL = 'Saturation and brightness'
const COLOR_PICKER_HUE_LABEL = 'Hue'

// These are the colour space itself, so they are no tokens and don't follow the theme.
const SQUARE_OVERLAYS = 'linear-gradient(to top, #000, transparent), linear-gradient(to right, #fff, transparent)'
const HUE_STRIP = 'linear-gradient(to right, #f00, #ff0, #0f0, #0ff, #00f, #f0f, #f00)'
const MARKER_OUTLINE = '0 0 0 2px #fff, 0 0 0 3px #0008'

const ARROWS = new Map([
  ['ArrowLeft', { s: -1, v: 0 }],
  ['ArrowRight', { s: 1, v: 0 }],
  ['ArrowUp', { s: 0, v: 1 }],
  ['ArrowDown', { s: 0, v: -1 }],
])

type Props = {
  /** Read only at the start. */
  readonly value: string
  readonly onChange: (hex: string) => void
  readonly squareRef?: Ref<HTMLDivElement>
}

export function ColorPicker({ value, onChange, squareRef }: Props) {
  const [color, setColor] = useState(() => hexToHsv(value) ?? NO_COLOR)
  // Events can arrive before the next render, when `color` is still the old one. Building on this
  // ref keeps the earlier change.
  const newest = useRef(color)
  // A hue of 359.6 rounds to 360, which the remainder turns into 0, within the slider's range.
  const hue = Math.round(color.h) % 360
  const [saturation, brightness] = [Math.round(color.s * 100), Math.round(color.v * 100)]

  function commit(change: Partial<Hsv>) {
    newest.current = { ...newest.current, ...change }
    setColor(newest.current)
    onChange(hsvToHex(newest.current))
  }

  function onPointerDown(event: PointerEvent<HTMLElement>) {
    // Other mouse buttons don't pick. Touch and pen go on.
    if (event.pointerType === 'mouse' && event.button !== 0) return
    // Capture comes first, as `onPointerMove` ignores a pointer without it. The last call makes a
    // plain press pick a color too.
    event.currentTarget.setPointerCapture(event.pointerId)
    event.currentTarget.focus()
    onPointerMove(event)
  }

  /** A drag lasts as long as the capture. */
  function onPointerMove({ currentTarget, pointerId, clientX, clientY }: PointerEvent<HTMLElement>) {
    if (!currentTarget.hasPointerCapture(pointerId)) return
    const { left, top, width, height } = currentTarget.getBoundingClientRect()
    // In a box of 200 by 100, a point 50 across and 25 down gives `s` 0.25 and `v` 0.75. An empty
    // box is skipped, as it would divide by zero.
    if (width && height) commit({ s: clampUnit((clientX - left) / width), v: clampUnit(1 - (clientY - top) / height) })
  }

  function onKeyDown(event: KeyboardEvent) {
    const arrow = ARROWS.get(event.key)
    if (!arrow) return
    // Keeps the arrow keys from scrolling the page.
    event.preventDefault()
    const step = event.shiftKey ? BIG_STEP : STEP
    commit({ s: clampUnit(newest.current.s + arrow.s * step), v: clampUnit(newest.current.v + arrow.v * step) })
  }

  // A slider has one numeric value, here the saturation, so the value text gives both.
  return (
    <div className="grid gap-3 pb-1">
      <div
        ref={squareRef}
        role="slider"
        tabIndex={0}
        aria-label={COLOR_PICKER_SQUARE_LABEL}
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={saturation}
        aria-valuetext={`Saturation ${saturation}%, brightness ${brightness}%`}
        {...{ onPointerDown, onPointerMove, onKeyDown }}
        style={{ backgroundColor: hsvToHex({ h: color.h, s: 1, v: 1 }), backgroundImage: SQUARE_OVERLAYS }}
        className="relative h-36 cursor-crosshair touch-none rounded-control"
      >
        <span
          style={{ left: `${color.s * 100}%`, top: `${(1 - color.v) * 100}%`, boxShadow: MARKER_OUTLINE }}
          className="pointer-events-none absolute size-2.5 -translate-1/2 rounded-full"
        />
      </div>
      <input
        type="range"
        min={0}
        max={359}
        value={hue}
        aria-label={COLOR_PICKER_HUE_LABEL}
        aria-valuetext={`${hue} degrees`}
        onChange={({ target }) => commit({ h: target.valueAsNumber })}
        style={{ backgroundImage: HUE_STRIP }}
        className="h-2.5 w-full appearance-none rounded-full accent-primary any-pointer-coarse:h-11"
      />
    </div>
  )
}
