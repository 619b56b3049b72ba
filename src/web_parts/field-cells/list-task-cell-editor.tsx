import { useEffect, useLayoutEffect, useRef } from 'react'
import type { CellField } from '../../bridge/tasks/field-config'
import { useLatest } from '../../renderer/shared/use-latest'
import { appendTypedAhead } from './append-typed-ahead'
import { DroppedDraft } from './custom/cell-edit'
import { FieldCell } from './field-cell'

/** Choosing a value ends the edit. */
const ONE_STEP_TYPES = ['dropdown', 'date']
const FOCUSABLE = 'input, textarea, select, button, [tabindex]:not([tabindex="-1"])'

type ListTaskCellEditorProps = {
  readonly field: CellField
  readonly value: unknown
  /** Answers whether the value was saved. */
  readonly onCommit: (next: unknown) => Promise<boolean>
  /** `refocus` when the focus belongs back on the cell. */
  readonly onClose: (refocus: boolean) => void
  /** Ends the capture of the keys that were pressed before the editor appeared, and answers them. */
  readonly takeTypedAhead?: () => string
}

/** Edits one cell of a board's table, in its place. Load it with `import()`. */
export default function ListTaskCellEditor(props: ListTaskCellEditorProps) {
  const { field, value, onCommit, onClose, takeTypedAhead } = props
  const boxRef = useRef<HTMLDivElement>(null)
  const isDropped = useRef(false)

  useLayoutEffect(() => {
    const first = boxRef.current?.querySelector<HTMLElement>(FOCUSABLE)
    first?.focus()
    const text = takeTypedAhead?.() ?? ''
    if (first && document.activeElement === first) appendTypedAhead(first, text)
  }, [takeTypedAhead])

  useClosing(boxRef, (refocus, dropsDraft) => {
    isDropped.current = dropsDraft
    onClose(refocus)
  })

  return (
    <DroppedDraft value={isDropped}>
      <div ref={boxRef} data-testid="list-task-cell-editor" className="w-full min-w-32">
        <FieldCell
          field={field}
          value={value}
          compact
          openPicker
          onChange={(next) => {
            const answer = onCommit(next)
            if (ONE_STEP_TYPES.includes(field.type)) onClose(true)
            return answer
          }}
        />
      </div>
    </DroppedDraft>
  )
}

/**
 * Closes the editor when the focus leaves it, unless it shows a refusal or an open picker. A press inside, on something
 * that takes no focus, holds it open until the next press outside.
 */
function useClosing(
  boxRef: React.RefObject<HTMLElement | null>,
  close: (refocus: boolean, dropsDraft: boolean) => void,
) {
  const latest = useLatest(close)
  useEffect(() => {
    const box = boxRef.current
    if (!box) return
    const listening = new AbortController()
    const { signal } = listening
    let pendingClose: ReturnType<typeof setTimeout> | undefined
    let isPressedInside = false
    let isHeldOpen = false

    const mayClose = () =>
      box.isConnected &&
      !box.contains(document.activeElement) &&
      !box.querySelector('[role="alert"], [aria-expanded="true"]')
    function keepOpen() {
      clearTimeout(pendingClose)
      isHeldOpen = false
    }
    function onFocusOut() {
      keepOpen()
      pendingClose = setTimeout(() => {
        if (!mayClose()) return
        if (isPressedInside) isHeldOpen = true
        else latest.current(document.activeElement === document.body, false)
      }, 0)
    }
    function onPointerDown({ target }: PointerEvent) {
      isPressedInside = target instanceof Node && box?.contains(target) === true
      if (isPressedInside || !isHeldOpen) return
      isHeldOpen = false
      if (mayClose()) latest.current(false, false)
    }
    function onKeyDown(event: KeyboardEvent) {
      isPressedInside = false
      if (event.key !== 'Escape' || event.isComposing) return
      event.stopPropagation()
      event.preventDefault()
      clearTimeout(pendingClose)
      latest.current(true, true)
    }
    box.addEventListener('focusout', onFocusOut, { signal })
    box.addEventListener('focusin', keepOpen, { signal })
    box.addEventListener('keydown', onKeyDown, { capture: true, signal })
    document.addEventListener('pointerdown', onPointerDown, { capture: true, signal })
    return () => {
      clearTimeout(pendingClose)
      listening.abort()
    }
  }, [boxRef, latest])
}
