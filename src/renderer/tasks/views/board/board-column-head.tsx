/*
 * Draws the head of a column: its name and count, the actions menu, and a grip that moves the
 * column sideways. The row and the name are separate parts, so that columns without a menu or grip
 * can use them as well. Renaming is local state that swaps the name for a text box, while moves
 * and edits go out through `head`. The grip turns pointer and arrow key input into `carry` and
 * `step` calls, and `head.landing` comes back to show where a column would land.
 */
import { type KeyboardEvent, type PointerEvent, type ReactNode, useRef, useState } from 'react'
import type { BoardColumn } from '../../../../bridge/tasks/task-view'
import { buttonClass } from '../../../shared/controls/button-class'
import { cx } from '../../../shared/cx'
import { DRAG_START_PX } from '../../../shared/drag/use-drag-sensors'
import { TaskIcon } from '../../common/task-icon'
import { CutText } from '../../pickers/picker-list'
import { TaskMenuButton, type TaskMenuItem } from '../../pickers/task-menu-button'
import { useFocusLater } from '../../pickers/use-focus-later'
import { ToneDot } from '../../pickers/value-marks'
import { STATUS_EDIT_COPY } from '../../statuses/status-copy'
import { StatusNameBox } from '../../statuses/status-name-box'
import type { ColumnHead } from './use-board-columns'

/** It stays at the top while the cards scroll under it. */
export function HeadRow({ children }: { children: ReactNode }) {
  // The outer layer has the page's colour, so cards scrolling beneath don't show through at the
  // rounded corners. `--column-ground` is inherited from the column's frame.
  return (
    <div className="sticky top-0 z-2 bg-page">
      <div className="group/head flex h-10 items-center gap-1.5 rounded-t-menu bg-(--column-ground) pr-1.5 pl-1">
        {children}
      </div>
    </div>
  )
}

/**
 * The explicit space keeps the name and the number apart in the heading's text; the gap on screen
 * comes from the layout. The auto margin pushes whatever follows to the right edge.
 */
export function HeadName({ name, count }: { name: string; count: number }) {
  return (
    <h2 className="mr-auto flex min-w-0 items-baseline gap-2">
      <CutText className="font-semibold">{name}</CutText>{' '}
      <span className="text-secondary tabular-nums type-caption">{count}</span>
    </h2>
  )
}

export function BoardColumnHead({ column: { status, total }, head }: { column: BoardColumn; head: ColumnHead }) {
  const [isRenaming, setRenaming] = useState(false)
  const { ref, focusLater } = useFocusLater()
  // One reason switches off renaming and adding in the menu and also removes the grip. Null
  // becomes undefined, which is how the menu items say that nothing stands in the way.
  const off = head.off ?? undefined

  // After a key, focus goes to the menu button from which renaming began, since the name box is
  // about to disappear.
  function endRenaming(byKey: boolean) {
    setRenaming(false)
    if (byKey) focusLater('[aria-haspopup]')
  }

  // biome-ignore format: one item per line
  const items: TaskMenuItem[] = [
    { key: 'rename', icon: 'pencil', label: STATUS_EDIT_COPY.renameSection, run: () => setRenaming(true), off },
    { key: 'add', icon: 'plus', label: STATUS_EDIT_COPY.addSectionMenu, run: head.addSection, off },
    { key: 'expand', icon: 'expand', label: STATUS_EDIT_COPY.expandCollapse, off: STATUS_EDIT_COPY.expandDisabled, ruleAbove: true },
    { key: 'hide-empty', icon: 'eyeOff', label: STATUS_EDIT_COPY.hideEmptyColumns, run: head.hideEmpty, off: total > 0 ? STATUS_EDIT_COPY.hideEmptyDisabled : undefined },
    { key: 'rule', icon: 'bell', label: STATUS_EDIT_COPY.addRule, off: STATUS_EDIT_COPY.addRuleDisabled },
    { key: 'delete', icon: 'trash', label: STATUS_EDIT_COPY.deleteSection, off: STATUS_EDIT_COPY.deleteDisabled, ruleAbove: true },
  ]

  // The landing bar stands 7px outside the column's edge, on the left for `before` and otherwise
  // on the right. A column without a grip gets a spacer of the same width, so that the names line
  // up.
  return (
    <HeadRow>
      {head.landing && (
        <div
          className={cx(
            'absolute top-0 h-10 w-0.5 rounded-full bg-accent',
            head.landing === 'before' ? '-left-1.75' : '-right-1.75',
          )}
        />
      )}
      {off ? <span className="-mr-1 w-3.5 shrink-0" /> : <ColumnGrip label={status.label} head={head} />}
      <ToneDot tone={status.tone} />
      {isRenaming ? (
        <StatusNameBox
          initial={status.label}
          label={STATUS_EDIT_COPY.statusName}
          onSave={head.rename}
          onClose={endRenaming}
        />
      ) : (
        <HeadName name={status.label} count={total} />
      )}
      <div ref={ref} className="flex">
        <TaskMenuButton
          label={STATUS_EDIT_COPY.columnActions(status.label)}
          items={items}
          className={buttonClass('quiet', 'icon-small')}
        >
          <TaskIcon name="dots" />
        </TaskMenuButton>
      </div>
    </HeadRow>
  )
}

