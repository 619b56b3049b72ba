/*
 * Draws an Overview's cards in a sortable grid, with the button and dialog that add one.
 * `useOverviewCards` owns the cards and their saving; the canvas turns drags, menu choices and
 * dialog picks into calls of its actions. Pointer and keyboard drags both end in `onDragEnd`,
 * which compares places by the distance of centres. The figures in `data` are read from the props
 * on each render, while the cards are taken from theirs once.
 */
import { type Announcements, closestCenter, DndContext, type KeyboardCoordinateGetter } from '@dnd-kit/core'
import { rectSortingStrategy, SortableContext } from '@dnd-kit/sortable'
import { Plus } from 'lucide-react'
import { useRef, useState } from 'react'
import { AUTO_SCROLL, revealTarget, useDragSensors } from '../../../renderer/shared/drag/use-drag-sensors'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { AddWidgetModal } from './add-widget-modal'
import { CARD_DRAG_COPY, OVERVIEW_COPY } from './overview-copy'
import type { OverviewCard, OverviewData } from './overview-read'
import { type OverviewPlace, useOverviewCards } from './use-overview-cards'
import { AtAGlanceWidget } from './widgets/at-a-glance-widget'
import { ListsWidget } from './widgets/lists-widget'
import { WorkloadWidget } from './widgets/workload-widget'

/**
 * Steps go through the order of the cards, not across the grid: with two columns, ArrowDown on the
 * first card goes to the one on its right.
 */
const KEY_STEPS: Readonly<Partial<Record<string, number>>> = {
  ArrowUp: -1,
  ArrowLeft: -1,
  ArrowDown: 1,
  ArrowRight: 1,
}

export type OverviewCanvasProps = {
  readonly scope: OverviewPlace
  readonly initialCards: readonly OverviewCard[]
  readonly data: OverviewData
  readonly canCreateList: boolean
  /** New lists go into this folder. */
  readonly createListFolderId?: string
  readonly createListFolderName?: string
  /** A list was created, or may have been. */
  readonly onListsChanged?: () => void
}

/** The cards that a person has chosen and arranged to see how a space or a folder stands. */
export function OverviewCanvas({ scope, initialCards, data, ...listProps }: OverviewCanvasProps) {
  // `initialCards` is the first state of the hook and isn't looked at again, so to show another
  // Overview's cards this component has to be mounted anew, for example with a `key`.
  const { cards, add, configure, remove, move } = useOverviewCards(scope, initialCards)
  const [isAdding, setAdding] = useState(false)
  const ids = cards.map(({ id }) => id)

  /** The card whose place a keyboard drag has reached. */
  const keyTarget = useRef<string | null>(null)
  // Counts from the place last reached, since `ids` keeps its order until the drop. With cards a,
  // b, c and a picked up, the first ArrowDown goes from index 0 to b and the second from 1 to c. A
  // third finds nothing at index 3 and leaves the card where it is.
  const step: KeyboardCoordinateGetter = (event, { active, context }) => {
    const by = KEY_STEPS[event.code]
    if (!by) return
    event.preventDefault()
    const nextId = ids[ids.indexOf(keyTarget.current ?? String(active)) + by]
    const box = nextId === undefined ? undefined : revealTarget(context, nextId)
    const own = context.collisionRect
    if (nextId === undefined || !box || !own) return
    // Set once the target's box is known, so a step that couldn't be made doesn't count.
    keyTarget.current = nextId
    // Centre on centre, since cards differ in size.
    return { x: box.left + (box.width - own.width) / 2, y: box.top + (box.height - own.height) / 2 }
  }
  const { sensors } = useDragSensors(step)

  function widgetOf({ id, cardType, config }: OverviewCard) {
    const card = {
      cardId: id,
      config,
      onConfigChange: (next: OverviewCard['config']) => configure(id, next),
      onDelete: () => void remove(id),
    }
    // `cardType` is any string the server sends, so the default case draws whatever the first two
    // don't match, not just "workload".
    switch (cardType) {
      case 'at_a_glance':
        return <AtAGlanceWidget key={id} {...card} stats={data.glanceStats} />
      case 'lists':
        return <ListsWidget key={id} {...card} {...listProps} scope={scope} rows={data.lists} />
      default:
        return <WorkloadWidget key={id} cardId={id} data={data.workload} onDelete={card.onDelete} />
    }
  }

  return (
    <div className="grid grid-cols-1 gap-4 px-4 py-6 sm:px-8">
      <DndContext
        sensors={sensors}
        collisionDetection={closestCenter}
        autoScroll={AUTO_SCROLL}
        onDragStart={() => {
          // Otherwise the first arrow key would count from where the previous drag ended.
          keyTarget.current = null
        }}
        onDragEnd={({ active, collisions }) => {
          // `closestCenter` sorts by distance, so the first collision is the nearest card. That
          // can be the dragged card itself, and then there is nothing to save.
          const target = collisions?.[0]?.id
          if (target !== undefined && target !== active.id) void move(String(active.id), String(target))
        }}
        accessibility={{
          container: document.body,
          announcements: announcementsFor(ids),
          screenReaderInstructions: { draggable: CARD_DRAG_COPY.instructions },
        }}
      >
        <SortableContext items={ids} strategy={rectSortingStrategy}>
          {cards.length > 0 && <div className="grid grid-cols-1 gap-4 md:grid-cols-2">{cards.map(widgetOf)}</div>}
        </SortableContext>
      </DndContext>
      <FoundationButton aria-haspopup="dialog" onClick={() => setAdding(true)} className="w-full">
        <StripIcon icon={Plus} size={16} />
        {OVERVIEW_COPY.addCard}
      </FoundationButton>
      <AddWidgetModal
        open={isAdding}
        onClose={() => setAdding(false)}
        onPick={(type) => {
          // The dialog closes without waiting for the server. The card appears when the answer
          // brings its id.
          setAdding(false)
          void add(type)
        }}
      />
    </div>
  )
}

/**
 * Titles are read from the page when they are spoken, from the element that carries the card's id,
 * because the cards' data holds none. Places are said from 1: over the second of three cards,
 * index 1 becomes "card 2 of 3".
 */
function announcementsFor(ids: readonly string[]): Announcements {
  const titleOf = (id: string | number) =>
    document.querySelector(`[data-card-id="${id}"]`)?.getAttribute('aria-label') ?? ''
  return {
    onDragStart: ({ active }) => CARD_DRAG_COPY.pickedUp(titleOf(active.id)),
    onDragOver: ({ active, over }) =>
      over ? CARD_DRAG_COPY.over(titleOf(active.id), ids.indexOf(String(over.id)) + 1, ids.length) : undefined,
    onDragEnd: ({ active }) => CARD_DRAG_COPY.dropped(titleOf(active.id)),
    onDragCancel: ({ active }) => CARD_DRAG_COPY.cancelled(titleOf(active.id)),
  }
}
