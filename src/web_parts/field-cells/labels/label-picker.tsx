/*
 * Shows a button that opens a searchable list of tags, and puts the chosen ones on a task or takes
 * them off. The typed text filters the list, and when no option matches it, it can become a new
 * tag through useCreation. Writes go through the shared writes object: toggleTag for a tag that
 * exists, addTag inside runExclusive for a new one. Creating and the manager dialog are offered
 * when onCreateOption is given. A tag that was created but not put on the task is remembered by
 * its value, so that toggling other tags leaves its message on screen.
 */
import { Plus, SlidersHorizontal } from 'lucide-react'
import { type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react'
import type { CellField, FieldOption } from '../../../bridge/tasks/field-config'
import { cx } from '../../../renderer/shared/cx'
import { nextRovingIndex } from '../../../renderer/shared/focus/next-roving-index'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { lateNoteFromHere, withSubject } from '../../../renderer/shared/navigation/late-notes'
import { matches, searchKey } from '../../../renderer/shared/search-text'
import { useLatest } from '../../../renderer/shared/use-latest'
import { Popover } from '../../kit/overlays/anchored-popover'
import { LeadingCheck } from '../../kit/overlays/menu'
import { CellError } from '../custom/cell-error'
import { matchOption } from '../option-values'
import { presetForColorOrFallback } from './label-colors'
import { LabelManagerModal } from './label-manager-modal'
import type { LabelsCellProps } from './labels-cell'
import { addTag, type LabelWriteState, type Selection, toggleTag } from './use-label-write-state'

const LABEL_ASSIGN_FAILED_FOR = (name: string) =>
  `“${name}” was created, but couldn’t be added to the task. Select it to try again.`
const PICKER_COPY = {
  edit: (name: string) => `Edit ${name}`,
  search: 'Find or add a tag',
  find: 'Find a tag',
  none: 'No tags',
  create: (name: string) => `Add “${name}”`,
  failed: "Couldn't add tag",
  manage: 'Edit tags…',
}
const ROW_CLASS =
  'flex min-h-8 w-full items-center gap-2 rounded-control px-2 text-left -outline-offset-2 usable:hover:bg-hover unusable:cursor-not-allowed any-pointer-coarse:min-h-11'

type LabelPickerProps = Pick<LabelsCellProps, 'onCreateOption'> & {
  readonly field: CellField
  /**
   * The values of the tags on the task. It can be nullish, which counts as no tags.
   */
  readonly stored: Selection
  readonly writes: LabelWriteState
  readonly triggerRef: React.RefObject<HTMLButtonElement | null>
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  /** The row around it is writing. */
  readonly hostBusy: boolean
  /** Gets the field's options when they were all saved, and nothing when one was added. */
  readonly onOptionsChanged: (stored?: readonly FieldOption[]) => void
}

/** Puts tags on a task and takes them off, and adds new ones to the field. */
export function LabelPicker(props: LabelPickerProps) {
  const { field, stored, writes, triggerRef, open, onOpenChange, hostBusy, onCreateOption, onOptionsChanged } = props
  const { mergedOptions, pending, createError, setCreatedOptions } = writes
  const searchRef = useRef<HTMLInputElement>(null)
  // Lives outside the popover, so closing that by a press elsewhere keeps what was typed.
  const [query, setQuery] = useState('')
  const [isManaging, setManaging] = useState(false)
  const creation = useCreation(props, query, () => {
    setQuery('')
    searchRef.current?.focus()
  })

  const name = query.trim()
  const match = matchOption(mergedOptions, name)
  const shown = mergedOptions.filter(({ label }) => matches(searchKey(name), label))
  // A match turns Enter into a toggle of that tag, so typing the name of one that exists doesn't
  // add it again.
  const canCreate = onCreateOption !== undefined && name !== '' && !match
  const isWaiting = pending || hostBusy

  async function toggle(value: string) {
    // With stored holding "a", pressing "a" gives false and takes it off, while "b" gives true and
    // puts it on. A nullish stored gives true as well.
    const isOn = !stored?.includes(value)
    // The wait is checked here because a waiting row is merely aria-disabled and still gets its
    // clicks. A toggle that didn't go through leaves the creation message alone.
    if (!isWaiting && (await toggleTag(writes, value, isOn))) creation.settle(value)
  }
  function onKeyDown(event: KeyboardEvent<HTMLElement>) {
    // An Enter that accepts composed text, as in Japanese input, mustn't also create or toggle a
    // tag.
    if (event.nativeEvent.isComposing) return
    const isInSearch = event.target === searchRef.current
    if (isInSearch && event.key === 'Enter') {
      event.preventDefault()
      // A match makes canCreate false, so at most one of the two happens. With neither, Enter does
      // nothing.
      if (canCreate) void creation.start()
      else if (match) void toggle(match.value)
      return
    }
    // In the search box the other keys belong to the text: Home and End, for instance, move the
    // caret.
    if (isInSearch && event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return
    // Collected anew at each key, since typing changes which rows there are.
    const stops = [...event.currentTarget.querySelectorAll<HTMLElement>('input, button')]
    const next = nextRovingIndex(event.key, stops.indexOf(document.activeElement as HTMLElement), stops.length)
    if (next === null) return
    event.preventDefault()
    stops[next]?.focus()
  }
  // Escape gets here once the search is empty; with text in it, the first press clears the text.
  // The focus goes back to the trigger because the box that had it disappears.
  function close() {
    onOpenChange(false)
    triggerRef.current?.focus()
  }

  return (
    <>
      <button
        ref={triggerRef}
        type="button"
        aria-haspopup="dialog"
        aria-expanded={open}
        aria-label={PICKER_COPY.edit(field.name)}
        data-tip={PICKER_COPY.edit(field.name)}
        onClick={() => onOpenChange(!open)}
        className={cx(
          'group/add flex min-h-7 min-w-7 items-center rounded-control px-1.5 text-secondary -outline-offset-2 hover:bg-hover aria-expanded:bg-selected any-pointer-coarse:min-h-11',
          stored ? 'shrink-0' : 'grow',
        )}
      >
        <StripIcon
          icon={Plus}
          size={16}
          className="opacity-0 group-hover/add:opacity-100 group-focus-visible/add:opacity-100 group-aria-expanded/add:opacity-100 group-hover/row:opacity-100 any-pointer-coarse:opacity-100"
        />
      </button>
      <Popover
        anchorRef={triggerRef}
        open={open}
        onClose={() => onOpenChange(false)}
        onEscape={() => (query === '' ? close() : setQuery(''))}
        onReady={() => searchRef.current?.focus()}
        align="start"
        ariaLabel={field.name}
        placementNonce={shown.length}
        className="w-64 p-1!"
      >
        {/* biome-ignore lint/a11y/noStaticElementInteractions: it moves the focus among its controls. */}
        <div onKeyDown={onKeyDown}>
          <input
            ref={searchRef}
            type="text"
            dir="auto"
            autoComplete="off"
            aria-label={onCreateOption ? PICKER_COPY.search : PICKER_COPY.find}
            placeholder={onCreateOption ? PICKER_COPY.search : PICKER_COPY.find}
            value={query}
            onChange={({ target }) => setQuery(target.value)}
            className="min-h-8 w-full bg-transparent px-2 text-primary outline-hidden placeholder:text-muted any-pointer-coarse:min-h-11"
          />
          {createError && <CellError message={createError} className="block whitespace-normal px-2 py-1" />}
          {shown.length > 0 ? (
            <div
              role="listbox"
              aria-multiselectable
              aria-label={field.name}
              className="max-h-64 overflow-y-auto border-border border-t pt-1"
            >
              {shown.map((option) => (
                <TagOption
                  key={option.value}
                  option={option}
                  selected={stored?.includes(option.value) ?? false}
                  waiting={isWaiting}
                  onToggle={() => void toggle(option.value)}
                />
              ))}
            </div>
          ) : (
            !canCreate && <p className="px-2 py-2 text-muted type-caption">{PICKER_COPY.none}</p>
          )}
          {canCreate && (
            <button
              type="button"
              aria-disabled={creation.isRunning || undefined}
              onClick={() => void creation.start()}
              className={ROW_CLASS}
            >
              <StripIcon icon={Plus} size={16} />
              <span className="truncate">{PICKER_COPY.create(name)}</span>
            </button>
          )}
          {onCreateOption && (
            <button
              type="button"
              onClick={() => {
                // The dialog is rendered beside the popover, not in it, so it stays when the
                // popover closes.
                onOpenChange(false)
                setManaging(true)
              }}
              className={cx(ROW_CLASS, 'mt-1 text-secondary')}
            >
              <StripIcon icon={SlidersHorizontal} size={16} />
              {PICKER_COPY.manage}
            </button>
          )}
        </div>
      </Popover>
      {isManaging && (
        <LabelManagerModal
          open
          onClose={() => setManaging(false)}
          field={writes.mergedField}
          onSaved={(saved) => {
            // Brings the options created here in line with the saved list. Of "x" and "y", with
            // "x" renamed and "y" deleted in the dialog, "x" is replaced by its saved form and "y"
            // falls out through the empty array.
            setCreatedOptions((all) => all.flatMap(({ value }) => saved.find((one) => one.value === value) ?? []))
            creation.settleUnlessIn(saved)
            onOptionsChanged(saved)
          }}
          onStale={onOptionsChanged}
        />
      )}
    </>
  )
}

type TagOptionProps = {
  readonly option: FieldOption
  readonly selected: boolean
  /**
   * Sets aria-disabled and not disabled, so the row can keep the focus during a write.
   */
  readonly waiting: boolean
  readonly onToggle: () => void
}

function TagOption({ option: { value, label, color }, selected, waiting, onToggle }: TagOptionProps) {
  return (
    <button
      type="button"
      role="option"
      aria-selected={selected}
      aria-disabled={waiting || undefined}
      data-testid={`label-picker-option-${value}`}
      onClick={onToggle}
      className={ROW_CLASS}
    >
      <span
        aria-hidden
        className={cx('size-3.5 shrink-0 rounded-tick', presetForColorOrFallback(color).swatchClassName)}
      />
      <span dir="auto" data-tip-cut className={cx('grow truncate', selected && 'font-semibold')}>
        {label}
      </span>
      <LeadingCheck visible={selected} />
    </button>
  )
}

/**
 * Adds the tag whose name was typed. One that was created but couldn't be put on the task keeps its message on screen
 * until it is selected or deleted.
 */
function useCreation(props: LabelPickerProps, query: string, onAdded: () => void) {
  const { writes, open, onCreateOption, onOptionsChanged } = props
  const { runExclusive, awaitHost, setCreateError } = writes
  const [isRunning, setRunning] = useState(false)
  // The value of a tag that was created but isn't on the task, or null. It decides which later
  // actions may clear the message.
  const [unassigned, setUnassigned] = useState<string | null>(null)
  // Read after the waits in start, when the writes and the query of the render it began in may be
  // out of date.
  const latest = useLatest({ writes, query })
  const isShown = useRef(open)
  useLayoutEffect(() => {
    isShown.current = open
    return () => {
      isShown.current = false
    }
  }, [open])

  function forget() {
    setUnassigned(null)
    setCreateError(null)
  }
  async function start() {
    const name = query.trim()
    // The create button is merely aria-disabled while this runs, and Enter in the search box comes
    // here too, so a second start is turned away here.
    if (!onCreateOption || isRunning || name === '') return
    // A new try clears an ordinary error. The message about an unassigned tag isn't cleared by
    // starting another.
    if (unassigned === null) setCreateError(null)
    setRunning(true)
    const noteLater = lateNoteFromHere()
    const added = await runExclusive(async () => {
      // The field or the task may have changed during this wait, which is why addTag below gets
      // the latest writes and not those captured at the press.
      await awaitHost()
      const options = { create: onCreateOption, onCreated: onOptionsChanged, assignFailed: LABEL_ASSIGN_FAILED_FOR }
      return addTag(latest.current.writes, name, options)
    })
    setRunning(false)
    if (added.ok) {
      // Another name may have been typed during the write, and onAdded would wipe it.
      if (latest.current.query.trim() === name) onAdded()
      return
    }
    const message = added.error ?? PICKER_COPY.failed
    if (added.unassigned) setUnassigned(added.unassigned.value)
    setCreateError(message)
    // The popover may have closed during the write, and a message inside it would go unseen.
    if (!isShown.current) noteLater(withSubject(message, name))
  }
  return {
    isRunning,
    start,
    /** A tag was switched on or off. */
    settle(value: string) {
      // With "x" unassigned, toggling "y" keeps the message and toggling "x" clears it. With null,
      // a toggle of any tag clears an ordinary error.
      if (unassigned === null || unassigned === value) forget()
    },
    settleUnlessIn(options: readonly FieldOption[]) {
      // Null equals no option's value, so an ordinary error is cleared here too. An unassigned tag
      // that is still in the saved list keeps its message.
      if (!options.some(({ value }) => value === unassigned)) forget()
    },
  }
}
