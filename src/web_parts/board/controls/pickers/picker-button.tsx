import { ChevronDown } from 'lucide-react'
import { type ReactNode, type RefObject, useRef, useState } from 'react'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { Popover } from '../../../kit/overlays/anchored-popover'
import { Menu, MenuItem } from '../../../kit/overlays/menu'

type PickerLook = {
  readonly id: string
  /** Stands over the button, which says it in its own name. */
  readonly caption?: string | undefined
  /** The button's accessible name. */
  readonly name: string
  readonly text: ReactNode
  /** Why nothing can be chosen. Empty when it can. */
  readonly disabledReason: string
}

type PickerButtonProps = PickerLook & {
  readonly ref: RefObject<HTMLButtonElement | null>
  readonly popup: 'menu' | 'dialog'
  readonly isOpen: boolean
  readonly onToggle: () => void
}

export function PickerButton(props: PickerButtonProps) {
  const { ref, id, caption, name, text, disabledReason, popup, isOpen, onToggle } = props
  return (
    <div className="flex min-w-0 flex-col items-start gap-1">
      {caption !== undefined && (
        <span aria-hidden className="text-muted type-caption">
          {caption}
        </span>
      )}
      <FoundationButton
        ref={ref}
        id={id}
        aria-label={name}
        aria-haspopup={popup}
        aria-expanded={isOpen}
        disabledReason={disabledReason}
        onClick={onToggle}
        className="max-w-full"
      >
        {text}
        <ChevronDown aria-hidden size={14} strokeWidth={1.5} className="shrink-0" />
      </FoundationButton>
    </div>
  )
}

/** A text that is cut short where the row is too narrow for it. */
export function PickerText({ children }: { readonly children: string }) {
  return (
    <span dir="auto" data-tip-cut className="truncate">
      {children}
    </span>
  )
}

type MenuPickerProps = PickerLook & { readonly menuLabel: string; readonly children: ReactNode }

/** A button with a menu of `ChoiceItem` rows. */
export function MenuPicker({ menuLabel, children, ...look }: MenuPickerProps) {
  const trigger = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <PickerButton {...look} ref={trigger} popup="menu" isOpen={isOpen} onToggle={() => setOpen(!isOpen)} />
      <Menu
        open={isOpen}
        anchorRef={trigger}
        align="start"
        hugContent="default"
        fitToAnchorSide
        ariaLabel={menuLabel}
        onClose={() => setOpen(false)}
      >
        {children}
      </Menu>
    </>
  )
}

type ChoiceItemProps = {
  readonly checked: boolean
  /** Not called for the choice that is shown already. */
  readonly onPick: () => void
  readonly children: ReactNode
}

export function ChoiceItem({ checked, onPick, children }: ChoiceItemProps) {
  return (
    <MenuItem role="menuitemradio" checked={checked} showLeadingCheck onSelect={() => !checked && onPick()}>
      {children}
    </MenuItem>
  )
}

/** Names the choices under it for the eye alone: the rows say everything by themselves. */
export function ChoiceHeading({ children }: { readonly children: string }) {
  return (
    <p aria-hidden className="px-3.5 py-1 text-muted type-caption">
      {children}
    </p>
  )
}

type FormPickerProps = PickerLook & {
  readonly dialogLabel: string
  /** Renders the form anew for each opening. */
  readonly children: (close: () => void) => ReactNode
}

/** A button with a form. The panel places itself again when the form grows. */
export function FormPicker({ dialogLabel, children, ...look }: FormPickerProps) {
  const trigger = useRef<HTMLButtonElement>(null)
  const content = useRef<HTMLDivElement>(null)
  const [isOpen, setOpen] = useState(false)

  function focusChosen() {
    const group = content.current?.querySelector('fieldset:not(:disabled)')
    const chosen = group?.querySelector<HTMLElement>('input:checked') ?? group?.querySelector<HTMLElement>('input')
    chosen?.focus()
  }

  function close() {
    setOpen(false)
    trigger.current?.focus()
  }

  return (
    <>
      <PickerButton {...look} ref={trigger} popup="dialog" isOpen={isOpen} onToggle={() => setOpen(!isOpen)} />
      <Popover
        open={isOpen}
        anchorRef={trigger}
        align="start"
        fitToAnchorSide
        ariaLabel={dialogLabel}
        onReady={focusChosen}
        onClose={() => setOpen(false)}
      >
        <div ref={content} className="w-72 max-w-full p-2">
          {children(close)}
        </div>
      </Popover>
    </>
  )
}
