// The actions of a rule, which can be put in another order by mouse, touch or keyboard.
import {
  type CollisionDetection,
  DndContext,
  type DragEndEvent,
  type DragStartEvent,
  type KeyboardCoordinateGetter,
} from '@dnd-kit/core'
import { SortableContext, useSortable, verticalListSortingStrategy } from '@dnd-kit/sortable'
import { CSS } from '@dnd-kit/utilities'
import { GripVertical } from 'lucide-react'
import {
  type FocusEvent,
  type KeyboardEvent,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useId,
  useRef,
  useState,
} from 'react'
import { cx } from '../../../renderer/shared/cx'
import { MovingCopy } from '../../../renderer/shared/drag/moving-copy'
import {
  AUTO_SCROLL,
  cancelLiveDrag,
  revealTarget,
  useDragSensors,
} from '../../../renderer/shared/drag/use-drag-sensors'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { useIsMounted } from '../../../renderer/shared/use-is-mounted'
import { useLatest } from '../../../renderer/shared/use-latest'
import { LiveDragGuard } from '../../data-table/columns/live-drag-guard'
import { SortableGrip } from '../../kit/controls/sortable-grip'
import {
  ACTION_DRAG_SCREEN_READER_INSTRUCTIONS,
  ACTION_REORDER_HINT,
  ACTION_REORDER_ROLE_DESCRIPTION,
  actionCollisionAt,
  actionDragAnnouncements,
  actionKeyboardStep,
  actionReorderLabel,
  KEPT_AT_REST,
} from './action-drag'
import type { ActionRow } from './use-action-rows'

type ActionListProps = {
  readonly rows: readonly ActionRow[]
  /** The row takes the place of the target. */
  readonly onMove: (id: string, targetId: string) => void
  /**
   * Called twice for the row being dragged, once in the list and once for the copy that moves, so
   * both results can be mounted at the same time.
   */
  readonly renderAction: (row: ActionRow, index: number) => ReactNode
}

/** `seat` is the row on which a keyboard drag has put the action. A pointer drag has none. */
type Drag = { readonly id: string; seat: string | null; hasLeftHome: boolean }

/**
 * A drag is kept in refs for the callbacks that run between renders, and in state for what is
 * drawn. Collision detection notes the target, `onDragEnd` hands it to `onMove`, and the order
 * itself changes only when the parent passes new `rows`.
 */
