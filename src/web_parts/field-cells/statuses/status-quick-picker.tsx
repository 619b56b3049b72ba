/*
 * Opens a popover in which a status is found by typing and then chosen, created, moved, renamed or
 * deleted. The outer component owns the open state and the focus, while the panel owns the search
 * text and the active row. Typing filters `options` into `matches`, and the rows, the keyboard and
 * the moves all work on that filtered list. useStatusOptionEdit holds the running edits and sends
 * them through the editor; the new order or names come back later as new props. Choosing and
 * creating end the same way, by reporting the value and closing the popover.
 */
import { Plus, Search } from 'lucide-react'
import { type KeyboardEvent, type ReactNode, type RefObject, useId, useRef, useState } from 'react'
import { STATUS_NAME_MAX } from '../../../bridge/tasks/task-bulk'
import { Button } from '../../../renderer/shared/controls/button'
import { nextRow } from '../../../renderer/shared/focus/next-row'
import { keyboardStillIn } from '../../../renderer/shared/focus/restore-focus'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { matches as isMatch, searchKey } from '../../../renderer/shared/search-text'
import { useIsMounted } from '../../../renderer/shared/use-is-mounted'
import { Popover } from '../../kit/overlays/anchored-popover'
import { type AttributeOption, OptionPill, PickerTrigger } from '../attribute-picker'
import { STATUS_NAME_TOO_LONG, type StatusEdit } from './status-editor'
import { StatusOptionMenu } from './status-option-menu'
import { StatusOptionRows } from './status-option-rows'
import { useStatusOptionEdit } from './use-status-option-edit'

const QUICK_COPY = {
  label: 'Task status',
  search: 'Search statuses',
  noMatches: 'No statuses match.',
  create: (name: string) => `Create “${name}”`,
  current: 'The task has this status. Choose another one first.',
  last: 'A list needs a status.',
  // `position` counts from 1, so callers add 1 to a row index.
  moved: (label: string, position: number, count: number) => `${label} is status ${position} of ${count}.`,
}

/**
 * Test ids for the parts of the picker; the ids that ARIA needs come from useId in the panel.
 */
export type StatusPickerIds = {
  readonly trigger: string
  readonly panel: string
  readonly option: (value: string) => string
}

type StatusQuickPickerProps = {
  readonly value: string
  readonly options: readonly AttributeOption[]
  readonly onChange: (value: string) => void
  /** Answers the new status's key, or nothing. */
  readonly onCreate?: ((name: string) => Promise<string | null | undefined>) | null
  /** Without it the statuses can only be picked. */
  readonly edit: StatusEdit | null
  readonly face: ReactNode
  readonly triggerLabel: string
  readonly triggerClassName?: string
  readonly ids: StatusPickerIds
  readonly disabled?: boolean
  readonly disabledReason?: string
}

/** Finds a status by typing, and changes the list's statuses where they stand. */
export function StatusQuickPicker(props: StatusQuickPickerProps) {
  const { face, ids, onChange } = props
  const triggerRef = useRef<HTMLButtonElement>(null)
  const panelRef = useRef<HTMLDivElement>(null)
  const searchRef = useRef<HTMLInputElement>(null)
  const [isOpen, setOpen] = useState(false)

  // Gives the focus back to the trigger only if it was still in the panel or on the trigger. When
  // a press elsewhere closed the popover, the focus stays where the user put it.
  function close() {
    // Read before the state changes, because the focus is lost once the panel is gone.
    const isFocusHere = keyboardStillIn(panelRef.current) || triggerRef.current === document.activeElement
    setOpen(false)
    if (isFocusHere) triggerRef.current?.focus({ preventScroll: true })
  }
  return (
    <>
      <PickerTrigger
        {...props}
        ariaLabel={QUICK_COPY.label}
        look="quick"
        popup="dialog"
        trigger={face}
        triggerTestId={ids.trigger}
        {...{ triggerRef, isOpen }}
        onToggle={() => (isOpen ? close() : setOpen(true))}
      />
      <Popover
        anchorRef={triggerRef}
        open={isOpen}
        onClose={close}
        onReady={() => searchRef.current?.focus()}
        align="start"
        ariaLabel={QUICK_COPY.label}
        testId={`${ids.panel}-surface`}
        className="p-0!"
      >
        <StatusQuickPickerPanel
          {...props}
          {...{ panelRef, searchRef }}
          onChoose={(value) => {
            // Reports the choice even when it is the current value; the caller decides whether
            // that is a change.
            onChange(value)
            close()
          }}
        />
      </Popover>
    </>
  )
}

