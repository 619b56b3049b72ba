import { X } from 'lucide-react'
import { type KeyboardEvent, type MouseEvent, type ReactNode, type RefObject, useEffect, useRef } from 'react'
import { Button } from '../../../../../renderer/shared/controls/button'
import { isFirstClick } from '../../../../../renderer/shared/controls/is-first-click'
import { cx } from '../../../../../renderer/shared/cx'
import { makeIcon } from '../../../../kit/icons/make-icon'
import { useConfirm } from '../../../../kit/overlays/confirm-dialog'
import { Tooltip } from '../../../../kit/overlays/tooltip'
import { REMOVE_ROW_LABEL } from '../../controls/read-only-controls'
import type { BoardEditor } from '../../editing/board-editor'

const REMOVE_DESCRIPTION = 'The row leaves this board, and stays on the sheet. You can restore it below the table.'
const REMOVE_CONFIRM = 'Remove client'
const removeQuestion = (name: string) => `Remove ${name}?`

const RemoveIcon = makeIcon(X)

type AddButtonProps = {
  readonly children: ReactNode
  readonly onPress: () => void
  readonly buttonRef?: RefObject<HTMLButtonElement | null>
  /** It opens a menu. */
  readonly menu?: boolean
  readonly expanded?: boolean
}

export function AddButton({ children, onPress, buttonRef, menu = false, expanded }: AddButtonProps) {
  return (
    <Button
      ref={buttonRef}
      variant="secondary"
      size="bar"
      aria-haspopup={menu ? 'menu' : undefined}
      aria-expanded={menu ? expanded === true : undefined}
      onClick={onPress}
    >
      {children}
    </Button>
  )
}

/** Focuses the button when the editor asks for its key, as after the last row was removed. */
export function useAddButtonRef(editor: BoardEditor | null, focusKey: string): RefObject<HTMLButtonElement | null> {
  const ref = useRef<HTMLButtonElement>(null)
  const isAsked = editor?.focusRequest?.key === focusKey
  const focusDone = editor?.focusDone
  useEffect(() => {
    if (!isAsked) return
    ref.current?.focus()
    focusDone?.()
  }, [isAsked, focusDone])
  return ref
}

/** Why a row couldn't be added. */
export function AddError({ children }: { readonly children: string | null }) {
  if (!children) return null
  return (
    <p role="alert" className="wrap-anywhere text-destructive type-caption">
      {children}
    </p>
  )
}

type RemoveProps = { readonly name: string; readonly onRemove: () => void; readonly compact?: boolean }

/** Removes at once. The row can be restored. */
export function RemoveButton({ name, onRemove, compact = false }: RemoveProps) {
  const label = `${REMOVE_ROW_LABEL}: ${name}`
  return (
    <button
      type="button"
      aria-label={label}
      data-tip={REMOVE_ROW_LABEL}
      onClick={(event) => isFirstClick(event) && onRemove()}
      className={cx(
        'touch-target grid shrink-0 place-items-center rounded-control text-secondary hover:bg-hover hover:text-destructive',
        compact ? 'size-6' : 'size-7',
      )}
    >
      <RemoveIcon size={14} />
    </button>
  )
}

/** Removes a client, after a question. */
export function RemoveRowButton({ name, onRemove }: Omit<RemoveProps, 'compact'>) {
  const confirm = useConfirm()
  async function ask() {
    const isConfirmed = await confirm({
      title: removeQuestion(name),
      description: REMOVE_DESCRIPTION,
      confirmLabel: REMOVE_CONFIRM,
      tone: 'danger',
    })
    if (isConfirmed) onRemove()
  }
  return <RemoveButton name={name} onRemove={() => void ask()} compact />
}

type ActionButtonProps = {
  readonly children: ReactNode
  /** Why it can't run now, or `null`. */
  readonly idle: string | null
  readonly onPress: () => void
}

const PRESSING_KEYS: ReadonlySet<string> = new Set(['Enter', ' '])

export function ActionButton({ children, idle, onPress }: ActionButtonProps) {
  const isIdle = idle !== null
  const onClick = (event: MouseEvent) => (isIdle ? event.preventDefault() : onPress())
  const onKeyDown = (event: KeyboardEvent) => {
    if (isIdle && PRESSING_KEYS.has(event.key)) event.preventDefault()
  }
  return (
    <Tooltip label={idle ?? ''} tapToOpen disabled={!isIdle}>
      <Button
        variant="secondary"
        size="bar"
        aria-disabled={isIdle || undefined}
        onClick={onClick}
        onKeyDown={onKeyDown}
      >
        {children}
      </Button>
    </Tooltip>
  )
}
