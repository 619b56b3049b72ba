import { type CSSProperties, type PointerEvent, useCallback, useLayoutEffect, useRef } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { targetAfterKey } from './axis-targets'

interface MarkTargetsProps {
  /** What a screen reader says of each mark. */
  readonly readings: readonly string[]
  readonly placeOf?: (index: number) => CSSProperties
  /** Of the list. */
  readonly className?: string
  readonly style?: CSSProperties
  readonly buttonClassName?: string
  /** Tab leads to the mark that had the focus last, not to the first one. */
  readonly remembersFocus?: boolean
  /** Where a key leads, from the mark at `index`. `toEnds` is with Control or Meta. */
  readonly keyTarget?: (key: string, index: number, toEnds: boolean) => number | null
  /** For marks that the pointer only has to come near. */
  readonly nearest?: (event: PointerEvent<HTMLElement>) => number | null
  readonly onShow: (index: number) => void
  readonly onHide: () => void
}

type Opener = 'pointer' | 'focus'

/** A button over each mark of a plot. Together they are one tab stop, and the keys lead from mark to mark. */
export function MarkTargets({
  readings,
  placeOf,
  className,
  style,
  buttonClassName = 'size-full',
  remembersFocus = false,
  keyTarget = (key, index) => targetAfterKey(key, index, readings.length - 1),
  nearest,
  onShow,
  onHide,
}: MarkTargetsProps) {
  const buttons = useRef<(HTMLButtonElement | null)[]>([])
  const shown = useRef<{ readonly index: number; readonly reading: string | undefined; readonly by: Opener } | null>(
    null,
  )
  const tabStop = useRef(0)

  /** On the elements themselves: a grid has hundreds of them, and a key press renders none. */
  const moveTabStop = useCallback((index: number) => {
    const [last, next] = [buttons.current[tabStop.current], buttons.current[index]]
    if (last) last.tabIndex = -1
    if (next) next.tabIndex = 0
    tabStop.current = index
  }, [])

  useLayoutEffect(() => {
    if (tabStop.current >= readings.length) moveTabStop(0) // Its mark is gone.
  }, [readings.length, moveTabStop])

  function show(index: number, by: Opener) {
    const reading = readings[index]
    if (shown.current?.index === index && shown.current.reading === reading) return
    shown.current = { index, reading, by }
    onShow(index)
  }

  function hide() {
    shown.current = null
    onHide()
  }

  /** What the focus opened stays until the focus leaves. */
  function hidePointed() {
    if (shown.current?.by === 'pointer') hide()
  }

  function follow(event: PointerEvent<HTMLElement>) {
    const index = nearest?.(event)
    if (typeof index === 'number') show(index, 'pointer')
    else hidePointed()
  }

  return (
    <ul
      className={cx('absolute', className)}
      style={style}
      onPointerMove={nearest && follow}
      onPointerDown={nearest && follow}
      onPointerLeave={hidePointed}
    >
      {readings.map((reading, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two marks can read the same.
        <li key={index} className={placeOf && 'absolute'} style={placeOf?.(index)}>
          <button
            type="button"
            ref={(button) => {
              buttons.current[index] = button
            }}
            tabIndex={index === 0 ? 0 : -1}
            className={cx('block cursor-default rounded-tick focus-visible:-outline-offset-2', buttonClassName)}
            onPointerEnter={nearest ? undefined : () => show(index, 'pointer')}
            onFocus={() => {
              if (remembersFocus) moveTabStop(index)
              shown.current = null // The same mark can be under the pointer, whose chip goes when it leaves.
              show(index, 'focus')
            }}
            onBlur={({ relatedTarget }) => {
              const staysInside = buttons.current.some((button) => button && button === relatedTarget)
              if (!staysInside) hide()
            }}
            onKeyDown={(event) => {
              const next = keyTarget(event.key, index, event.ctrlKey || event.metaKey)
              if (next === null) return
              event.preventDefault()
              buttons.current[Math.max(0, Math.min(next, readings.length - 1))]?.focus()
            }}
          >
            <span className="sr-only">{reading}</span>
          </button>
        </li>
      ))}
    </ul>
  )
}
