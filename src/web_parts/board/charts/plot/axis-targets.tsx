import { type KeyboardEvent, type RefObject, useCallback, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { CHART_READOUT_SEPARATOR } from '../../series/chart-texts'
import { CHART_TARGET_MIN_WIDTH_COARSE, chartTargetGroups, chartTargetGrowth } from './target-groups'
import { followWidth } from './use-measured-width'

type Targets = RefObject<(HTMLButtonElement | null)[]>

interface ChartAxisTargetsProps<Row> {
  readonly rows: readonly Row[]
  /** What a screen reader says for each row. */
  readonly readings: readonly string[]
  /** Of the plot, without the axis below it. */
  readonly height: number
  readonly leftInset?: number
  readonly rightInset?: number
  /** For plots whose first and last rows stand on their edges. */
  readonly edgeAligned?: boolean
  /** Off for charts that follow the pointer themselves. */
  readonly hoverOpens?: boolean
  /** Readings show as tooltips, for charts without a hover chip. */
  readonly readsInTips?: boolean
  readonly targets: Targets
  readonly onEnter?: (rows: readonly Row[], start: number) => void
  readonly onLeave?: () => void
  readonly onKeyDown: (event: KeyboardEvent, index: number) => void
}

/** Buttons over a plot, one for each row or for a few, that the pointer and the keyboard read it with. */
export function ChartAxisTargets<Row>({
  rows,
  readings,
  height,
  leftInset = 0,
  rightInset = 0,
  edgeAligned = false,
  hoverOpens = true,
  readsInTips = false,
  targets,
  onEnter,
  onLeave,
  onKeyDown,
}: ChartAxisTargetsProps<Row>) {
  const listRef = useRef<HTMLUListElement>(null)
  /** Nothing before the first layout, which is never painted. 0 where no width can be measured. */
  const [width, setWidth] = useState<number | null>(null)
  useLayoutEffect(() => {
    setWidth(0)
    return followWidth(listRef.current, setWidth)
  }, [])
  const groups = useMemo(
    () => (width === null ? [] : chartTargetGroups(rows.length, width, edgeAligned)),
    [rows.length, width, edgeAligned],
  )
  return (
    <ul
      ref={listRef}
      className="absolute top-0 flex"
      style={{ height, left: leftInset, right: rightInset }}
      onPointerLeave={onLeave}
    >
      {groups.map((group, index) => {
        const end = group.start + group.span
        const covered = readings.slice(group.start, end)
        const enter = () => onEnter?.(rows.slice(group.start, end), group.start)
        return (
          <li
            key={group.start}
            className="relative"
            style={{
              flex: `${chartTargetGrowth(group, rows.length, edgeAligned)} 0 0px`,
              minWidth: Math.min(CHART_TARGET_MIN_WIDTH_COARSE, width ?? 0),
            }}
          >
            <button
              type="button"
              ref={(button) => {
                targets.current[index] = button
              }}
              tabIndex={index === 0 ? 0 : -1}
              data-span={group.span}
              data-tip={readsInTips ? covered.join(CHART_READOUT_SEPARATOR) : undefined}
              className="absolute inset-0 cursor-default rounded-tick focus-visible:-outline-offset-2"
              onPointerEnter={hoverOpens ? enter : undefined}
              onFocus={enter}
              onBlur={onLeave}
              onKeyDown={(event) => onKeyDown(event, index)}
            >
              {covered.map((reading, offset) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: two rows can read the same.
                <span key={offset} className="sr-only">
                  {reading}
                </span>
              ))}
            </button>
          </li>
        )
      })}
    </ul>
  )
}

/** One Tab enters a plot, and the next one leaves it. Between them the arrow keys, Home and End move, without wrapping. */
export function useChartAxisTargets(): {
  readonly targets: Targets
  readonly onKeyDown: (event: KeyboardEvent, index: number) => void
} {
  const targets: Targets = useRef([])
  const onKeyDown = useCallback((event: KeyboardEvent, index: number) => {
    const drawn = targets.current.filter((button) => button !== null)
    const next = targetAfterKey(event.key, index, drawn.length - 1)
    if (next === null) return
    event.preventDefault()
    drawn[Math.max(0, Math.min(next, drawn.length - 1))]?.focus()
  }, [])
  return { targets, onKeyDown }
}

/** Where a key leads in a row of targets. It can be one past either end. */
export function targetAfterKey(key: string, index: number, last: number): number | null {
  if (key === 'ArrowRight' || key === 'ArrowDown') return index + 1
  if (key === 'ArrowLeft' || key === 'ArrowUp') return index - 1
  if (key === 'Home') return 0
  return key === 'End' ? last : null
}
