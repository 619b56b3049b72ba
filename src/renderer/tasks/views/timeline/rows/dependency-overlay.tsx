/*
 * Draws an SVG of elbow lines over the timeline, using positions that are read from the DOM. A
 * layout effect measures the marks when the inputs change, and a ResizeObserver does so again when
 * the box changes size. Both put their lines into state, and the next render draws them. Marks are
 * found by their `data-timeline-bar` attribute, so a dependency gets a line only if both of its
 * ends have such an element inside the box.
 */
import { memo, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react'
import type { Task } from '../../../../../bridge/tasks/task'
import type { TimelineViewData } from '../../../../../bridge/tasks/task-view'

/**
 * The least distance that a line runs to the right before it turns.
 */
const ELBOW_MIN_PX = 8

type Dependencies = TimelineViewData['dependencies']
/** In pixels from the box's corner. */
type MeasuredMark = { readonly left: number; readonly right: number; readonly y: number }
type Line = ReturnType<typeof layoutDependencyLines>[number]

type OverlayProps = {
  readonly box: HTMLElement | null
  readonly dependencies: Dependencies
  readonly tasks: readonly Task[]
  /** Changes whenever marks may have moved while the box kept its size. */
  readonly layoutKey: unknown
}

/** A line from each blocking task's mark to the mark of the task that it blocks. */
export function TimelineDependencyOverlay({ box, dependencies, tasks, layoutKey }: OverlayProps) {
  const [lines, setLines] = useState<readonly Line[]>([])
  // An effect event sees the props of the latest render, so the observer below needn't be set up
  // anew when tasks or dependencies change.
  const layOut = useEffectEvent(() => {
    // Leaves the old lines in state. The check on `dependencies` before the SVG keeps them from
    // being drawn.
    if (!box || dependencies.length === 0) return
    const linked = linkedIds(dependencies)
    const byId = new Map(tasks.filter(({ id }) => linked.has(id)).map((task) => [task.id, task]))
    setLines(layoutDependencyLines(dependencies, measure(box, linked), byId))
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: with each of these, marks may have moved.
  useLayoutEffect(() => layOut(), [box, dependencies, tasks, layoutKey])
  useEffect(() => {
    if (!box || typeof ResizeObserver === 'undefined') return // Unit tests run without layout.
    const observer = new ResizeObserver(() => layOut())
    observer.observe(box)
    return () => observer.disconnect()
  }, [box])

  if (lines.length === 0 || dependencies.length === 0) return null
  return (
    <svg aria-hidden="true" className="pointer-events-none absolute inset-0 size-full overflow-visible">
      {lines.map((line) => (
        <DependencyLine key={`${line.fromId} ${line.toId}`} {...line} />
      ))}
    </svg>
  )
}

/**
 * The props are all strings, numbers and a boolean, so a new measurement with the same result
 * doesn't render the line again.
 */
const DependencyLine = memo(function DependencyLine({ d, x2, y2, conflict }: Line) {
  return (
    <g className={conflict ? 'text-destructive' : 'text-muted/75'}>
      <path d={d} fill="none" stroke="currentColor" strokeWidth={1.5} />
      <circle cx={x2} cy={y2} r={2.5} fill="currentColor" />
    </g>
  )
})

export function linkedIds(dependencies: Dependencies): ReadonlySet<string> {
  return new Set(dependencies.flatMap(({ fromId, toId }) => [fromId, toId]))
}

function measure(box: HTMLElement, taskIds: ReadonlySet<string>): Map<string, MeasuredMark> {
  const origin = box.getBoundingClientRect()
  const marks = new Map<string, MeasuredMark>()
  for (const element of box.querySelectorAll('[data-timeline-bar]')) {
    const id = element.getAttribute('data-timeline-bar')
    if (!id || !taskIds.has(id)) continue
    const { left, right, top, height } = element.getBoundingClientRect()
    // Both rectangles are relative to the viewport, so the difference doesn't depend on scrolling:
    // a mark at 340 in a box at 300 gives 40. `y` is the middle of the mark's height.
    marks.set(id, { left: left - origin.left, right: right - origin.left, y: top - origin.top + height / 2 })
  }
  return marks
}

function layoutDependencyLines(
  dependencies: Dependencies,
  bars: ReadonlyMap<string, MeasuredMark>,
  tasks: ReadonlyMap<string, Task>,
) {
  const { round } = Math
  return dependencies.flatMap(({ fromId, toId }) => {
    const [from, to] = [bars.get(fromId), bars.get(toId)]
    const [blocking, blocked] = [tasks.get(fromId), tasks.get(toId)]
    // A missing mark or task drops just this line, and a task linked to itself gets none.
    if (!from || !to || !blocking || !blocked || fromId === toId) return []
    // From 100 to 200, the turn is at max(108, 192) = 192, just before the target. If the target
    // starts at 90, it is at max(108, 82) = 108, and the last stretch runs back to the left.
    const elbow = Math.max(from.right + ELBOW_MIN_PX, to.left - ELBOW_MIN_PX)
    const d = `M${round(from.right)} ${round(from.y)}H${round(elbow)}V${round(to.y)}H${round(to.left)}`
    return [{ fromId, toId, d, x2: to.left, y2: to.y, conflict: isDependencyConflict(blocking, blocked) }]
  })
}

/** The blocked task starts before the day on which the blocking one ends. */
function isDependencyConflict(blocking: Task, blocked: Task): boolean {
  // With one day missing, the other stands in for it. Days are compared as text, and starting on
  // the very day of the end is no conflict.
  const ends = blocking.dueDay ?? blocking.startDay
  const starts = blocked.startDay ?? blocked.dueDay
  return ends !== null && starts !== null && starts < ends
}