type PanelProps = Pick<StatusQuickPickerProps, 'value' | 'options' | 'onCreate' | 'edit' | 'ids'> & {
  readonly panelRef: RefObject<HTMLDivElement | null>
  readonly searchRef: RefObject<HTMLInputElement | null>
  readonly onChoose: (value: string) => void
}

function StatusQuickPickerPanel({ value, options, onCreate, edit, ids, panelRef, searchRef, onChoose }: PanelProps) {
  const id = useId()
  const [search, setSearch] = useState('')
  // Shows the current status as a pill before the search text. Backspace in an empty box takes it
  // away, and it stays away until the panel is mounted again. It doesn't filter anything.
  const [hasChip, setHasChip] = useState(true)
  // Starts on the task's own status: third of five gives 2. If the value isn't among the options,
  // findIndex gives -1 and the first row is taken.
  const [activeIndex, setActiveIndex] = useState(() =>
    Math.max(
      options.findIndex((option) => option.value === value),
      0,
    ),
  )
  // Text for the live region. It changes after a move by keyboard, which a screen reader wouldn't
  // notice otherwise.
  const [spoken, setSpoken] = useState('')

  // Computed at each render, so indexes into it are valid only for the current search and options.
  const matches = options.filter(({ label }) => isMatch(searchKey(search), label))
  // Gets the filtered rows, since a move goes to the next row shown, which may be several places
  // away in the full list.
  const editing = useStatusOptionEdit(edit, matches, searchRef)
  const { side, sideColumn, deleting, isMoving } = editing
  const current = options.find((option) => option.value === value)
  // Has to give the same id for the row, for aria-owns and for aria-activedescendant, as the
  // listbox element doesn't contain its options.
  const optionId = (index: number) => `${id}-option-${index}`
  const menuId = `${id}-menu`

  function type(text: string) {
    setSearch(text)
    // The old index would point at an unrelated row in the new matches.
    setActiveIndex(0)
  }
  function choose(index: number) {
    // The active index can lie past the end after a status was deleted. With index 4 and four rows
    // left, Enter takes the last one, index 3. With no rows nothing is chosen.
    const option = matches[index] ?? matches.at(-1)
    if (option) onChoose(option.value)
  }
  // Moves the active status one row up or down. moveShown sends the new order and answers the
  // neighbour's index, or null at an edge, during another edit or for a status that can't be
  // moved. From index 1 of four rows, step 1 gives 2, and the message says status 3 of 4.
  function move(step: 1 | -1) {
    const next = editing.moveShown(activeIndex, step)
    const label = matches[activeIndex]?.label
    if (next === null || label === undefined) return
    // The highlight goes ahead to the new place, so that it is on the moved status once the new
    // order arrives and a second press moves the same one.
    setActiveIndex(next)
    setSpoken(QUICK_COPY.moved(label, next + 1, matches.length))
  }

  function onKeyDown(event: KeyboardEvent) {
    // While an input method composes, arrows and Enter belong to its candidate list.
    if (event.nativeEvent.isComposing) return
    const next = nextRow(event.key, activeIndex, matches.length)
    // Tested before the plain arrows, because nextRow gets the key without Alt and would just move
    // the highlight.
    if (event.altKey && (event.key === 'ArrowDown' || event.key === 'ArrowUp')) {
      event.preventDefault()
      move(event.key === 'ArrowDown' ? 1 : -1)
    } else if (next !== null) {
      event.preventDefault()
      setActiveIndex(next)
    } else if (event.key === 'Enter') {
      event.preventDefault()
      choose(activeIndex)
    } else if (event.key === 'Backspace' && search === '' && hasChip) {
      // Reached only with an empty search, so Backspace still deletes typed text as usual.
      event.preventDefault()
      setHasChip(false)
    }
  }

  function blockReason(key: string): string | null {
    // Checked first: if the only status is also the current one, choosing another isn't possible,
    // so that advice would be useless.
    if (edit?.columns.length === 1) return QUICK_COPY.last
    return key === value ? QUICK_COPY.current : null
  }

  return (
    <div ref={panelRef} className="flex flex-col sm:flex-row">
      <div className="flex w-64 flex-col">
        <label className="flex min-h-10 items-center gap-2 border-border border-b px-3 text-muted">
          {hasChip && current ? <OptionPill option={current} /> : <StripIcon icon={Search} size={16} />}
          <input
            ref={searchRef}
            type="text"
            role="combobox"
            dir="auto"
            autoComplete="off"
            aria-autocomplete="list"
            aria-expanded
            aria-controls={id}
            aria-activedescendant={matches[activeIndex] && optionId(activeIndex)}
            aria-label={QUICK_COPY.search}
            placeholder={QUICK_COPY.search}
            value={search}
            onChange={({ target }) => type(target.value)}
            onKeyDown={onKeyDown}
            className="w-0 grow bg-transparent text-primary outline-hidden placeholder:text-muted"
          />
        </label>
        <div
          role="listbox"
          id={id}
          aria-label={QUICK_COPY.label}
          aria-owns={matches.map((_, index) => optionId(index)).join(' ')}
          data-testid={ids.panel}
        />
        <div className="max-h-72 overflow-y-auto overscroll-contain p-1">
          <StatusOptionRows
            {...{ matches, value, activeIndex, optionId, menuId }}
            editable={editing.editable}
            openKey={side}
            optionTestId={ids.option}
            onHover={setActiveIndex}
            onChoose={choose}
            dragLocked={deleting.size > 0 || isMoving}
            onToggleMenu={editing.toggleSide}
            onDrop={editing.reorder}
          />
          {matches.length === 0 && <p className="px-2 py-3 text-muted type-caption">{QUICK_COPY.noMatches}</p>}
        </div>
        {onCreate && <CreateRow name={search.trim()} options={options} onCreate={onCreate} onCreated={onChoose} />}
      </div>
      {edit && sideColumn && (
        <StatusOptionMenu
          key={sideColumn.key}
          column={sideColumn}
          blockReason={blockReason(sideColumn.key)}
          editor={edit.editor}
          deleting={deleting.has(sideColumn.key)}
          onDelete={() => void editing.remove(sideColumn.key)}
          onClose={editing.closeSide}
          id={menuId}
          testId={`${ids.panel}-menu`}
        />
      )}
      <span aria-live="polite" className="sr-only">
        {spoken}
      </span>
    </div>
  )
}

