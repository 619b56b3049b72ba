/*
 * Lets the person choose one key from a catalogue of triggers, conditions or actions. The button
 * shows the present choice and opens a popover with a search field over the grouped options. The
 * search text lives in the picker, while the list derives its matches and groups from it on each
 * render. A choice goes up through `onChange`, and the popover then closes. The value itself
 * belongs to the owner, so the button changes only when a new `value` comes back.
 */
import { ChevronDown } from 'lucide-react'
import { type KeyboardEvent, useRef, useState } from 'react'
import { Pill } from '../../../renderer/shared/controls/pill'
import { cx } from '../../../renderer/shared/cx'
import { FIELD_CLASS } from '../../../renderer/shared/fields/field-class'
import { nextRovingIndex } from '../../../renderer/shared/focus/next-roving-index'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { MENU_ROW_LOOK } from '../../../renderer/shared/overlays/overlay-look'
import { matches, searchKey } from '../../../renderer/shared/search-text'
import { FoundationSearchField } from '../../kit/controls/foundation-fields'
import { Popover } from '../../kit/overlays/anchored-popover'
import { LeadingCheck } from '../../kit/overlays/menu'
import { type CatalogOption, optionOf, stepLabel } from '../catalogue/automation-catalog'

/**
 * Takes the place of the badge on an option that is disabled.
 */
const COMING_SOON = 'Coming soon'
const MAX_HEIGHT_PX = 360

type CatalogPickerProps = {
  /** Names the picker, and stands on its button while nothing is chosen. */
  readonly label: string
  readonly options: readonly CatalogOption[]
  /**
   * Null suits a picker that only adds steps: the owner never hands a key back, so the button
   * shows its label again after each choice.
   */
  readonly value: string | null
  readonly onChange: (key: string) => void
}

/** A button that opens a catalogue, by group and with a search. */
export function CatalogPicker({ label, options, value, onChange }: CatalogPickerProps) {
  const anchorRef = useRef<HTMLButtonElement>(null)
  const [open, setOpen] = useState(false)
  // Kept here and not in PickerOptions, so the text outlasts the list when the popover closes. The
  // popover also gets it as `placementNonce`, which therefore changes with the text that decides
  // how long the list is.
  const [search, setSearch] = useState('')
  const chosen = value === null ? undefined : optionOf(options, value)

  return (
    <>
      <button
        ref={anchorRef}
        type="button"
        aria-haspopup="dialog"
        aria-expanded={open}
        onClick={() => setOpen(true)}
        className={cx(
          FIELD_CLASS,
          'flex min-h-9 w-full min-w-0 items-center gap-2 text-start',
          chosen?.badge && 'tone-purple! border-transparent',
          value === null && 'text-secondary',
        )}
      >
        {chosen && <StripIcon icon={chosen.icon} size={16} className="shrink-0" />}
        <span data-tip-cut className="grow truncate type-strong">
          {value === null ? label : stepLabel(options, value)}
        </span>
        <StripIcon icon={ChevronDown} size={14} className="shrink-0" />
      </button>
      <Popover
        anchorRef={anchorRef}
        open={open}
        onClose={() => setOpen(false)}
        ariaLabel={`${label} options`}
        matchAnchorWidth
        maxHeight={MAX_HEIGHT_PX}
        placementNonce={search}
      >
        <PickerOptions
          {...{ label, options, value, search }}
          onSearch={setSearch}
          onChoose={(key) => {
            // This is called for the present key too. An owner that must not reset its step has to
            // compare the keys itself, as the trigger, condition and action pickers do.
            onChange(key)
            setOpen(false)
          }}
        />
      </Popover>
    </>
  )
}

type PickerOptionsProps = Pick<CatalogPickerProps, 'label' | 'options' | 'value'> & {
  readonly search: string
  readonly onSearch: (text: string) => void
  readonly onChoose: (key: string) => void
}

