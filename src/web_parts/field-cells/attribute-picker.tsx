/*
 * Lets a person pick one value from a short list that opens from a button, and optionally add a
 * value or go on to edit the list. The owner holds the value: a click, a key or a newly made
 * option all end in `choose`, which reports the value and then closes. The picker itself keeps
 * only whether it is open and which option is the tab stop. Closing gives the focus back to the
 * trigger. The trigger, the named face, the pill and the check mark are exported for use in other
 * pickers.
 */
import { Check, Plus, SlidersHorizontal } from 'lucide-react'
import { type CSSProperties, type KeyboardEvent, type ReactNode, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { STATUS_NAME_MAX } from '../../bridge/tasks/task-bulk'
import { Button } from '../../renderer/shared/controls/button'
import { heldBack } from '../../renderer/shared/controls/held-back'
import { cx } from '../../renderer/shared/cx'
import { FIELD_CLASS } from '../../renderer/shared/fields/field-class'
import { nextRovingIndex } from '../../renderer/shared/focus/next-roving-index'
import { StripIcon } from '../../renderer/shared/icons/strip-icon'
import { useIsMounted } from '../../renderer/shared/use-is-mounted'
import { Popover } from '../kit/overlays/anchored-popover'
import { useQuietScreen } from '../kit/web-part-root'

const PICKER_COPY = {
  newStatus: 'New status',
  editStatuses: 'Edit statuses…',
  namePlaceholder: 'Status name…',
  name: 'New status name',
  add: 'Add',
}
/**
 * Keys outside this list, such as Tab, keep their usual effect in the list.
 */
const LIST_KEYS = ['ArrowDown', 'ArrowUp', 'Home', 'End']

/** The pill of a value. */
const PILL_CLASS = 'inline-flex min-h-5.5 max-w-full items-center rounded-full px-2 type-caption'
const FOOTER_BUTTON_CLASS =
  'flex min-h-8 w-full items-center gap-2 rounded-control px-2 text-secondary -outline-offset-2 hover:bg-hover hover:text-primary any-pointer-coarse:min-h-11'

export type AttributeOption = {
  /**
   * Identifies the option: it is the React key and is compared with the picker's value, so it must
   * be unique in the list.
   */
  readonly value: string
  readonly label: string
  readonly pillClassName?: string
  /** For a pill without a class. */
  readonly pillStyle?: CSSProperties
}

type FooterProps = {
  /** Answers the new value, or nothing when it couldn't be made. */
  readonly onCreateOption?: (name: string) => Promise<string | null | undefined>
  /**
   * Called after the picker has closed.
   */
  readonly onEditOptions?: () => void
  readonly newOptionTestId?: string
  readonly newOptionInputTestId?: string
  readonly newOptionSaveTestId?: string
  readonly editOptionsTestId?: string
}

type AttributePickerProps = FooterProps & {
  readonly value: string
  readonly options: readonly AttributeOption[]
  readonly onChange: (value: string) => void
  readonly ariaLabel: string
  readonly triggerLabel: string
  readonly trigger: ReactNode
  readonly triggerClassName?: string
  readonly triggerTestId?: string
  readonly panelTestId?: string
  readonly optionTestId?: (value: string) => string
  readonly disabled?: boolean
  /**
   * With a reason the disabled button stays focusable and carries the `heldBack` props; without
   * one it is disabled natively.
   */
  readonly disabledReason?: string
}

/** A button that shows a value, and a list of the few values that it can have. */
export function AttributePicker(props: AttributePickerProps) {
  const { value, options, onChange, ariaLabel, panelTestId, onCreateOption, onEditOptions } = props
  const triggerRef = useRef<HTMLButtonElement>(null)
  const listRef = useRef<HTMLDivElement>(null)
  const [isOpen, setOpen] = useState(false)
  // The one option with tabIndex 0; the arrow keys move it.
  const [activeIndex, setActiveIndex] = useState(0)

  // Finds the option by its place in the DOM, which follows the order of `options`. An index
  // outside the list focuses nothing.
  const focusOption = (index: number) =>
    listRef.current?.querySelectorAll<HTMLElement>('[role="option"]')[index]?.focus()
  function toggle() {
    if (isOpen) return close()
    // Starts at the present value. If the value isn't among the options, findIndex gives -1 and
    // Math.max turns it into 0, so the list still has a tab stop.
    setActiveIndex(
      Math.max(
        options.findIndex((option) => option.value === value),
        0,
      ),
    )
    setOpen(true)
  }
  function close() {
    setOpen(false)
    // Without `preventScroll` the page could jump to the trigger when the list closes.
    triggerRef.current?.focus({ preventScroll: true })
  }
  // Choosing the present value calls `onChange` too, so an owner that minds has to compare.
  function choose(next: string) {
    onChange(next)
    close()
  }
  function onKeyDown(event: KeyboardEvent, option: AttributeOption) {
    const isChoice = event.key === 'Enter' || event.key === ' '
    if (event.defaultPrevented || (!isChoice && !LIST_KEYS.includes(event.key))) return
    // Keeps Enter and Space from also clicking the button, which would choose twice, and the other
    // keys from scrolling the panel.
    event.preventDefault()
    // A key that is still down from opening the list chooses nothing.
    if (isChoice) return event.repeat ? undefined : choose(option.value)
    const next = nextRovingIndex(event.key, activeIndex, options.length)
    if (next === null) return
    // Renders the new tabIndex before the focus moves, so the option that gets the focus is
    // already the tab stop.
    flushSync(() => setActiveIndex(next))
    focusOption(next)
  }

  return (
    <>
      <PickerTrigger {...props} triggerRef={triggerRef} popup="listbox" isOpen={isOpen} onToggle={toggle} />
      <Popover
        anchorRef={triggerRef}
        open={isOpen}
        onClose={close}
        onReady={() => focusOption(activeIndex)}
        align="start"
        ariaLabel={ariaLabel}
        testId={panelTestId && `${panelTestId}-surface`}
        className="max-h-72 min-w-48 overflow-y-auto p-1!"
      >
        <div ref={listRef} role="listbox" aria-label={ariaLabel} data-testid={panelTestId}>
          {options.map((option, index) => (
            <button
              key={option.value}
              type="button"
              role="option"
              aria-selected={option.value === value}
              tabIndex={index === activeIndex ? 0 : -1}
              data-testid={props.optionTestId?.(option.value)}
              onClick={(event) => {
                // React passes events up through the component tree, so without this the click
                // would also reach the row or card that holds the picker.
                event.stopPropagation()
                choose(option.value)
              }}
              onKeyDown={(event) => onKeyDown(event, option)}
              className="flex min-h-8 w-full items-center gap-2 rounded-control px-2 -outline-offset-2 hover:bg-hover any-pointer-coarse:min-h-11"
            >
              <OptionPill option={option} />
              {option.value === value && <SelectedCheck />}
            </button>
          ))}
        </div>
        {(onCreateOption || onEditOptions) && <AttributePickerFooter {...props} onChoose={choose} onClose={close} />}
      </Popover>
    </>
  )
}

type PickerTriggerProps = Pick<
  AttributePickerProps,
  'ariaLabel' | 'triggerLabel' | 'trigger' | 'triggerClassName' | 'triggerTestId' | 'disabled' | 'disabledReason'
> & {
  readonly triggerRef: React.Ref<HTMLButtonElement>
  /**
   * Announced through aria-haspopup, so it must match what the trigger really opens.
   */
  readonly popup: 'listbox' | 'dialog'
  readonly isOpen: boolean
  readonly onToggle: () => void
  readonly look?: string
}

/** Its clicks never reach the row or card around it. */
export function PickerTrigger(props: PickerTriggerProps) {
  const { disabled, disabledReason, onToggle } = props
  return (
    <button
      ref={props.triggerRef}
      type="button"
      aria-haspopup={props.popup}
      aria-expanded={props.isOpen}
      data-picker-component={props.ariaLabel.toLowerCase()}
      data-picker-look={props.look}
      data-testid={props.triggerTestId}
      disabled={disabled && !disabledReason}
      className={cx('relative max-w-full align-middle -outline-offset-2', props.triggerClassName)}
      {...(disabled && heldBack(disabledReason))}
      onClick={(event) => {
        event.stopPropagation()
        // A button held back with a reason isn't natively disabled and still gets clicks, so they
        // have to be dropped here.
        if (!disabled) onToggle()
      }}
    >
      <NamedFace name={props.triggerLabel}>{props.trigger}</NamedFace>
    </button>
  )
}

/** What a button shows, and what a screen reader says in its place. */
export function NamedFace({ name, children }: { readonly name: string; readonly children: ReactNode }) {
  // The name is read from the hidden text, and the visible part is kept from screen readers so
  // that nothing is said twice. `contents` gives the wrapper no box, so the children take part in
  // the button's own layout.
  return (
    <>
      <span className="sr-only select-none">{name}</span>
      <span aria-hidden className="contents">
        {children}
      </span>
    </>
  )
}

/**
 * A long label is cut off within the pill. With a class, `pillStyle` is ignored altogether and not
 * merged.
 */
export function OptionPill({ option }: { readonly option: AttributeOption }) {
  const { label, pillClassName, pillStyle } = option
  return (
    <span className={cx(PILL_CLASS, pillClassName)} style={pillClassName ? undefined : pillStyle}>
      <span dir="auto" data-tip-cut className="truncate">
        {label}
      </span>
    </span>
  )
}

/**
 * Hidden from screen readers because `aria-selected` on the option already tells them.
 */
export function SelectedCheck() {
  return (
    <span aria-hidden data-testid="picker-selected-check" className="ml-auto flex text-accent">
      <StripIcon icon={Check} size={14} />
    </span>
  )
}

type AttributePickerFooterProps = FooterProps & {
  /**
   * The picker's `choose`, so a new value is reported and the list closes, just as for a listed
   * one.
   */
  readonly onChoose: (value: string) => void
  readonly onClose: () => void
}

function AttributePickerFooter(props: AttributePickerFooterProps) {
  const { onCreateOption, onEditOptions, onChoose, onClose } = props
  // Whether the name box is open. It has nothing to do with an input method's composition, which
  // the composer reads from the native event.
  const [isComposing, setComposing] = useState(false)
  const [name, setName] = useState('')
  const [isBusy, setBusy] = useState(false)
  const isMounted = useIsMounted()

  // Sends the trimmed name, so " Blocked " is created as "Blocked". If no value comes back, the
  // composer stays open with the name in it, ready for another try.
  async function submit() {
    const trimmed = name.trim()
    // Enter in the box gets here even while the Add button is disabled, so an empty name and a
    // second submit have to be stopped here as well.
    if (!trimmed || !onCreateOption || isBusy) return
    setBusy(true)
    // A rejected promise counts as no value, so the busy state below is cleared in that case too.
    const value = await onCreateOption(trimmed).catch(() => null)
    setBusy(false)
    // In a picker that was closed meanwhile nothing is chosen any more.
    if (value && isMounted.current) onChoose(value)
  }
  function cancel() {
    setName('')
    setComposing(false)
  }
  return (
    <div className="mt-1 border-border border-t pt-1">
      {isComposing && (
        <NewStatusComposer
          place="footer"
          value={name}
          onChange={setName}
          onSubmit={submit}
          onCancel={cancel}
          busy={isBusy}
          inputTestId={props.newOptionInputTestId}
          saveTestId={props.newOptionSaveTestId}
        />
      )}
      {onCreateOption && !isComposing && (
        <button
          type="button"
          data-testid={props.newOptionTestId}
          onClick={(event) => {
            event.stopPropagation()
            setComposing(true)
          }}
          className={FOOTER_BUTTON_CLASS}
        >
          <StripIcon icon={Plus} size={16} />
          {PICKER_COPY.newStatus}
        </button>
      )}
      {onEditOptions && !isComposing && (
        <button
          type="button"
          data-testid={props.editOptionsTestId}
          onClick={(event) => {
            event.stopPropagation()
            // Closing comes first because it focuses the trigger; done afterwards, it would take
            // the focus away from whatever `onEditOptions` opens.
            onClose()
            onEditOptions()
          }}
          className={FOOTER_BUTTON_CLASS}
        >
          <StripIcon icon={SlidersHorizontal} size={16} />
          {PICKER_COPY.editStatuses}
        </button>
      )}
    </div>
  )
}

/** Where the composer sits. */
const PLACE = {
  footer: { row: 'flex items-center gap-1 p-1', box: 'min-h-8 w-0 grow', keepsEvents: true },
}

type NewStatusComposerProps = {
  readonly place: keyof typeof PLACE
  readonly value: string
  readonly onChange: (name: string) => void
  readonly onSubmit: () => void
  readonly onCancel: () => void
  /**
   * Disables only the Add button; the name can still be edited meanwhile.
   */
  readonly busy: boolean
  readonly inputTestId?: string
  readonly saveTestId?: string
}

/**
 * Keeps no text of its own: the name lives in the parent, which also decides what submitting and
 * cancelling do.
 */
function NewStatusComposer(props: NewStatusComposerProps) {
  const { value, onChange, onSubmit, onCancel, busy } = props
  const { row, box, keepsEvents } = PLACE[props.place]
  const isQuiet = useQuietScreen()

  function onKeyDown(event: KeyboardEvent) {
    // Stops every key, not just the two handled below, so that typing a name doesn't set off key
    // handlers around the picker.
    if (keepsEvents) event.stopPropagation()
    // While an input method is composing, Enter accepts its suggestion and Escape dismisses it, so
    // neither may submit or cancel here.
    if (event.nativeEvent.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return
    event.preventDefault()
    // Needed for a place whose `keepsEvents` is false: Enter and Escape are used up here in any
    // case.
    event.stopPropagation()
    if (event.key === 'Enter') onSubmit()
    else onCancel()
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it keeps the events of its controls.
    // biome-ignore lint/a11y/useKeyWithClickEvents: see above.
    <div className={row} onClick={keepsEvents ? (event) => event.stopPropagation() : undefined}>
      <input
        // biome-ignore lint/a11y/noAutofocus: the person asked for it.
        autoFocus
        dir="auto"
        autoComplete="off"
        aria-label={PICKER_COPY.name}
        placeholder={isQuiet ? undefined : PICKER_COPY.namePlaceholder}
        maxLength={STATUS_NAME_MAX}
        value={value}
        onChange={({ target }) => onChange(target.value)}
        onKeyDown={onKeyDown}
        data-testid={props.inputTestId}
        className={cx(FIELD_CLASS, box)}
      />
      <Button
        variant="secondary"
        size="bar"
        disabled={value.trim() === '' || busy}
        onClick={onSubmit}
        data-testid={props.saveTestId}
      >
        {PICKER_COPY.add}
      </Button>
    </div>
  )
}
