/*
 * Draws a slider whose position comes from `value` alone, so the thumb moves only once the caller
 * passes the new value back. Presses, drags and slider keys all end in `report`, which snaps the
 * raw number to a step and calls `onChange` if it differs from the current value. The one thing
 * kept here is a ref that tells whether a drag is under way.
 */
import { type KeyboardEvent, type PointerEvent, useRef } from 'react'
import { clamp } from '../../../bridge/clamp'
import { decimalCount } from '../../../bridge/tasks/field-numbers'
import { heldBack } from '../../../renderer/shared/controls/held-back'
import { cx } from '../../../renderer/shared/cx'

type FoundationSliderProps = {
  readonly label: string
  readonly value: number
  readonly min: number
  readonly max: number
  readonly step?: number
  /** Gets a value on the grid of steps, and only a new one. */
  readonly onChange: (value: number) => void
  /** Gets the keys that don't move the slider. */
  readonly onKeyDown?: (event: KeyboardEvent) => void
  readonly disabled?: boolean
  /** Why it can't be moved. It can still be focused. */
  readonly disabledReason?: string | null
  /** There is no value, or it isn't on the track. */
  readonly thumbHidden?: boolean
  /** The value as it is spoken. */
  readonly valueText?: string
  readonly className?: string
  readonly testId?: string
}

/** A horizontal slider. */
export function FoundationSlider(props: FoundationSliderProps) {
  const { label, value, min, max, step = 1, onChange, disabledReason, thumbHidden = false } = props
  const { valueText, className, testId } = props
  // A reason is enough to disable it, and unlike plain `disabled` it leaves the slider in the Tab
  // order.
  const disabled = props.disabled || Boolean(disabledReason)
  const isDragging = useRef(false)
  // `report` compares with this clamped value: with a `value` of 120 and a `max` of 100, End
  // reports nothing.
  const current = clamp(value, min, max)
  // From 20 to 60, a value of 30 gives 25. An empty range would divide by zero, so it stays at the
  // start.
  const percent = max > min ? ((current - min) / (max - min)) * 100 : 0

  function report(raw: number) {
    const next = snap(raw, min, max, step)
    if (next !== current) onChange(next)
  }
  function reportPointer({ currentTarget, clientX }: PointerEvent<HTMLElement>) {
    const { left, width } = currentTarget.getBoundingClientRect()
    // With the track at 100 and 200 wide, a pointer at 150 means a quarter of the range. A track
    // without layout has no width to divide by.
    if (width > 0) report(min + (max - min) * clamp((clientX - left) / width, 0, 1))
  }
  function onPointerDown(event: PointerEvent<HTMLElement>) {
    if (disabled || event.button !== 0) return
    isDragging.current = true
    // Capture keeps the moves coming here when the pointer leaves the track during a drag.
    event.currentTarget.setPointerCapture(event.pointerId)
    reportPointer(event)
  }
  function endDrag() {
    isDragging.current = false
  }
  function onKeyDown(event: KeyboardEvent) {
    if (disabled) return
    // A page key moves a tenth of the range, but no less than one step: 10 for 0 to 100, and 1 for
    // 0 to 5.
    const bigStep = Math.max(step, (max - min) / 10)
    const byKey: Readonly<Partial<Record<string, number>>> = {
      ArrowRight: current + step,
      ArrowUp: current + step,
      ArrowLeft: current - step,
      ArrowDown: current - step,
      PageUp: current + bigStep,
      PageDown: current - bigStep,
      Home: min,
      End: max,
    }
    const raw = byKey[event.key]
    // Compared with `undefined`, because 0 is a valid target.
    if (raw === undefined) return props.onKeyDown?.(event)
    event.preventDefault()
    report(raw)
  }

  return (
    <div
      role="slider"
      aria-label={label}
      aria-valuemin={min}
      aria-valuemax={max}
      aria-valuenow={current}
      aria-valuetext={valueText}
      aria-orientation="horizontal"
      aria-disabled={disabled || undefined}
      tabIndex={disabled && !disabledReason ? undefined : 0}
      data-thumb={thumbHidden ? 'hidden' : 'shown'}
      data-testid={testId}
      onPointerDown={onPointerDown}
      onPointerMove={(event) => isDragging.current && reportPointer(event)}
      onPointerUp={endDrag}
      onPointerCancel={endDrag}
      onLostPointerCapture={endDrag}
      onKeyDown={onKeyDown}
      className={cx(
        'relative flex h-6 touch-none select-none items-center rounded-full any-pointer-coarse:h-11',
        disabled && 'cursor-not-allowed opacity-50',
        className,
      )}
      {...heldBack(disabledReason)}
    >
      <span className="h-1.5 w-full overflow-hidden rounded-full bg-border">
        {!thumbHidden && <span className="block h-full bg-accent" style={{ width: `${percent}%` }} />}
      </span>
      {!thumbHidden && (
        <span
          className="absolute size-3.5 -translate-x-1/2 rounded-full border-2 border-accent bg-surface"
          style={{ left: `${percent}%` }}
        />
      )}
    </div>
  )
}

/** The steps start at `min`. `max` counts as one of them, so that it can always be reached. */
function snap(raw: number, min: number, max: number, step: number): number {
  // With 0 to 10 in steps of 4, the grid is 0, 4, 8, and 10 is added as the last stop.
  if (raw >= max) return max
  const snapped = min + Math.round((raw - min) / step) * step
  // Three steps of 0.1 add up to 0.30000000000000004, which one decimal turns back into 0.3.
  // `toFixed` throws above 100 digits.
  const decimals = Math.min(Math.max(decimalCount(step), decimalCount(min)), 100)
  // Rounding can overshoot: 9.5 in steps of 6 becomes 12, which a `max` of 10 pulls back.
  return clamp(Number(snapped.toFixed(decimals)), min, max)
}
