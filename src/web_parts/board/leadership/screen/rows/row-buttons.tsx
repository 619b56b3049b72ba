/*
 * Supplies the buttons that add a row or run an action, and the line that says why adding failed.
 * The ref from `useAddButtonRef` is meant for the `buttonRef` of an `AddButton`, so that a focus
 * request of the editor can reach it. `ActionButton` stays focusable while idle and offers its
 * reason in a tooltip.
 */
import { type KeyboardEvent, type MouseEvent, type ReactNode, type RefObject, useEffect, useRef } from 'react'
import { Button } from '../../../../../renderer/shared/controls/button'
import { Tooltip } from '../../../../kit/overlays/tooltip'
import type { BoardEditor } from '../../editing/board-editor'

type AddButtonProps = {
  readonly children: ReactNode
  readonly onPress: () => void
  readonly buttonRef?: RefObject<HTMLButtonElement | null>
  /** It opens a menu. */
  readonly menu?: boolean
  /**
   * Counts only together with `menu`. Left out on a menu button, it reads as closed.
   */
  readonly expanded?: boolean
}

export function AddButton({ children, onPress, buttonRef, menu = false, expanded }: AddButtonProps) {
  return (
    <Button
      ref={buttonRef}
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
  // Taken out of the editor so that a new editor object with the same function doesn't run the
  // effect again.
  const focusDone = editor?.focusDone
  useEffect(() => {
    if (!isAsked) return
    ref.current?.focus()
    // Reported even if no button is there, so that the request doesn't stay open.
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

type ActionButtonProps = {
  readonly children: ReactNode
  /** Why it can't run now, or `null`. */
  readonly idle: string | null
  readonly onPress: () => void
}

/**
 * The keys that a browser turns into a click on a button. `aria-disabled` stops neither them nor
 * the mouse, so an idle button has to refuse both itself.
 */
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
