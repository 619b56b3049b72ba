/*
 * Puts a button on the board that opens a searchable list of clients and reports the one chosen.
 * Whether the panel is open is held beside the button, while the search text and the highlighted
 * position live in the search part and last only as long as it is mounted. The focus stays in the
 * search field. Arrow keys and pointer both move the same highlighted index, and Enter or a click
 * hands that client up to the picker, which closes the panel before it tells its owner.
 */
import { type KeyboardEvent, memo, useId, useLayoutEffect, useRef, useState } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { scrollToOption } from '../../../../renderer/shared/layout/scroll-to-option'
import { MENU_ROW_LOOK } from '../../../../renderer/shared/overlays/overlay-look'
import { matches, searchKey } from '../../../../renderer/shared/search-text'
import { FoundationSearchField } from '../../../kit/controls/foundation-fields'
import { Popover } from '../../../kit/overlays/anchored-popover'
import { LeadingCheck } from '../../../kit/overlays/menu'
import { BOARD_CONTROLS_COPY } from '../board-controls-copy'
import type { ClientChoice } from '../picker-values'
import { PickerButton, PickerText } from './picker-button'

type ClientPickerProps = {
  readonly id: string
  readonly label: string
  readonly choices: readonly ClientChoice[]
  readonly value: ClientChoice | null
  readonly disabledReason: string
  /** Stands on the button in place of the client. */
  readonly buttonText?: string
  readonly onChange: (client: ClientChoice) => void
}

/** One of many clients, found by typing. */
export function A2uiClientPicker(props: ClientPickerProps) {
  const { id, label, choices, value, disabledReason, buttonText, onChange } = props
  const trigger = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  // Only a missing client falls back to the prompt.
  const prompt = value?.name ?? BOARD_CONTROLS_COPY.clientPickPrompt

  // The panel closes and the button takes the focus back for any pick, but the owner hears of it
  // only when the id differs. Picking the client that is already set therefore just closes the
  // panel.
  function pick(client: ClientChoice) {
    setOpen(false)
    trigger.current?.focus()
    if (client.id !== value?.id) onChange(client)
  }

  return (
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the keys are those of the button inside. */}
      <div
        onKeyDown={(event) => {
          // Arrow Down opens the panel only from a closed, enabled button. Other keys are left to
          // the button, and `preventDefault` stops the page from scrolling on the key that opens.
          if (event.key !== 'ArrowDown' || isOpen || disabledReason) return
          event.preventDefault()
          setOpen(true)
        }}
      >
        <PickerButton
          ref={trigger}
          id={id}
          caption={buttonText === undefined ? label : undefined}
          name={buttonText ?? BOARD_CONTROLS_COPY.clientButton(label, prompt)}
          text={<PickerText>{buttonText ?? prompt}</PickerText>}
          disabledReason={disabledReason}
          popup="dialog"
          isOpen={isOpen}
          onToggle={() => setOpen(!isOpen)}
        />
      </div>
      <ClientPanel
        isOpen={isOpen}
        trigger={trigger}
        label={label}
        choices={choices}
        value={value}
        onPick={pick}
        onClose={() => setOpen(false)}
      />
    </>
  )
}

type ClientPanelProps = Pick<ClientPickerProps, 'label' | 'choices' | 'value'> & {
  readonly isOpen: boolean
  readonly trigger: React.RefObject<HTMLButtonElement | null>
  readonly onPick: (client: ClientChoice) => void
  readonly onClose: () => void
}

/**
 * What is left in `search` is the choices, the value and `onPick`, which go to the search part
 * untouched. The input is looked up through `content` when the popover reports that it is ready,
 * because it isn't mounted while the panel is closed.
 */
function ClientPanel({ isOpen, trigger, label, onClose, ...search }: ClientPanelProps) {
  const content = useRef<HTMLDivElement>(null)
  return (
    <Popover
      open={isOpen}
      anchorRef={trigger}
      align="start"
      fitToAnchorSide
      ariaLabel={BOARD_CONTROLS_COPY.clientMenuLabel(label)}
      onReady={() => content.current?.querySelector('input')?.focus()}
      onClose={onClose}
    >
      <div ref={content} className="w-64">
        <ClientSearch {...search} label={label} />
      </div>
    </Popover>
  )
}

type ClientSearchProps = Pick<ClientPanelProps, 'label' | 'choices' | 'value' | 'onPick'>

