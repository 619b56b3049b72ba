/*
 * Puts a button and a floating list together into a picker for one value. The caller owns the
 * value and the content of the button, and this component keeps just whether the list is open.
 * Opening goes through AnchoredPopover, which is placed by the button. Picking an option closes
 * the list, returns focus to the button and then tells the caller, who must pass the new value
 * back in for it to show.
 */
import { ChevronDown } from 'lucide-react'
import { type KeyboardEvent, type ReactNode, useId, useRef, useState } from 'react'
import { heldBack } from '../../../renderer/shared/controls/held-back'
import { cx } from '../../../renderer/shared/cx'
import { tabStopsIn } from '../../../renderer/shared/focus/restore-focus'
import { FLOATING_LOOK, MENU_ROW_LOOK } from '../../../renderer/shared/overlays/overlay-look'
import { AnchoredPopover } from '../../kit/overlays/anchored-popover'
import { LeadingCheck } from '../../kit/overlays/menu'

type SelectPopoverProps<Value extends string> = {
  readonly value: Value
  readonly options: readonly { readonly value: Value; readonly label: string }[]
  /** Not called for the value that is selected already. */
  readonly onSelect: (value: Value) => void
  readonly ariaLabel: string
  readonly triggerClassName?: string
  readonly triggerContent: ReactNode
  /**
   * Goes to heldBack, whose props are spread after onClick on the button and so win over it where
   * they overlap.
   */
  readonly disabledReason?: string
}

/** A button that opens a list of choices. */
export function SelectPopover<Value extends string>(props: SelectPopoverProps<Value>) {
  const { value, options, onSelect, ariaLabel, triggerClassName, triggerContent, disabledReason } = props
  const [open, setOpen] = useState(false)
  const listId = useId()
  const triggerRef = useRef<HTMLButtonElement>(null)
  const listRef = useRef<HTMLDivElement>(null)

  function choose(chosen: Value) {
    setOpen(false)
    // The focused option goes away with the list, so focus is put back on the button for someone
    // using the keyboard.
    triggerRef.current?.focus()
    if (chosen !== value) onSelect(chosen)
  }

  /** The list lies elsewhere in the document, so Tab would leave it for nowhere. */
  function onKeyDown(event: KeyboardEvent) {
    // Other keys are left to the popover and the browser.
    if (event.key !== 'Tab' || !listRef.current) return
    event.preventDefault()
    const stops = tabStopsIn(listRef.current)
    // Uses contains because the focus may be on something inside a stop. The result is -1 when the
    // focus is on none of them.
    const at = stops.findIndex((stop) => stop.contains(document.activeElement))
    // Wraps at both ends. With five stops, Tab on the last gives 5 % 5 = 0, the first. Shift+Tab
    // on the first gives -1, which at() counts from the end, so it lands on the last. An index in
    // brackets would find nothing for -1.
    stops.at((at + (event.shiftKey ? -1 : 1)) % stops.length)?.focus()
  }

  return (
    <>
      <button
        ref={triggerRef}
        type="button"
        // Unlike a button's, its content is read as its value, and not replaced by its name.
        role="combobox"
        aria-haspopup="listbox"
        aria-expanded={open}
        aria-controls={open ? listId : undefined}
        aria-label={ariaLabel}
        onClick={() => setOpen(!open)}
        {...heldBack(disabledReason)}
        className={cx(
          'inline-flex min-h-7 items-center gap-1 rounded-control px-2 transition-colors duration-80 hover:bg-hover aria-disabled:cursor-not-allowed aria-disabled:opacity-60 any-pointer-coarse:min-h-11',
          triggerClassName,
        )}
      >
        {triggerContent}
        <ChevronDown
          aria-hidden
          strokeWidth={1.5}
          className={cx('size-3.5 transition-transform duration-80', open && 'rotate-180')}
        />
      </button>
      <AnchoredPopover
        id={listId}
        role="listbox"
        anchorRef={triggerRef}
        open={open}
        ariaLabel={ariaLabel}
        onClose={() => setOpen(false)}
        onReady={() => listRef.current?.querySelector<HTMLElement>('[aria-selected="true"], button')?.focus()}
        className={cx(FLOATING_LOOK, 'w-44 py-1')}
      >
        {/* biome-ignore lint/a11y/noStaticElementInteractions: it handles the keys of its options. */}
        <div ref={listRef} onKeyDown={onKeyDown}>
          {options.map((option) => (
            <button
              key={option.value}
              type="button"
              role="option"
              aria-selected={option.value === value}
              onClick={() => choose(option.value)}
              className={cx(MENU_ROW_LOOK, 'items-center gap-2 py-1.5')}
            >
              <span className="grow text-left">{option.label}</span>
              <LeadingCheck visible={option.value === value} />
            </button>
          ))}
        </div>
      </AnchoredPopover>
    </>
  )
}
