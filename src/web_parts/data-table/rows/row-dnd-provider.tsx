// Moves rows within and between the tables inside it. The owner decides what a drop does, and shows the new order.
import { type CollisionDetection, DndContext, type DragStartEvent, type KeyboardCoordinateGetter } from '@dnd-kit/core'
import { type ReactNode, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { MovingCopy } from '../../../renderer/shared/drag/moving-copy'
import {
  AUTO_SCROLL,
  NO_ANNOUNCEMENTS,
  underPointer,
  useDragSensors,
} from '../../../renderer/shared/drag/use-drag-sensors'
import { useLatest } from '../../../renderer/shared/use-latest'
import { LiveDragGuard } from '../columns/live-drag-guard'
import {
  isRowDragData,
  isSameZone,
  type RowDndApi,
  RowDndApiContext,
  RowDndOverContext,
  type RowDndState,
  RowDndStateContext,
  type RowDragData,
  type RowZone,
  zoneDropId,
} from './row-dnd-context'
import { ROW_DND_COPY } from './row-dnd-copy'
import { RowDragChip } from './row-drag-chip'

const KEY_STEPS: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 }
/** Where a row can be dropped, in the order of the page. */
const STOPS = '[data-scope-zone] tr[data-entry-id], [data-scope-zone] tr:has([data-testid="row-drop-empty-group"])'
const DROP_LINE = 'data-drop-line'

export type RowDrop = {
  /** In the order of their table. */
  readonly rowIds: readonly string[]
  readonly from: RowZone
  readonly to: RowZone
  /** Null for a zone without rows. */
  readonly place: { readonly beforeId: string } | { readonly afterId: string } | null
}

type Target = {
  readonly zone: RowZone
  readonly zoneName: string
  readonly element: HTMLElement
  readonly anchorId: string | null
  readonly side: 'above' | 'below'
}

type RowDndProviderProps = {
  /** The rows stay busy until it resolves. */
  readonly onDrop: (drop: RowDrop) => Promise<unknown>
  readonly accepts?: RowDndApi['accepts']
  /** If the dragged row is one of them, they all move. */
  readonly selectedRowIds?: ReadonlySet<string>
  readonly children: ReactNode
}

const EMPTY: ReadonlySet<string> = new Set()