/**
 * `name` is expected trimmed. `onCreated` gets the new key and chooses it for the task.
 */
type CreateRowProps = {
  readonly name: string
  readonly options: readonly AttributeOption[]
  readonly onCreate: NonNullable<StatusQuickPickerProps['onCreate']>
  readonly onCreated: (value: string) => void
}

/** Offers a status of the searched name, if there is none. */
function CreateRow({ name, options, onCreate, onCreated }: CreateRowProps) {
  const [isBusy, setBusy] = useState(false)
  const isMounted = useIsMounted()
  // Looks through all options and not just the matches, and compares search keys, so names that
  // differ only in what searchKey evens out count as the same.
  const isTaken = options.some(({ label }) => searchKey(label) === searchKey(name))
  // Stands below the hooks, which must run at each render even when no row is offered.
  if (name === '' || isTaken) return null

  async function create() {
    setBusy(true)
    // A rejection ends like an empty answer: nothing is chosen, and the row can be pressed again.
    const value = await onCreate(name).catch(() => null)
    setBusy(false)
    // If the picker was closed meanwhile, the status exists but isn't given to the task, since the
    // user has left the choice.
    if (value && isMounted.current) onCreated(value)
  }
  return (
    <div className="border-border border-t p-1">
      <Button
        variant="quiet"
        size="bar"
        className="w-full justify-start! px-2! -outline-offset-2"
        busy={isBusy}
        disabledReason={name.length > STATUS_NAME_MAX ? STATUS_NAME_TOO_LONG : null}
        onClick={create}
      >
        <StripIcon icon={Plus} size={16} />
        <span dir="auto" className="truncate">
          {QUICK_COPY.create(name)}
        </span>
      </Button>
    </div>
  )
}
