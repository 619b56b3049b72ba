/*
 * Renders one task as a board card, split into a wrapper that the drag kit moves and a memoised
 * inner card with the title, select box, menu and drag handle. The wrapper holds the renaming
 * state, because an open name box has to switch dragging off, and it shows a failed change under
 * the card. Clicks and keys bubble to the inner card's root, which opens the task, extends the
 * selection or passes the key to the drag and the menu. Changes to the task leave through the
 * callbacks in `can`.
 */
import { type KeyboardEvent, type MouseEvent, memo, useState } from 'react'
import type { Task } from '../../../../bridge/tasks/task'
import { IconButton } from '../../../shared/controls/icon-button'
import { RetryButton } from '../../../shared/controls/retry-button'
import { cx } from '../../../shared/cx'
import { useFocusFollows } from '../../../shared/focus/use-focus-follows'
import { TaskIcon } from '../../common/task-icon'
import { TASKS_COPY } from '../../common/tasks-copy'
import type { TaskViewActions } from '../../data/use-view-actions'
import { BOARD_DRAG_COPY } from '../../drag/drag-copy'
import { useFocusLater } from '../../pickers/use-focus-later'
import { dragHandleLabel } from '../row-copy'
import { TaskSelectBox } from '../task-select-box'
import { TaskTitleInput } from '../task-title-input'
import { useHold } from '../use-hold'
import { useTaskMenu } from '../use-task-menu'
import { type CardDrag, useBoardCardDrag } from './board-drag'
import { CARD_CLASS, CardFace, type CardLook, CardTitle } from './card-face'

/** It sits on the card's edge, so that it takes no room from the title and covers none of it. */
const TOOLS_CLASS =
  'absolute -top-3 right-1.5 z-1 flex rounded-control border border-border bg-elevated shadow-card [&_button]:size-6 [&_button]:min-h-0! [&_button]:min-w-0! [&_button]:-outline-offset-2'

/** What every card of a board can do. Keep its identity, or every card renders again. */
export type CardActions = {
  readonly actions: TaskViewActions
  readonly onOpen: (taskId: string) => void
  /** Hears when this card's menu or name box opens, and when it has closed. */
  readonly onHold: (taskId: string, isHeld: boolean) => void
  readonly onToggle: (taskId: string) => void
}

type BoardCardProps = {
  readonly task: Task
  readonly look: CardLook
  readonly can: CardActions
  /** Why it can't be moved. */
  readonly fixed: string | null
  readonly selected: boolean
  /** Ticks the range of its column that ends at this card. */
  readonly onExtend: (taskId: string) => void
}

/** This part renders whenever a drag finds another target. The card inside doesn't. */
export const BoardCard = memo(function BoardCard(props: BoardCardProps) {
  const { task, can, fixed } = props
  const [isRenaming, setRenaming] = useState(false)
  // Dragging is off for a fixed card and while the name box is open, so that pressing in the box
  // can't pick the card up. The card remains a place to drop others.
  const { setNodeRef, style, isDragging, drag } = useBoardCardDrag(task.id, fixed !== null || isRenaming)
  // The selector finds the drag handle, which gets `aria-roledescription` from the kit's
  // attributes. A fixed card renders no handle and so has no match.
  useFocusFollows(task.id, '[aria-roledescription]')
  // Failures are kept by task id. With a retry the message takes a full row and the buttons wrap
  // below it; without one it shares its row with the dismiss button.
  const failure = can.actions.failures.get(task.id)
  return (
    // The gap between cards is padding, so that the kit knows it without measuring neighbours that aren't rendered.
    <div
      ref={setNodeRef}
      style={style}
      className={cx('pb-2 motion-reduce:transition-none!', isDragging && 'opacity-40')}
    >
      <Card {...props} drag={drag} isRenaming={isRenaming} setRenaming={setRenaming} />
      {failure && (
        <div role="alert" className="tone-red mt-1 flex flex-wrap items-center justify-end gap-1 rounded-control p-1.5">
          <p className={cx('px-1 type-caption', failure.canRetry ? 'w-full' : 'w-0 grow')}>{failure.message}</p>
          {failure.canRetry && <RetryButton size="small" onClick={() => can.actions.onRetry(task.id)} />}
          <IconButton label={TASKS_COPY.dismiss} size="icon-small" onClick={() => can.actions.onDismiss(task.id)}>
            <TaskIcon name="close" />
          </IconButton>
        </div>
      )}
    </div>
  )
})

/**
 * `isRenaming` lives in the wrapper, which needs it for the drag, and is handed down together with
 * its setter.
 */