export function RowDndProvider({ onDrop, accepts, selectedRowIds = EMPTY, children }: RowDndProviderProps) {
  const latestAccepts = useLatest(accepts)
  const [tables] = useState(() => new Map<string, Parameters<RowDndApi['registerTable']>[1]>())
  const [drag, setDrag] = useState<Pick<RowDndState, 'active' | 'dragSet'>>({ active: null, dragSet: EMPTY })
  const [busy, setBusy] = useState(EMPTY)
  const [target, setTarget] = useState<Target | null>(null)
  const [spoken, setSpoken] = useState('')
  /** Ahead of the state, for a release or a key that comes right after a move. */
  const now = useRef<Target | null>(null)
  const isByKey = useRef(false)

  const api = useMemo<RowDndApi>(
    () => ({
      accepts: (containers) => latestAccepts.current?.(containers),
      registerTable(containerKey, table) {
        tables.set(containerKey, table)
        return () => {
          tables.delete(containerKey)
        }
      },
    }),
    [latestAccepts, tables],
  )
  const state = useMemo(() => ({ ...drag, busy }), [drag, busy])
  const { active, dragSet } = drag
  const title = active ? active.lookups.titleOf(active.rowId) : ''
  const takes = (to: RowZone | undefined) =>
    !!active && !!to && (api.accepts({ fromContainer: active.containerKey, toContainer: to.containerKey }) ?? true)

  useLayoutEffect(() => {
    if (!target?.anchorId || dragSet.has(target.anchorId)) return
    target.element.setAttribute(DROP_LINE, target.side)
    return () => target.element.removeAttribute(DROP_LINE)
  }, [target, dragSet])

  function aim(next: Target | null) {
    const { current } = now
    if (next?.element === current?.element && next?.side === current?.side) return
    now.current = next
    setTarget(next)
  }

  /** What lies at an element of a table: a row, or the footer of its zone. */
  function targetAt(element: Element | null | undefined, side: Target['side']): Target | null {
    const row = element?.closest<HTMLElement>('[data-scope-zone] > tr')
    const group = row?.closest('[data-scope-zone]')
    const zoneKey = group?.getAttribute('data-scope-zone')
    const [containerKey, table] = [...tables].find(([, { scroller }]) => scroller.contains(row ?? null)) ?? []
    if (!row || zoneKey === null || zoneKey === undefined || containerKey === undefined || !table) return null
    const zone = { containerKey, zoneKey }
    const zoneName = group?.getAttribute('aria-label') ?? zoneKey
    const ownId = row.getAttribute('data-entry-id')
    if (ownId !== null) return { zone, zoneName, element: row, anchorId: ownId, side }
    if (!row.querySelector('[data-scope-append]')) return null
    const anchorId = table.lookups.allRowIds(zoneKey).at(-1) ?? null
    return { zone, zoneName, element: row, anchorId, side: 'below' }
  }

  const step: KeyboardCoordinateGetter = (event, { currentCoordinates }) => {
    const by = KEY_STEPS[event.code]
    if (!by || !active) return
    event.preventDefault()
    const stops = [...document.querySelectorAll<HTMLElement>(STOPS)].filter((stop) =>
      takes(targetAt(stop, 'below')?.zone),
    )
    const at = stops.findIndex((stop) =>
      now.current ? stop === now.current.element : stop.getAttribute('data-entry-id') === active.rowId,
    )
    const stop = stops[at + by]
    if (!stop) return
    stop.scrollIntoView({ block: 'nearest' })
    const next = targetAt(stop, by > 0 ? 'below' : 'above')
    aim(next)
    if (next) setSpoken(placeText(title, next, tables.get(next.zone.containerKey)?.lookups.titleOf))
    return { ...currentCoordinates, y: stop.getBoundingClientRect().top }
  }
  const { sensors, pointer } = useDragSensors(step)

  const collisionDetection: CollisionDetection = (args) => {
    if (!isByKey.current) return underPointer(args)
    const { current } = now
    return current ? [{ id: zoneDropId(current.zone.containerKey, current.zone.zoneKey) }] : []
  }

  function onDragStart({ active: { data }, activatorEvent }: DragStartEvent) {
    const picked = data.current
    if (!isRowDragData(picked)) return
    isByKey.current = activatorEvent.type === 'keydown'
    const { rowId, lookups } = picked
    const ids = selectedRowIds.has(rowId) ? lookups.orderedRowIds().filter((id) => selectedRowIds.has(id)) : [rowId]
    setDrag({ active: picked, dragSet: new Set(ids) })
    setSpoken(ROW_DND_COPY.pickedUp(lookups.titleOf(rowId)))
  }
  function onDragMove() {
    const point = pointer()
    if (isByKey.current || !point) return
    const element = document.elementFromPoint(point.x, point.y)
    const row = element?.closest('tr')?.getBoundingClientRect()
    aim(targetAt(element, row && point.y < row.top + row.height / 2 ? 'above' : 'below'))
  }

  function finish(): { dropped: RowDragData | null; to: Target | null; rowIds: string[] } {
    const result = { dropped: active, to: now.current, rowIds: [...dragSet] }
    aim(null)
    setDrag({ active: null, dragSet: EMPTY })
    return result
  }
  async function onDragEnd() {
    const isTaken = takes(now.current?.zone)
    const { dropped, to, rowIds } = finish()
    const drop = dropped && to && isTaken ? dropOf(dropped, to, rowIds) : null
    setSpoken((drop ? ROW_DND_COPY.moved : ROW_DND_COPY.notMoved)(title))
    if (!drop) return
    setBusy((ids) => new Set([...ids, ...rowIds]))
    await onDrop(drop).catch(() => null) // Its owner says what failed.
    setBusy((ids) => new Set([...ids].filter((id) => !rowIds.includes(id))))
  }
  function onDragCancel() {
    finish()
    setSpoken(ROW_DND_COPY.notMoved(title))
  }

  return (
    <RowDndApiContext value={api}>
      <RowDndStateContext value={state}>
        <RowDndOverContext value={target?.zone ?? null}>
          <DndContext
            {...{ sensors, collisionDetection, onDragStart, onDragMove, onDragEnd, onDragCancel }}
            onDragOver={onDragMove} // Scrolling brings another row under a pointer that rests.
            autoScroll={AUTO_SCROLL}
            accessibility={{
              container: document.body,
              announcements: NO_ANNOUNCEMENTS, // The kit knows the zone alone, not the place in it.
              screenReaderInstructions: { draggable: ROW_DND_COPY.instructions },
            }}
          >
            <LiveDragGuard dragging={active !== null} cursor="grabbing" onSkipped={finish} />
            {children}
            <MovingCopy>
              {active && (
                <RowDragChip title={title} blocked={target !== null && !takes(target.zone)} count={dragSet.size} />
              )}
            </MovingCopy>
          </DndContext>
          <span aria-live="assertive" className="sr-only">
            {spoken}
          </span>
        </RowDndOverContext>
      </RowDndStateContext>
    </RowDndApiContext>
  )
}

/** Null for a drop that changes nothing. */
function dropOf(dragged: RowDragData, { zone, anchorId, side }: Target, rowIds: readonly string[]): RowDrop | null {
  const drop = { rowIds, from: { containerKey: dragged.containerKey, zoneKey: dragged.zoneKey }, to: zone }
  if (anchorId === null) return { ...drop, place: null }
  if (rowIds.includes(anchorId)) return null
  const place = side === 'above' ? { beforeId: anchorId } : { afterId: anchorId }
  if (isSameZone(drop.from, zone) && rowIds.length === 1) {
    const ids = dragged.lookups.allRowIds(zone.zoneKey)
    const neighbour = ids[ids.indexOf(anchorId) + (side === 'above' ? -1 : 1)]
    if (neighbour === dragged.rowId) return null
  }
  return { ...drop, place }
}

function placeText(
  title: string,
  { anchorId, side, zoneName }: Target,
  titleOf: ((id: string) => string) | undefined,
): string {
  if (anchorId === null) return ROW_DND_COPY.into(title, zoneName)
  const other = titleOf?.(anchorId) ?? ''
  return side === 'above' ? ROW_DND_COPY.above(title, other) : ROW_DND_COPY.below(title, other)
}