/** Mounted anew for each opening. */
function ClientSearch({ label, choices, value, onPick }: ClientSearchProps) {
  const listId = useId()
  const [text, setText] = useState('')
  // Starts on the chosen client. `findIndex` gives -1 when there is none or it isn't among the
  // choices, and `Math.max` lifts that to the first row. With the third client chosen it starts at
  // 2.
  const [position, setPosition] = useState(() =>
    Math.max(
      0,
      choices.findIndex(({ id }) => id === value?.id),
    ),
  )
  // Hides the imported `matches` function inside this component. Here the name means the filtered
  // rows, and positions count in them, not in `choices`.
  const matches = clientsMatching(choices, text)
  // Keeps the highlight inside the list when the list is shorter than the stored position:
  // position 4 with 2 matches becomes 1. With no matches it is -1, so no row is named as active
  // and `matches[current]` is undefined.
  const current = Math.min(position, matches.length - 1)
  const optionId = (index: number) => `${listId}-${index}`

  // Runs once the rows are in the DOM and before the browser paints. It depends on the highlighted
  // index alone, so a render for another reason doesn't move a list that was scrolled by hand.
  useLayoutEffect(() => {
    scrollToOption(document.getElementById(`${listId}-${current}`))
  }, [listId, current])

  // Keys other than the two arrows and Enter return before `preventDefault`, so typing goes on as
  // usual. Enter also returns while an input method is composing, where it confirms the text and
  // must not pick a client. With no match, Enter is swallowed and picks nothing.
  function onKeyDown(event: KeyboardEvent) {
    const client = matches[current]
    // Stops at the last row and doesn't wrap: with 3 matches, 2 stays 2. The inner `Math.max`
    // keeps the stored position at 0 when the list is empty.
    if (event.key === 'ArrowDown') setPosition(Math.min(current + 1, Math.max(0, matches.length - 1)))
    else if (event.key === 'ArrowUp') setPosition(Math.max(0, current - 1))
    else if (event.key !== 'Enter' || event.nativeEvent.isComposing) return
    else if (client) onPick(client)
    event.preventDefault()
  }

  return (
    <>
      <FoundationSearchField
        label={BOARD_CONTROLS_COPY.clientSearchLabel(label)}
        placeholder={BOARD_CONTROLS_COPY.clientSearchPlaceholder}
        size="compact"
        role="combobox"
        aria-haspopup="listbox"
        aria-expanded
        aria-autocomplete="list"
        aria-controls={listId}
        aria-activedescendant={current < 0 ? undefined : optionId(current)}
        value={text}
        onChange={(next) => {
          // Another text can put another client at the same index, so the highlight returns to the
          // first match.
          setText(next)
          setPosition(0)
        }}
        onKeyDown={onKeyDown}
      />
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the search field has the keys. */}
      <div
        id={listId}
        role="listbox"
        aria-label={BOARD_CONTROLS_COPY.clientMenuLabel(label)}
        onPointerMove={(event) => setPosition(positionAt(event) ?? position)}
        onMouseDown={(event) => event.preventDefault()} // The search field keeps the focus.
        onClick={(event) => {
          // A click beside the rows has no position. Index -1 then finds no client and nothing is
          // picked.
          const client = matches[positionAt(event) ?? -1]
          if (client) onPick(client)
        }}
        className="-mx-1 mt-2 max-h-64 overflow-y-auto"
      >
        {matches.map((client, index) => (
          <ClientOption
            key={client.id}
            id={optionId(index)}
            position={index}
            client={client}
            isHighlighted={index === current}
            isPicked={client.id === value?.id}
          />
        ))}
      </div>
      {matches.length === 0 && (
        <p role="status" className="px-2 py-1.5 text-muted">
          {BOARD_CONTROLS_COPY.clientNone}
        </p>
      )}
    </>
  )
}

/**
 * The event often comes from a span within a row, so this climbs to the nearest element with
 * `data-position`. The result is null when the target lies in no row.
 */
function positionAt({ target }: { readonly target: EventTarget }): number | null {
  const option = target instanceof Element ? target.closest<HTMLElement>('[data-position]') : null
  return option ? Number(option.dataset.position) : null
}

/**
 * `memo` compares these one by one, so they must stay the same for an untouched row. Filtering
 * keeps the client objects themselves. A new object or an inline callback here would render each
 * row again on every move.
 */
type ClientOptionProps = {
  readonly id: string
  readonly position: number
  readonly client: ClientChoice
  readonly isHighlighted: boolean
  /**
   * The client that is set now, marked by the check and `aria-selected`. The highlight is separate
   * and only changes the background.
   */
  readonly isPicked: boolean
}

/** Moving through a long list renders only the two rows that change. */
const ClientOption = memo(function ClientOption(props: ClientOptionProps) {
  const { id, position, client, isHighlighted, isPicked } = props
  return (
    // biome-ignore lint/a11y/useFocusableInteractive: the search field names it as its active descendant.
    <div
      id={id}
      role="option"
      aria-selected={isPicked}
      data-position={position}
      className={cx(MENU_ROW_LOOK, 'cursor-default items-center gap-2 py-1.5', isHighlighted && 'bg-hover')}
    >
      <LeadingCheck visible={isPicked} />
      <span className="grid min-w-0">
        <span dir="auto" data-tip-cut className="truncate">
          {client.name}
        </span>
        {client.detail && <span className="truncate text-secondary type-caption">{client.detail}</span>}
      </span>
    </div>
  )
})

/**
 * Keeps the order of the choices and takes a client when its name or its detail matches. A missing
 * detail counts as an empty text. The search key of the typed text is made once for the whole
 * list.
 */
function clientsMatching(choices: readonly ClientChoice[], text: string): readonly ClientChoice[] {
  const wanted = searchKey(text)
  return choices.filter(({ name, detail = '' }) => [name, detail].some((each) => matches(wanted, each)))
}
