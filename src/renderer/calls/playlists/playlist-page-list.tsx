/*
 * Shows a playlist's rows and turns drags, button presses and removals into calls to
 * usePlaylistOrder, which supplies the order that is rendered. A change goes through onDragEnd,
 * move or removeRow: these note in focusRequest where the focus belongs, then call the hook. When
 * saving or checking flips, a layout effect uses that note, first to park the focus on the list
 * and later to put it on a row's button. The note is set before the hook is called, so that the
 * effect finds it.
 */
import {
  type Announcements,
  closestCenter,
  DndContext,
  type DragEndEvent,
  KeyboardSensor,
  PointerSensor,
  type UniqueIdentifier,
  useSensor,
  useSensors,
} from '@dnd-kit/core'
import {
  SortableContext,
  sortableKeyboardCoordinates,
  useSortable,
  verticalListSortingStrategy,
} from '@dnd-kit/sortable'
import { CSS as DragCss } from '@dnd-kit/utilities'
import { ChevronDown, ChevronUp, GripVertical, type LucideIcon, X } from 'lucide-react'
import { type ComponentProps, type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { callDisplayTitle } from '../../../bridge/calls/call-display-title'
import type { PlaylistEntry } from '../../../bridge/calls/playlist'
import { IconButton } from '../../shared/controls/icon-button'
import { cx } from '../../shared/cx'
import { FormError } from '../../shared/fields/form-error'
import { keyboardStillIn } from '../../shared/focus/restore-focus'
import { StripIcon } from '../../shared/icons/strip-icon'
import { onlyUpAndDown } from '../../shared/layout/only-up-and-down'
import { CallCard } from '../library/items/call-card'
import {
  DRAG_COPY,
  moveDownLabel,
  moveUpLabel,
  PLAYLIST_PAGE_COPY,
  removeFromPlaylistLabel,
  reorderLabel,
} from './playlists-copy'
import { PlaylistsEmptyState } from './playlists-panel'
import { type PlaylistOrderOptions, usePlaylistOrder } from './use-playlist-order'

type Control = 'grip' | 'up' | 'down' | 'remove'
/**
 * Names the row by its id and not by its place, because the place changes with the move.
 */
type FocusRequest = { readonly itemId: string; readonly control: Control }

/**
 * The pointer has to travel 5 pixels before a drag starts, so a plain press on the grip moves
 * nothing. Both option objects live outside the component to stay the same between renders.
 */
const POINTER_OPTIONS = { activationConstraint: { distance: 5 } }
const KEYBOARD_OPTIONS = { coordinateGetter: sortableKeyboardCoordinates }
/** Takes the focus in place of a control that is disabled. */
const FALLBACK: Readonly<Record<Control, Control>> = { grip: 'remove', up: 'down', down: 'up', remove: 'grip' }

type PlaylistPageListProps = PlaylistOrderOptions & {
  readonly onSavingChange: (saving: boolean) => void
  readonly onOpenCall: (callId: string) => void
}

/** A playlist's calls, to reorder by dragging or with buttons, and to remove. */
export function PlaylistPageList({ onSavingChange, onOpenCall, ...options }: PlaylistPageListProps) {
  // What is left after the two callbacks goes to the hook. placeOf gives a row's index, and
  // onDragEnd treats a negative number as not found.
  const { order, saving, checking, alert, announcement, placeOf, moveTo, remove, withdraw } = usePlaylistOrder(options)
  const sensors = useSensors(useSensor(PointerSensor, POINTER_OPTIONS), useSensor(KeyboardSensor, KEYBOARD_OPTIONS))
  const rootRef = useRef<HTMLDivElement>(null)
  const focusRequest = useRef<FocusRequest | null>(null)
  const lastSaidOver = useRef<UniqueIdentifier | null>(null)

  // The page disables its back button by this. The cleanup reports false, so a list that unmounts
  // during a save doesn't leave the button disabled.
  useEffect(() => {
    onSavingChange(saving)
    return () => onSavingChange(false)
  }, [saving, onSavingChange])

  // The buttons are disabled while a change is out, so the focus waits on the list until they are back.
  useLayoutEffect(() => {
    const root = rootRef.current
    if (!focusRequest.current || !root) return
    // Focus on the root counts as lost, because that is where the saving branch parks it.
    const isLost = keyboardStillIn() || document.activeElement === root || document.activeElement?.matches(':disabled')
    if (saving) {
      // Without preventScroll the page could jump to the top of the list. The request is kept for
      // the run after the save.
      if (isLost) root.focus({ preventScroll: true })
      return
    }
    if (isLost) focusRowControl(root, focusRequest.current)
    if (!checking) focusRequest.current = null // The read after a lost answer may move the row once more.
  }, [saving, checking])

  // Three cases give a negative target and end in withdraw: no row under the drop, the row's own
  // place, and an id that placeOf doesn't find.
  function onDragEnd({ active, over }: DragEndEvent) {
    const target = over && over.id !== active.id ? placeOf(String(over.id)) : -1
    if (target < 0) return withdraw()
    focusRequest.current = { itemId: String(active.id), control: 'grip' }
    moveTo(String(active.id), target)
  }

  // Moving the row at index 2 up adds -1 to its place, so the target is 1. There is no range check
  // here: the row disables its up button at index 0 and its down button at the last index.
  function move(itemId: string, direction: -1 | 1) {
    focusRequest.current = { itemId, control: direction < 0 ? 'up' : 'down' }
    moveTo(itemId, placeOf(itemId) + direction)
  }

  function removeRow(itemId: string) {
    // Looks for the neighbour before the removal changes the order. Of A, B and C, removing B
    // picks C, and removing C picks B. A lone row names itself: once it is gone, focusRowControl
    // falls back to the empty state's heading, and if it is still there, its own button gets the
    // focus.
    const neighbour = order[placeOf(itemId) + 1] ?? order[placeOf(itemId) - 1]
    focusRequest.current = { itemId: neighbour?.itemId ?? itemId, control: 'remove' }
    remove(itemId)
  }

  return (
    <div ref={rootRef} tabIndex={-1} className="grid grid-cols-1 gap-4 outline-hidden">
      <h2 className="sr-only">{PLAYLIST_PAGE_COPY.callsLabel}</h2>
      <p aria-live="polite" aria-atomic className="sr-only">
        {announcement}
      </p>
      {alert && (
        <div className="sticky top-0 z-20 bg-page py-1">
          <FormError>{alert}</FormError>
        </div>
      )}
      {order.length === 0 ? (
        <PlaylistsEmptyState title={PLAYLIST_PAGE_COPY.emptyTitle} body={PLAYLIST_PAGE_COPY.emptyBody} />
      ) : (
        <DndContext
          sensors={sensors}
          modifiers={[onlyUpAndDown]}
          collisionDetection={closestCenter}
          onDragEnd={onDragEnd}
          onDragCancel={withdraw}
          accessibility={{ container: document.body, announcements: dragAnnouncements(order, lastSaidOver) }}
        >
          <SortableContext items={order.map(({ itemId }) => itemId)} strategy={verticalListSortingStrategy}>
            <ol
              aria-label={PLAYLIST_PAGE_COPY.callsLabel}
              aria-busy={saving}
              className="grid max-w-200 grid-cols-1 gap-3"
            >
              {order.map((row, index) => (
                <PlaylistRow
                  key={row.itemId}
                  {...{ row, index, onOpenCall }}
                  total={order.length}
                  busy={saving}
                  onMove={(direction) => move(row.itemId, direction)}
                  onRemove={() => removeRow(row.itemId)}
                />
              ))}
            </ol>
          </SortableContext>
        </DndContext>
      )}
    </div>
  )
}

/** Tools show on hover and on focus, inside the row. */
const ROW_TOOL_CLASS =
  'not-pointer-coarse:not-group-hover/row:not-group-focus-within/row:opacity-0 transition-opacity duration-80'

type PlaylistRowProps = {
  readonly row: PlaylistEntry
  readonly index: number
  readonly total: number
  readonly busy: boolean
  readonly onMove: (direction: -1 | 1) => void
  readonly onRemove: () => void
  readonly onOpenCall: (callId: string) => void
}

function PlaylistRow({ row, index, total, busy, onMove, onRemove, onOpenCall }: PlaylistRowProps) {
  const sortable = useSortable({ id: row.itemId, disabled: busy })
  const title = callDisplayTitle(row.call)
  // The drag listeners sit on the grip alone, so a press on the card can open the call. Translate
  // leaves out scaling, which would stretch rows of unequal height.
  return (
    <li
      ref={sortable.setNodeRef}
      data-item-id={row.itemId}
      style={{ transform: DragCss.Translate.toString(sortable.transform), transition: sortable.transition }}
      className={cx('group/row relative flex items-center', sortable.isDragging && 'z-10 opacity-60')}
    >
      <RowButton
        ref={sortable.setActivatorNodeRef}
        {...sortable.attributes}
        {...sortable.listeners}
        control="grip"
        icon={GripVertical}
        label={reorderLabel(title)}
        disabled={busy}
        className={cx(ROW_TOOL_CLASS, 'absolute left-1 z-10 cursor-grab touch-none bg-surface')}
      />
      <div className="min-w-0 flex-1">
        <CallCard item={row.call} showRecorder={false} onOpen={onOpenCall} sideways />
      </div>
      <div className={cx(ROW_TOOL_CLASS, 'absolute right-1 z-10 grid rounded-control bg-surface')}>
        <RowButton
          control="up"
          icon={ChevronUp}
          label={moveUpLabel(title)}
          disabled={busy || index === 0}
          onClick={() => onMove(-1)}
        />
        <RowButton
          control="down"
          icon={ChevronDown}
          label={moveDownLabel(title)}
          disabled={busy || index === total - 1}
          onClick={() => onMove(1)}
        />
        <RowButton
          control="remove"
          icon={X}
          label={removeFromPlaylistLabel(title)}
          disabled={busy}
          onClick={onRemove}
        />
      </div>
    </li>
  )
}

type RowButtonProps = ComponentProps<typeof IconButton> & { readonly control: Control; readonly icon: LucideIcon }

/**
 * The remaining props are spread last, so the grip's ref, listeners and attributes reach
 * IconButton.
 */
function RowButton({ control, icon, ...button }: RowButtonProps) {
  return (
    <IconButton size="icon-small" data-control={control} {...button}>
      <StripIcon icon={icon} className={cx('size-4', control === 'remove' && 'text-destructive')} />
    </IconButton>
  )
}

function focusRowControl(root: HTMLElement, { itemId, control }: FocusRequest) {
  // CSS here is the browser's global, which is why the drag helper is imported as DragCss.
  // Escaping keeps an id with quotes in it from breaking the selector.
  const row = root.querySelector(`[data-item-id="${CSS.escape(itemId)}"]`)
  // After a move to the top the up button is disabled, so FALLBACK gives down. If the row is
  // missing, both lookups give undefined and the empty state's heading is tried; without one the
  // focus stays where it is.
  const enabled = (name: Control) => row?.querySelector<HTMLElement>(`[data-control="${name}"]:enabled`)
  ;(enabled(control) ?? enabled(FALLBACK[control]) ?? root.querySelector<HTMLElement>('[data-empty-heading]'))?.focus()
}

/** A finished move isn't announced here: the list does that, as it does for the buttons. */
function dragAnnouncements(
  order: readonly PlaylistEntry[],
  lastSaidOver: RefObject<UniqueIdentifier | null>,
): Announcements {
  const placeOf = (id: UniqueIdentifier) => order.findIndex(({ itemId }) => itemId === id)
  function titleOf(id: UniqueIdentifier) {
    const row = order[placeOf(id)]
    return row ? callDisplayTitle(row.call) : ''
  }
  return {
    onDragStart({ active }) {
      // A drag starts over its own row, so noting that id keeps the position from being read out
      // right after the pick-up.
      lastSaidOver.current = active.id
      return DRAG_COPY.pickedUp(titleOf(active.id))
    },
    onDragOver({ active, over }) {
      // Says nothing off the list or over the row that was said last. Over index 2 of 5 rows it
      // says position 3 of 5.
      if (!over || over.id === lastSaidOver.current || placeOf(over.id) < 0) return
      lastSaidOver.current = over.id
      return DRAG_COPY.over(titleOf(active.id), placeOf(over.id) + 1, order.length)
    },
    // Tests for a missing target and for the row's own place, as the list's onDragEnd does before
    // it withdraws.
    onDragEnd: ({ active, over }) => (!over || over.id === active.id ? DRAG_COPY.notMoved(titleOf(active.id)) : ''),
    onDragCancel: ({ active }) => DRAG_COPY.notMoved(titleOf(active.id)),
  }
}
