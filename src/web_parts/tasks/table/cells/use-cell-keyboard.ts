import { type KeyboardEvent, type RefObject, useEffect, useMemo, useRef } from 'react'
import { flushSync } from 'react-dom'
import {
  alertSnapshot,
  columnNeighbour,
  dismissOpenPickers,
  findFrame,
  insideModal,
  isInPicker,
  isModalOpen,
  isTypingField,
  openCellEditor,
  refusedSince,
  rowNeighbour,
  stepFrame,
  tabLeavesPicker,
} from './cell-elements'
import { type CellAddress, type CellFocus, isSameCell } from './cell-focus'

const ARROWS = {
  ArrowDown: [columnNeighbour, 1],
  ArrowUp: [columnNeighbour, -1],
  ArrowRight: [rowNeighbour, 1],
  ArrowLeft: [rowNeighbour, -1],
} as const
const isArrow = (key: string): key is keyof typeof ARROWS => Object.hasOwn(ARROWS, key)

const isComposing = ({ isComposing, keyCode }: globalThis.KeyboardEvent) => isComposing || keyCode === 229

/** A list or a tick box, which can be changed again where it stands. */
const isStayingEditor = (element: Element | null) => element?.matches('select, input[type="checkbox"]') ?? false

export type CellKeyboard = ReturnType<typeof useCellKeyboard>

/**
 * The keys of the Table. Arrows move the selected cell, Enter opens it, Escape closes it. While a cell is edited, Tab
 * goes on to the next one and Enter to the one below, unless a picker or a text of several lines needs the key. From a
 * number, Arrow Up and Down go on, too.
 *
 * A cell is left at once, not a moment later, so that the next letter is typed into the next cell. What the editors
 * and pickers do with a key is looked at when they have done it, and before the next key: whoever types fast is ahead
 * of any timer.
 */