type CardProps = BoardCardProps & {
  readonly drag: CardDrag
  readonly isRenaming: boolean
  readonly setRenaming: (isRenaming: boolean) => void
}

/**
 * The memo holds while a card is shifted aside because `drag` is memoised, `setRenaming` comes
 * from `useState`, and the transform stays on the wrapper. A new object or function in these props
 * would undo it.
 */
const Card = memo(function Card({
  task,
  look,
  can,
  fixed,
  selected,
  onExtend,
  drag,
  isRenaming,
  setRenaming,
}: CardProps) {
  const { ref, focusLater } = useFocusLater()
  // The fallback serves labels only. The name box gets the raw `task.title`, or the placeholder
  // could be saved as a name.
  const title = task.title || BOARD_DRAG_COPY.untitled
  const open = () => can.onOpen(task.id)
  const select = { on: selected, toggle: () => can.onToggle(task.id), extend: () => onExtend(task.id) }
  const menu = useTaskMenu({ task, actions: can.actions, onOpen: open, onRename: () => setRenaming(true) })
  // Menu and name box make one flag, so the card counts as held until neither is open.
  useHold(menu.isOpen || isRenaming, (isHeld) => can.onHold(task.id, isHeld))

  // The title button has no handler of its own, so its click, also one made by Enter, bubbles up
  // to here. While renaming, clicks in the name box arrive too and must not open the task.
  function onClick({ shiftKey }: MouseEvent) {
    if (isRenaming) return
    if (shiftKey) select.extend()
    else open()
  }
  // This handler comes after the spread of `drag.listeners` on the root and replaces the kit's
  // `onKeyDown`, so it has to call that one itself, or keys would never reach the drag. The
  // listeners are undefined while dragging is disabled, hence the optional calls.
  function onKeyDown(event: KeyboardEvent) {
    drag.listeners?.onKeyDown?.(event)
    menu.ownerProps.onKeyDown(event)
  }
  // The title button isn't there until the next render, so focus has to be asked for later. Closed
  // by other means than a key, the box leaves the focus alone.
  function endRenaming(byKey: boolean) {
    setRenaming(false)
    if (byKey) focusLater('[data-task-title]')
  }

  const titleElement = isRenaming ? (
    <TaskTitleInput
      title={task.title}
      onSave={(next) => can.actions.onEdit(task.id, { title: next })}
      onClose={endRenaming}
      className="-mx-1.5 -my-1"
    />
  ) : (
    <>
      <TaskSelectBox title={title} select={select} className="absolute -top-2.5 -left-2.5" />
      {/* Its click is the card's. */}
      <button type="button" data-task-title className="rounded-tick">
        <CardTitle task={task} />
      </button>
    </>
  )

  // The `data-` attributes fall back to undefined rather than false, because React would write
  // `false` out as text and a selector for the bare attribute would still match.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: shortcuts for what the card's buttons do.
    <div
      ref={ref}
      data-task-id={task.id}
      data-selected={selected || undefined}
      data-fixed={fixed ? '' : undefined}
      data-tip={fixed ?? undefined}
      {...drag.listeners}
      onClick={onClick}
      onMouseDown={(event) => event.shiftKey && !isRenaming && event.preventDefault()} // Or a range would select text.
      onKeyDown={onKeyDown}
      onContextMenu={menu.ownerProps.onContextMenu}
      className={cx(
        CARD_CLASS,
        'touch-manipulation select-none shadow-card',
        selected ? 'border-accent ring-1 ring-accent' : 'border-border',
      )}
    >
      <div className="list-row rounded-[7px]">
        <CardFace task={task} look={look} title={titleElement} />
        <div data-row-actions className={cx(TOOLS_CLASS, isRenaming && 'hidden')}>
          {menu.more}
          {fixed ? <span className="sr-only">{fixed}</span> : <CardHandle title={title} handle={drag.handle} />}
        </div>
      </div>
    </div>
  )
})

/**
 * Takes the kit's attributes and activator ref, while the listeners sit on the card's root and get
 * the handle's events by bubbling. Its click is stopped, or using the handle would also open the
 * task.
 */
function CardHandle({ title, handle }: { title: string; handle: CardDrag['handle'] }) {
  return (
    <button
      type="button"
      aria-label={dragHandleLabel(title)}
      data-tip={BOARD_DRAG_COPY.handleHint}
      {...handle}
      onClick={(event) => event.stopPropagation()}
      className="grid cursor-grab place-items-center rounded-control text-secondary hover:bg-hover"
    >
      <TaskIcon name="grip" className="size-3.5" />
    </button>
  )
}
