/*
 * Renders the cards of one column as a sortable, virtualised list. Tasks become keyed items, the
 * virtual list picks those to render and gives the padding that stands in for the others, and each
 * rendered task becomes a `BoardCard`. Two local hooks look after the first appearance of the
 * cards and the keyboard focus when a card goes away. Both rely on the wrapper around each card:
 * its index sets the delay, and its `data-item-key` identifies the card after it has left the
 * page.
 */
import { SortableContext, verticalListSortingStrategy } from '@dnd-kit/sortable'
import { type KeyboardEvent, useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import type { Task } from '../../../../bridge/tasks/task'
import { cx } from '../../../shared/cx'
import { keyboardStillIn } from '../../../shared/focus/restore-focus'
import { useVirtualItems } from '../../../shared/layout/use-virtual-items'
import { useLatest } from '../../../shared/use-latest'
import { BOARD_DRAG_COPY } from '../../drag/drag-copy'
import type { TaskSelection } from '../../selection/use-task-selection'
import { BoardCard, type CardActions } from './board-card'
import { BOARD_CARD_COPY } from './board-copy'
import type { CardLook } from './card-face'
import { cardDragId } from './use-board-drag-sensors'

const CARD_ESTIMATE_PX = 88
const OVERSCAN = 4
/**
 * The card at index 3 starts after 90 ms and the last one to animate, at index 9, after 270 ms.
 * With the 240 ms transition that one ends at 510 ms, inside the 700 ms after which the class is
 * dropped.
 */
const ARRIVAL = { cards: 10, apartMs: 30, overAfterMs: 700 }
const ARRIVAL_CLASS = 'transition duration-240 ease-settle starting:opacity-0 motion-safe:starting:translate-y-1.5'

/**
 * Defined outside the component, so the hook gets the same function on each render.
 */
const sizeOf = () => CARD_ESTIMATE_PX

/** What a board gives all of its columns for their cards. */
export type BoardCards = {
  readonly look: CardLook
  readonly can: CardActions
  readonly selection: TaskSelection
  /** The card that stays rendered wherever the board is scrolled to. */
  readonly heldId: string | null
}

type BoardColumnCardsProps = { readonly dropId: string; readonly tasks: readonly Task[]; readonly cards: BoardCards }

/** One column's cards as a sortable group. Only those near the viewport are rendered. */
export function BoardColumnCards({ dropId, tasks, cards: { look, can, selection, heldId } }: BoardColumnCardsProps) {
  const items = useMemo(() => tasks.map((task) => ({ key: task.id, task })), [tasks])
  // Holds the ids of all tasks, not just the rendered ones, so that the kit knows the full order
  // of the column.
  const dragIds = useMemo(() => tasks.map(({ id }) => cardDragId(id)), [tasks])
  const { listProps, measure, rendered, before, after } = useVirtualItems({
    items,
    sizeOf,
    heldKey: heldId,
    overscan: OVERSCAN,
  })
  // Lets `onExtend` read the present order and selection when it is called. If it depended on them
  // directly, each change of the selection would give it a new identity and render the memoised
  // cards again.
  const latest = useLatest({ items, selection })
  const onExtend = useCallback(
    (taskId: string) => {
      const order = latest.current.items.map(({ key }) => key)
      latest.current.selection.extend(taskId, order)
    },
    [latest],
  )
  const onKeyDownCapture = useFocusAfterRemoval()
  const isArriving = useIsArriving()
  // With the status on the cards the columns stand for lists, where cards can't be dragged. A task
  // that can't be edited shows its own reason instead of this one.
  const cannotDrag = look.showStatus ? BOARD_CARD_COPY.listMoveOff : null

  return (
    <SortableContext id={dropId} items={dragIds} strategy={verticalListSortingStrategy}>
      <div {...listProps} onKeyDownCapture={onKeyDownCapture} style={{ paddingTop: before, paddingBottom: after }}>
        {rendered.map(({ item: { key, task }, index, gap }) => {
          // Once the arrival is over, cards that scroll into view appear without delay or fade.
          const arrives = isArriving && index < ARRIVAL.cards
          return (
            <div
              key={key}
              ref={measure}
              data-index={index}
              data-item-key={key}
              style={{ marginTop: gap, transitionDelay: arrives ? `${index * ARRIVAL.apartMs}ms` : undefined }}
              className={cx(arrives && ARRIVAL_CLASS)}
            >
              <BoardCard
                {...{ task, look, can, onExtend }}
                fixed={task.canEdit ? cannotDrag : BOARD_DRAG_COPY.cannotMove}
                selected={selection.has(key)}
              />
            </div>
          )
        })}
      </div>
    </SortableContext>
  )
}

/** True for the moment in which a column is first seen. */
function useIsArriving(): boolean {
  const [isArriving, setArriving] = useState(true)
  // The timer starts on mount and isn't renewed, so tasks that load later don't play the entrance
  // again.
  useEffect(() => {
    const timer = setTimeout(() => setArriving(false), ARRIVAL.overAfterMs)
    return () => clearTimeout(timer)
  }, [])
  return isArriving
}

/**
 * When the card on which a key was last pressed goes, as after a delete, a neighbour takes the focus. One that has only
 * moved to another column keeps it.
 */
function useFocusAfterRemoval() {
  // The heirs are noted at the key press, because an element that has been removed no longer has
  // siblings to ask.
  const last = useRef<{ readonly card: Element; readonly heirs: readonly (Element | null)[] } | null>(null)
  // Has no dependency list, since any render may be the one that removes the card. As a layout
  // effect it moves the focus before the browser paints.
  useLayoutEffect(() => {
    if (!last.current || last.current.card.isConnected) return
    const key = last.current.card.getAttribute('data-item-key')
    // A card with the same key elsewhere is the one that moved, and it goes before the heirs.
    // `JSON.stringify` puts the key in quotes for the selector.
    const moved = document.querySelector(`[data-item-key=${JSON.stringify(key)}]`)
    const heir = moved ?? last.current.heirs.find((element) => element?.isConnected)
    // Cleared before focusing, so one removal moves the focus once at most.
    last.current = null
    if (keyboardStillIn())
      heir?.querySelector<HTMLElement>('[data-task-title], [data-add-card]')?.focus({ preventScroll: true })
  })
  // Heirs are tried in this order: next card, previous card, then the whole section, where the
  // first title or else the add button is found.
  return ({ target }: KeyboardEvent) => {
    const card = target instanceof Element && target.closest('[data-item-key]')
    if (card)
      last.current = { card, heirs: [card.nextElementSibling, card.previousElementSibling, card.closest('section')] }
  }
}