export function ActionList({ rows, onMove, renderAction }: ActionListProps) {
  const latest = useLatest({ rows, onMove })
  const isMounted = useIsMounted()
  // Null while nothing is dragged. Each drag gets an object of its own, so a delayed callback can
  // tell by identity whether its drag is still the current one.
  const drag = useRef<Drag | null>(null)
  // The row found by the latest collision check. `reset` must leave it alone, because `onDragEnd`
  // reads it after resetting.
  const target = useRef<string | null>(null)
  const [active, setActive] = useState<{ readonly id: string; readonly byKey: boolean } | null>(null)
  /** The person went elsewhere during the drag: the focus isn't brought back to the grip. */
  const [turnedAway, setTurnedAway] = useState(false)
  // State and not a ref, so that the list renders again once the element exists and can pass it on
  // as the container of the announcements.
  const [announcer, setAnnouncer] = useState<HTMLElement | null>(null)
  // A single action has nowhere to go, so it gets no grip and its sorting is disabled.
  const hasGrips = rows.length > 1
  // -1 when nothing is dragged, and also when the dragged row has been removed. `activeRow` is
  // then undefined and no copy is drawn.
  const activeIndex = rows.findIndex(({ id }) => id === active?.id)
  const activeRow = rows[activeIndex]

  // Moves a keyboard drag by whole rows. With rows a, b, c and the seat on a, the down arrow makes
  // b the seat and returns the position that brings the card's middle onto b's. On c it returns
  // undefined and the seat stays. The seat has to be stored here, since the collision check takes
  // it in preference to any distance.
  const step: KeyboardCoordinateGetter = (event, { context, currentCoordinates }) => {
    const moved = actionKeyboardStep({
      event,
      boxOf: (id) => revealTarget(context, id),
      card: context.collisionRect,
      position: currentCoordinates,
      seat: drag.current?.seat ?? null,
      rowIds: latest.current.rows.map(({ id }) => id),
    })
    if (moved && drag.current) drag.current.seat = moved.seat
    return moved?.position
  }
  const { sensors, pointer } = useDragSensors(step)

  const collisionDetection: CollisionDetection = ({ droppableContainers, droppableRects, collisionRect }) => {
    // A row that has no measured box yet is left out, as it can't be compared by distance.
    const boxes = droppableContainers.flatMap(({ id }) => {
      const box = droppableRects.get(id)
      return box ? [{ id: String(id), box }] : []
    })
    const seat = drag.current?.seat ?? null
    const id = actionCollisionAt({ seat, pointer: pointer(), card: collisionRect, rows: boxes })
    target.current = id
    return id === null ? [] : [{ id }]
  }

  // Runs however the drag finishes: dropped, cancelled or skipped by the guard.
  function reset() {
    drag.current = null
    if (isMounted.current) setActive(null)
  }
  function onDragStart({ active: { id }, activatorEvent }: DragStartEvent) {
    const byKey = activatorEvent.type === 'keydown'
    // A keyboard drag starts seated on its own row, so the first arrow counts from there. A
    // pointer drag has no seat, which makes the collision check go by the pointer and the card.
    drag.current = { id: String(id), seat: byKey ? String(id) : null, hasLeftHome: false }
    setActive({ id: String(id), byKey })
    setTurnedAway(false)
  }
  function onDragEnd({ active: { id } }: DragEndEvent) {
    reset()
    const to = target.current
    // Asks the latest rows, because either row may have been removed while the drag went on. A
    // drop on the row itself is no move.
    const isThere = (rowId: unknown) => latest.current.rows.some((row) => row.id === rowId)
    if (isMounted.current && to !== null && to !== id && isThere(id) && isThere(to))
      latest.current.onMove(String(id), to)
  }

  /** After the event that asks for it, which the drag may still be handling. */
  function cancelDrag() {
    // The drag is remembered now and compared when the timer fires. If it has ended by then, or
    // another has begun, nothing is cancelled.
    const asked = drag.current
    if (!asked) return
    setTimeout(() => {
      if (drag.current !== asked) return
      if (isMounted.current) setTurnedAway(true)
      cancelLiveDrag()
    })
  }
  const onPressElsewhere = useEffectEvent(() => setTurnedAway(true))
  const isByKey = active?.byKey ?? false
  useEffect(() => {
    if (!isByKey) return
    // The press itself cancels the drag.
    const listening = new AbortController()
    // Listens in the capture phase, so a press counts even if the control under it stops the event
    // from bubbling.
    window.addEventListener('pointerdown', () => onPressElsewhere(), { capture: true, signal: listening.signal })
    return () => listening.abort()
  }, [isByKey])

  const onRowGone = useEffectEvent(cancelDrag)
  // The dragged row is no longer among the rows, so the drag has nothing left to move and is
  // called off.
  const isGone = active !== null && activeIndex < 0
  useEffect(() => {
    if (isGone) onRowGone()
  }, [isGone])

  function onGripBlur({ relatedTarget }: FocusEvent) {
    // Without a `relatedTarget` the focus went to no other control, for instance because the
    // window lost it, and the drag goes on. A pointer drag has no seat, so a blur doesn't end it.
    if (relatedTarget && drag.current?.seat) cancelDrag()
  }

  // Built once and kept for the life of the list. That is why it reads the rows and the target
  // through functions: plain values would stay those of the first render.
  const [announcements] = useState(() =>
    actionDragAnnouncements({
      rows: () => latest.current.rows,
      target: () => target.current,
      leaveHome(isElsewhere) {
        if (!drag.current) return false
        // Once true, it stays true for this drag. So being over its own row at the start is not
        // announced, but coming back to it after a visit to another row is.
        drag.current.hasLeftHome ||= isElsewhere
        return drag.current.hasLeftHome
      },
    }),
  )

  return (
    <DndContext
      id={useId()}
      {...{ sensors, collisionDetection, onDragStart, onDragEnd }}
      onDragCancel={reset}
      autoScroll={AUTO_SCROLL}
      accessibility={{
        announcements,
        container: announcer ?? undefined,
        restoreFocus: !turnedAway,
        screenReaderInstructions: { draggable: ACTION_DRAG_SCREEN_READER_INSTRUCTIONS },
      }}
    >
      <LiveDragGuard dragging={active !== null} cursor="grabbing" onSkipped={reset} />
      <SortableContext items={rows.map(({ id }) => id)} strategy={verticalListSortingStrategy}>
        <ol className="grid grid-cols-1 gap-2">
          {rows.map((row, index) => (
            <SortableActionRow
              key={row.id}
              id={row.id}
              position={index + 1}
              hasGrip={hasGrips}
              onGripBlur={onGripBlur}
              isDragging={active !== null}
            >
              {renderAction(row, index)}
            </SortableActionRow>
          ))}
        </ol>
      </SortableContext>
      <div ref={setAnnouncer} />
      <MovingCopy>
        {activeRow && <ActionRowCopy hasGrip={hasGrips}>{renderAction(activeRow, activeIndex)}</ActionRowCopy>}
      </MovingCopy>
    </DndContext>
  )
}