function ColumnGrip({ label, head }: { label: string; head: ColumnHead }) {
  // A ref, because pointer moves must see the change at once and nothing drawn here depends on it.
  // It is null while no button is down.
  const press = useRef<{ readonly x: number; isCarrying: boolean } | null>(null)

  function onPointerDown({ button, clientX, pointerId, currentTarget }: PointerEvent<HTMLElement>) {
    if (button !== 0) return
    // Capture keeps the moves coming to this narrow grip after the pointer has left it.
    currentTarget.setPointerCapture(pointerId)
    press.current = { x: clientX, isCarrying: false }
  }
  function onPointerMove({ clientX }: PointerEvent) {
    if (!press.current) return
    // Once set, the flag stays for the whole press. A press at x = 100 that goes far enough and
    // returns to 100 still carries the column, while a slight tremble never starts.
    if (Math.abs(clientX - press.current.x) >= DRAG_START_PX) press.current.isCarrying = true
    if (press.current.isCarrying) head.carry(clientX, false)
  }
  // Reports the end only if a carry had begun, so a plain click moves nothing. An `x` of null
  // means given up, after Escape or a cancelled pointer. Clearing `press` makes the pointer-up
  // that follows an Escape do nothing.
  function release(x: number | null) {
    if (press.current?.isCarrying) head.carry(x, true)
    press.current = null
  }
  function onKeyDown(event: KeyboardEvent<HTMLElement>) {
    // Escape is taken only during a press; otherwise it passes on to whatever else listens for it.
    if (event.key === 'Escape' && press.current) {
      event.preventDefault()
      release(null)
    }
    if (event.key !== 'ArrowLeft' && event.key !== 'ArrowRight') return
    event.preventDefault()
    head.step(event.key === 'ArrowLeft' ? -1 : 1)
    // The section is looked up now because `currentTarget` is gone once the handler has returned.
    // Scrolling waits a frame, so that the column can be in its new place, and `nearest` leaves it
    // alone if it is already in view.
    const column = event.currentTarget.closest('section')
    requestAnimationFrame(() => column?.scrollIntoView?.({ block: 'nearest', inline: 'nearest' }))
  }

  return (
    <button
      type="button"
      aria-label={STATUS_EDIT_COPY.moveColumn(label)}
      data-tip={STATUS_EDIT_COPY.moveColumnHint}
      {...{ onPointerDown, onPointerMove, onKeyDown }}
      onPointerUp={({ clientX }) => release(clientX)}
      onPointerCancel={() => release(null)}
      className="-mr-1 grid h-7 w-3.5 shrink-0 cursor-grab touch-none place-items-center rounded-tick text-secondary opacity-0 -outline-offset-2 focus-visible:opacity-100 group-hover/head:opacity-100 any-pointer-coarse:opacity-100"
    >
      <TaskIcon name="grip" className="size-3.5" />
    </button>
  )
}
