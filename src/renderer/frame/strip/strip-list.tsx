/*
 * Shows ids in the person's order and lets them be moved in two ways: by pointer through dnd-kit,
 * or with Alt and an arrow through the key handler here. Both end in order.move with the list as
 * shown, and the next render arranges it anew. Key moves are announced through onSaid, drags
 * through dnd-kit's announcements.
 */
import {
  type Announcements,
  closestCenter,
  DndContext,
  type DragEndEvent,
  MeasuringStrategy,
  PointerSensor,
  useSensor,
  useSensors,
} from '@dnd-kit/core'
import { SortableContext, verticalListSortingStrategy } from '@dnd-kit/sortable'
import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef } from 'react'
import { onlyUpAndDown } from '../../shared/layout/only-up-and-down'
import { STRIP_COPY } from './strip-copy'
import { type EntryAttributes, StripEntry } from './strip-entry'
import type { StripOrder } from './strip-order'

/**
 * A press that travels less than this stays a click, so the buttons inside the entries still work.
 */
const DRAG_STARTS_AFTER_PX = 5
const MEASURING = { droppable: { strategy: MeasuringStrategy.Always } } // Animates keyboard moves too.

type StripListProps = {
  /** In their default order. */
  ids: readonly string[]
  labelOf: (id: string) => string
  order: StripOrder
  label?: string
  className: string
  onSaid: (message: string) => void
  children: (id: string, attributes: EntryAttributes) => ReactNode
}

/** A list that can be reordered by dragging, or with Alt and the arrow keys. */
export function StripList({ ids, labelOf, order, label, className, onSaid, children }: StripListProps) {
  const shown = order.arrange(ids)
  const listRef = useRef<HTMLUListElement>(null)
  // Carries the moved id from the key handler to the layout effect after the next render. Being a
  // ref, it causes no render itself.
  const movedByKey = useRef<string | null>(null)
  const sensors = useSensors(useSensor(PointerSensor, { activationConstraint: { distance: DRAG_STARTS_AFTER_PX } }))

  // Moving an entry in the DOM drops its focus.
  useLayoutEffect(() => {
    // The effect has no dependencies and runs after every render, so this check keeps it from
    // taking the focus at other times.
    if (movedByKey.current === null) return
    // The list has one child per shown id in the same order, so the id's index finds its element.
    const entry = listRef.current?.children[shown.indexOf(movedByKey.current)]
    entry?.querySelector('button')?.focus()
    movedByKey.current = null
  })

  function onKeyDown(event: KeyboardEvent, id: string) {
    // Arrows without Alt pass through and keep their usual effect, such as scrolling.
    if (!event.altKey || (event.key !== 'ArrowUp' && event.key !== 'ArrowDown')) return
    event.preventDefault()
    // In a list of three, Alt+Down on index 1 gives target 2, announced as 3 of 3. On index 2 it
    // gives 3, which is out of range and ignored.
    const target = shown.indexOf(id) + (event.key === 'ArrowUp' ? -1 : 1)
    if (target < 0 || target >= shown.length) return
    // Set only after the range check, so a key press that moves nothing leaves no focus request
    // behind.
    movedByKey.current = id
    order.move(shown, id, target)
    onSaid(STRIP_COPY.moved(labelOf(id), target + 1, shown.length))
  }

  function onDragEnd({ active, over }: DragEndEvent) {
    // over is null when there is no drop target. Dropping 'a' on 'c' in a, b, c gives target 2,
    // counted in the list before the move, and the result is b, c, a.
    if (over && over.id !== active.id) order.move(shown, String(active.id), shown.indexOf(String(over.id)))
  }

  return (
    <DndContext
      sensors={sensors}
      modifiers={[onlyUpAndDown]}
      collisionDetection={closestCenter}
      measuring={MEASURING}
      onDragEnd={onDragEnd}
      accessibility={{
        container: document.body,
        announcements: announcementsOf(shown, labelOf),
        screenReaderInstructions: { draggable: STRIP_COPY.keyboardHelp },
      }}
    >
      <SortableContext items={[...shown]} strategy={verticalListSortingStrategy}>
        <ul ref={listRef} aria-label={label} className={className}>
          {shown.map((id) => (
            <StripEntry key={id} id={id} onKeyDown={(event) => onKeyDown(event, id)}>
              {(attributes) => children(id, attributes)}
            </StripEntry>
          ))}
        </ul>
      </SortableContext>
    </DndContext>
  )
}

/**
 * Built anew on each render, so the places always refer to the list now on screen.
 */
function announcementsOf(shown: readonly string[], labelOf: (id: string) => string): Announcements {
  const placeOf = (id: string | number) => shown.indexOf(String(id)) + 1
  const notMoved = (id: string | number) => STRIP_COPY.notMoved(labelOf(String(id)))
  return {
    onDragStart: ({ active }) => STRIP_COPY.pickedUp(labelOf(String(active.id))),
    onDragOver({ active, over }) {
      // Returning nothing keeps dnd-kit silent while the entry is over its own place.
      if (!over || over.id === active.id) return
      return STRIP_COPY.over(labelOf(String(active.id)), placeOf(over.id), shown.length)
    },
    onDragEnd({ active, over }) {
      // The same test as in the list's onDragEnd, so a move is announced just when one is asked
      // for. Both must change together.
      if (!over || over.id === active.id) return notMoved(active.id)
      return STRIP_COPY.moved(labelOf(String(active.id)), placeOf(over.id), shown.length)
    },
    onDragCancel: ({ active }) => notMoved(active.id),
  }
}
