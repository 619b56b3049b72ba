import {
  type Announcements,
  type CollisionDetection,
  DndContext,
  type DragEndEvent,
  DragOverlay,
  PointerSensor,
  useSensor,
  useSensors,
} from '@dnd-kit/core'
import { type ReactNode, useState } from 'react'
import { OverlayLayer } from '../../shared/overlays/overlay-layer'
import { ownPlace } from '../screen/placed-scope'
import { Mark } from '../structure/place-marks'
import { dropOf, sendDrop } from './row-drop'
import { rowAt } from './task-drop'
import type { TreeItem } from './tree-model'

/** Each row carries its key under this name. */
export const ROW_KEY_ATTRIBUTE = 'data-tree-key'

/** A press that moves less stays a click. */
const POINTER_OPTIONS = { activationConstraint: { distance: 5 } }

// Only a pointer drags, and the library's own announcements would read out ids.
const silent = () => undefined
const NO_ANNOUNCEMENTS: Announcements = {
  onDragStart: silent,
  onDragOver: silent,
  onDragEnd: silent,
  onDragCancel: silent,
}
const ACCESSIBILITY = {
  announcements: NO_ANNOUNCEMENTS,
  screenReaderInstructions: { draggable: '' },
  container: document.body, // For its live region, which is no child for a tree.
}

type TreeDragProps = {
  readonly items: ReadonlyMap<string, TreeItem>
  /** The row on which a drop would do something now. */
  readonly onTarget: (key: string | null) => void
  readonly onMoved: (failure: string | null) => void
  readonly children: ReactNode
}

/** Lets the rows inside be dragged onto each other. Nothing moves until the tree is read again. */
export function TreeDrag({ items, onTarget, onMoved, children }: TreeDragProps) {
  const sensors = useSensors(useSensor(PointerSensor, POINTER_OPTIONS))
  const [draggedKey, setDraggedKey] = useState<string | null>(null)
  const dragged = draggedKey === null ? undefined : items.get(draggedKey)

  function targetOf({ active, collisions }: DragEndEvent) {
    const key = String(collisions?.[0]?.id)
    const [from, over] = [items.get(String(active.id)), items.get(key)]
    const drop = from && over && dropOf(from, over)
    return drop ? { key, drop } : null
  }
  function finish() {
    setDraggedKey(null)
    onTarget(null)
  }

  return (
    <DndContext
      sensors={sensors}
      accessibility={ACCESSIBILITY}
      collisionDetection={rowUnderPointer}
      onDragStart={({ active }) => setDraggedKey(String(active.id))}
      onDragMove={(event) => onTarget(targetOf(event)?.key ?? null)}
      onDragCancel={finish}
      onDragEnd={(event) => {
        finish()
        const target = targetOf(event)
        if (target) void sendDrop(target.drop).then(onMoved)
      }}
    >
      {children}
      <OverlayLayer>
        <DragOverlay dropAnimation={null} className="pointer-events-none">
          {dragged && (
            // Set off from the pointer, so that it doesn't cover the row that it would drop on.
            <div
              aria-hidden
              className="flex h-8 w-fit max-w-full translate-x-24 translate-y-7 items-center gap-2 rounded-control border border-border bg-elevated px-2.5 shadow-float"
            >
              <Mark placed={dragged} />
              <span className="truncate">{ownPlace(dragged).name}</span>
            </div>
          )}
        </DragOverlay>
      </OverlayLayer>
    </DndContext>
  )
}

/** Asks the page instead of registering droppables, each of which would be measured and rendered during a drag. */
const rowUnderPointer: CollisionDetection = ({ pointerCoordinates }) => {
  const id = pointerCoordinates && rowAt(pointerCoordinates, ROW_KEY_ATTRIBUTE)?.getAttribute(ROW_KEY_ATTRIBUTE)
  return id ? [{ id }] : []
}