function PickerOptions({ label, options, value, search, onSearch, onChoose }: PickerOptionsProps) {
  const listRef = useRef<HTMLDivElement>(null)
  // `useState` takes its argument only on mounting, so this stays the text that the list opened
  // with. While the two are equal, focusing the field selects the old search and the first key
  // typed replaces it. After an edit, coming back to the field leaves the text unselected.
  const [lastSearch] = useState(search) // Still there when the list opens again.
  const wanted = searchKey(search)
  const found = options.filter((option) => matches(wanted, option.label))
  // Built from the matches, so a group without any gets no heading. The groups stand in the order
  // in which they first occur, and options of one group come together even if the catalogue lists
  // them apart.
  const groups = new Set(found.map(({ group }) => group))

  function onKeyDown(event: KeyboardEvent) {
    // During composition the arrow keys belong to the input method's list of candidates.
    if (event.nativeEvent.isComposing) return
    if (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return
    // Disabled options are included, since they are only marked with `aria-disabled`. With the
    // focus in the search field, `focused` is -1. When there is no next index, the fallback -1
    // finds no button, and the key keeps its normal effect.
    const buttons = [...(listRef.current?.querySelectorAll('button') ?? [])]
    const focused = buttons.findIndex((button) => button.matches(':focus'))
    const next = buttons[nextRovingIndex(event.key, focused, buttons.length) ?? -1]
    if (!next) return
    // Stops the arrow key from also scrolling the list or moving the caret.
    event.preventDefault()
    next.focus()
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it moves the focus among its options.
    <div onKeyDown={onKeyDown}>
      <FoundationSearchField
        label={`Search ${label.toLowerCase()}`}
        placeholder="Search…"
        size="compact"
        value={search}
        onChange={onSearch}
        onFocus={({ target }) => search === lastSearch && target.select()}
      />
      <div ref={listRef} className="-mx-1 mt-1">
        {[...groups].map((group) => (
          <section key={group} aria-label={group}>
            <h3 className="px-3 pt-3 pb-1 text-secondary type-label">{group}</h3>
            {found
              .filter((option) => option.group === group)
              .map((option) => (
                <PickerOption
                  key={option.key}
                  option={option}
                  isChosen={option.key === value}
                  onChoose={() => onChoose(option.key)}
                />
              ))}
          </section>
        ))}
      </div>
    </div>
  )
}

type PickerOptionProps = { readonly option: CatalogOption; readonly isChosen: boolean; readonly onChoose: () => void }

/**
 * A disabled option keeps its place in the focus order, so its reason can be reached by keyboard
 * and screen reader. The browser therefore still sends clicks, and the handler has to refuse them.
 */
function PickerOption({ option, isChosen, onChoose }: PickerOptionProps) {
  const { key, label, icon, badge, danger, disabled = false, disabledReason } = option
  const reasonId = `${key}-unavailable`
  return (
    <>
      <button
        type="button"
        aria-current={isChosen || undefined}
        aria-disabled={disabled || undefined}
        aria-describedby={disabledReason ? reasonId : undefined}
        data-tip={disabledReason}
        onClick={() => disabled || onChoose()}
        className={cx(
          MENU_ROW_LOOK,
          'min-h-8 items-center gap-2',
          isChosen && 'type-strong',
          danger && !disabled && 'text-destructive',
        )}
      >
        <span className={cx('grid size-6 shrink-0 place-items-center rounded-tick', badge && 'tone-purple')}>
          <StripIcon icon={icon} size={16} />
        </span>
        <span className="grow text-start">{label}</span>
        {disabled ? <Pill tone="gray">{COMING_SOON}</Pill> : badge && <Pill tone="purple">{badge}</Pill>}
        <LeadingCheck visible={isChosen} />
      </button>
      {disabledReason && (
        <span id={reasonId} className="sr-only">
          {disabledReason}
        </span>
      )}
    </>
  )
}