type SortableActionRowProps = {
  readonly id: string
  /** From 1. */
  readonly position: number
  readonly hasGrip: boolean
  /**
   * True in every row while any one of them is dragged, unlike the `isDragging` of `useSortable`,
   * which is about this row.
   */
  readonly isDragging: boolean
  readonly onGripBlur: (event: FocusEvent) => void
  readonly children: ReactNode
}

function SortableActionRow(props: SortableActionRowProps) {
  const { id, position, hasGrip, isDragging: isAnyDragged, onGripBlur, children } = props
  const { setNodeRef, setActivatorNodeRef, attributes, listeners, transform, transition, isDragging } = useSortable({
    id,
    disabled: !hasGrip,
    attributes: { roleDescription: ACTION_REORDER_ROLE_DESCRIPTION },
  })

  // The kit's own handler goes first, or the grip could no longer be picked up by key. At rest the
  // kept keys then stop here, so that elements around the list don't act on them too. During a
  // drag they are let through to listeners further out.
  function onKeyDown(event: KeyboardEvent) {
    listeners?.onKeyDown?.(event)
    if (!isAnyDragged && KEPT_AT_REST.includes(event.code)) event.stopPropagation()
  }
  return (
    <li
      ref={setNodeRef}
      style={{ transform: CSS.Translate.toString(transform), transition }}
      className={cx(isDragging && 'opacity-50')}
    >
      <ActionCard
        grip={
          hasGrip && (
            <SortableGrip
              ref={setActivatorNodeRef}
              attributes={attributes}
              listeners={{ ...listeners, onKeyDown, onBlur: onGripBlur }}
              ariaLabel={actionReorderLabel(position)}
              tip={isAnyDragged ? undefined : ACTION_REORDER_HINT}
              placement="inline"
            />
          )
        }
      >
        {children}
      </ActionCard>
    </li>
  )
}

/** What follows the pointer. */
function ActionRowCopy({ hasGrip, children }: { readonly hasGrip: boolean; readonly children: ReactNode }) {
  // The copy holds a second set of the action's controls, and `inert` keeps those out of reach of
  // focus, clicks and screen readers. Its grip is a mere picture: a sortable one would register
  // the same id twice.
  return (
    <div inert className="shadow-float">
      <ActionCard
        grip={
          hasGrip && (
            <span className="grid size-8 shrink-0 place-items-center text-muted">
              <StripIcon icon={GripVertical} size={16} />
            </span>
          )
        }
      >
        {children}
      </ActionCard>
    </div>
  )
}

/**
 * Shared by the row and its copy, so that both have the same look and measurements.
 */
function ActionCard({ grip, children }: { readonly grip: ReactNode; readonly children: ReactNode }) {
  return (
    <div className="flex gap-1 rounded-card border border-border bg-surface p-2">
      {grip}
      <div className="grid min-w-0 flex-1 grid-cols-1 gap-3">{children}</div>
    </div>
  )
}