export function useCellKeyboard(rootRef: RefObject<HTMLElement | null>, focus: CellFocus) {
  /** What waits for the end of an event. */
  const steps = useRef<(() => void)[]>([])
  /** The cell that has the focus, also while that is in its picker. */
  const focused = useRef<CellAddress | null>(null)

  const keyboard = useMemo(() => {
    const frameOf = (cell: CellAddress) => findFrame(rootRef.current, cell)
    const isActive = (cell: CellAddress) => isSameCell(focus.state().active, cell)
    function neighbourAt(cell: CellAddress, arrow: keyof typeof ARROWS) {
      const [neighbour, step] = ARROWS[arrow]
      return neighbour(rootRef.current, cell, step)
    }

    function afterThisEvent(step: () => void) {
      steps.current.push(step)
      setTimeout(finishLastEvent, 0)
    }
    function finishLastEvent() {
      for (const step of steps.current.splice(0)) step()
    }
    function edit(cell: CellAddress) {
      flushSync(() => focus.activate(cell))
      const frame = frameOf(cell)
      if (frame) openCellEditor(frame)
    }
    const bringIntoSight = (cell: CellAddress) =>
      frameOf(cell)?.scrollIntoView?.({ block: 'nearest', inline: 'nearest' })
    function select(cell: CellAddress) {
      focus.select(cell)
      frameOf(cell)?.focus()
      bringIntoSight(cell) // The focus alone leaves a cell where it is that can be seen in part.
    }

    /** The cell's editor saves what was typed when it loses the focus. If it refuses that, it stays and gets it back. */
    function stays(cell: CellAddress): boolean {
      const frame = frameOf(cell)
      if (!frame) return false
      const alertBefore = alertSnapshot(frame)
      const field = document.activeElement
      if (isTypingField(field) && frame.contains(field)) flushSync(() => field.blur())
      if (!refusedSince(frame, alertBefore)) return false
      edit(cell)
      return true
    }
    function leave(cell: CellAddress, target: CellAddress | null, mode: 'edit' | 'select') {
      if (!frameOf(cell) || stays(cell)) return
      if (target && mode === 'edit') {
        bringIntoSight(target) // A picker opens where its cell stands, and doesn't scroll to it.
        frameOf(target)?.focus() // It keeps the focus if there is nothing to edit, as with files.
        edit(target)
      } else select(target ?? cell)
    }

    function onCellKeyDown(cell: CellAddress, event: KeyboardEvent<HTMLElement>) {
      const { key, shiftKey, currentTarget: frame, nativeEvent } = event
      if (!isActive(cell) || isComposing(nativeEvent)) return
      const target = event.target instanceof Element ? event.target : null
      const isInFrame = frame.contains(target)
      /** Some pickers stay open after a choice. */
      const isEditing = focus.state().editing || !isInFrame
      function take() {
        event.preventDefault()
        event.stopPropagation()
      }

      if (key === 'Tab' && isEditing) {
        const isPickers = !isInFrame && (insideModal(target) || !tabLeavesPicker(target, shiftKey))
        if (isPickers) return
        take()
        dismissOpenPickers()
        return leave(cell, stepFrame(rootRef.current, cell, shiftKey ? -1 : 1), 'edit')
      }
      if ((key === 'ArrowDown' || key === 'ArrowUp') && target?.matches('[inputmode="decimal"]')) {
        take()
        dismissOpenPickers()
        // A progress is typed in a picker. Its slider would take the next arrow key.
        return leave(cell, neighbourAt(cell, key), isInFrame ? 'edit' : 'select')
      }
      if (key === 'Enter' && !shiftKey && isEditing) {
        const isMultiline = target instanceof HTMLTextAreaElement && !event.metaKey && !event.ctrlKey
        if (isInFrame && (isTypingField(target) || isStayingEditor(target))) {
          if (isMultiline) return
          take()
          return leave(cell, columnNeighbour(rootRef.current, cell, 1), 'select')
        }
        return afterThisEvent(() => {
          const isDone = isActive(cell) && !focus.state().editing && !isInPicker(frameOf(cell))
          if (isDone) select(columnNeighbour(rootRef.current, cell, 1) ?? cell)
        })
      }
      if (!isEditing && target === frame) onSelectedKeyDown(cell, nativeEvent)
    }
    function onSelectedKeyDown(cell: CellAddress, event: globalThis.KeyboardEvent) {
      const next = isArrow(event.key) ? neighbourAt(cell, event.key) : null
      if (event.key !== 'Enter' && !next) return
      event.preventDefault()
      event.stopPropagation()
      if (next) select(next)
      else edit(cell)
    }

    /** Comes before the overlays, which keep Escape to themselves. */
    function onWindowKeyDown(event: globalThis.KeyboardEvent) {
      finishLastEvent()
      const cell = focus.state().active
      const { key, target } = event
      if (!cell || isComposing(event)) return
      const focusNow = document.activeElement
      // The key was sent to what had the focus until now, such as the button of a picker.
      if (target !== focusNow && focusNow === frameOf(cell)) return onSelectedKeyDown(cell, event)
      if (key !== 'Escape' || !isSameCell(focused.current, cell)) return
      if (target instanceof Element && insideModal(target)) return
      afterThisEvent(() => {
        if (isActive(cell) && !isModalOpen() && !isInPicker(frameOf(cell))) select(cell)
      })
    }

    return {
      edit,
      onCellKeyDown,
      onWindowKeyDown,
      /** Whether a press on this cell may act. It may not while another cell holds a text that it doesn't take. */
      mayPress(cell: CellAddress) {
        const { active, editing } = focus.state()
        return !active || !editing || isSameCell(active, cell) || !stays(active)
      },
      onCellFocus(cell: CellAddress) {
        focused.current = cell
      },
      onCellBlur(cell: CellAddress, frame: HTMLElement) {
        focused.current = null
        const alertBefore = alertSnapshot(frame)
        afterThisEvent(() => {
          if (isSameCell(focused.current, cell)) return
          if (!refusedSince(frame, alertBefore)) focus.release(cell)
          // Beside everything that takes the focus. Without it, the row would go once it is scrolled away.
          else if (document.activeElement === document.body) edit(cell)
        })
      },
      /** A value was chosen. Where that leaves the focus on the cell's own button, the arrow keys go on from the cell. */
      onCommitted(cell: CellAddress) {
        const control = document.activeElement
        // A text box that still has the focus was saved because the window lost it.
        const isInUse = isStayingEditor(control) || (isTypingField(control) && !document.hasFocus())
        if (isInUse && frameOf(cell)?.contains(control)) return
        focus.release(cell)
        afterThisEvent(() => {
          const frame = frameOf(cell)
          const isOnButton = document.activeElement?.matches('button') && frame?.contains(document.activeElement)
          if (isOnButton && isActive(cell) && !focus.state().editing) frame?.focus()
        })
      },
    }
  }, [rootRef, focus])

  useEffect(() => {
    window.addEventListener('keydown', keyboard.onWindowKeyDown, true)
    return () => {
      window.removeEventListener('keydown', keyboard.onWindowKeyDown, true)
      steps.current = []
    }
  }, [keyboard])
  return keyboard
}
