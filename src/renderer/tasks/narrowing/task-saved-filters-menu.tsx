/*
 * Draws a card that lists a place's saved filters above a small form that saves the present ones.
 * The list and the narrowing belong to the control that is passed in; only the typed name, the
 * busy flag and the last message are kept here. Mounting asks the control to read the list,
 * SavedList shows how far that read has come, and picking a filter applies it and closes the card.
 * A save doesn't close the card, so its outcome can be read under the form.
 */
import { type FormEvent, useEffect, useEffectEvent, useId, useState } from 'react'
import { type SavedFilter, TASK_SAVED_FILTER_NAME_MAX } from '../../../bridge/tasks/saved-views'
import { Button } from '../../shared/controls/button'
import { RetryButton } from '../../shared/controls/retry-button'
import { cx } from '../../shared/cx'
import { FIELD_CLASS } from '../../shared/fields/field-class'
import { useSayIfGone } from '../common/use-say-if-gone'
import { FilterMenuItem, FilterMenuList } from '../filters/filter-menu'
import { type Anchored, PickerCard, PickerNote } from '../pickers/picker-card'
import { NARROW_COPY } from './narrow-copy'
import { filtersNarrow, type NarrowingControl } from './use-view-narrowing'

/** Opens a saved filter, or saves the present filters under a name. */
export function TaskSavedFiltersMenu({ control, ...card }: Anchored & { readonly control: NarrowingControl }) {
  const inputId = useId()
  const [name, setName] = useState('')
  const [isSaving, setSaving] = useState(false)
  const [message, setMessage] = useState('')
  const sayIfGone = useSayIfGone()
  // Null means that there is something to save. Otherwise this reason disables the input, goes to
  // the button and takes the place of any message in the status line.
  const off = filtersNarrow(control.narrowing.filters) ? null : NARROW_COPY.saveFirst

  // The control makes a new readSaved on each render. As an effect event it can stay out of the
  // dependency list, so the list is read on mount and not after every render.
  const read = useEffectEvent(control.readSaved)
  useEffect(() => void read(), [])

  async function save(event: FormEvent) {
    event.preventDefault()
    // The button has only aria-disabled for a blank name, and Enter submits as well, so blank
    // names and second submits are stopped here.
    if (isSaving || name.trim() === '') return
    setMessage('')
    setSaving(true)
    const result = await control.save(name)
    setSaving(false)
    // A name that wasn't saved stays in the input, ready for another try.
    if (result.saved) setName('')
    else sayIfGone(result.message, name.trim())
    setMessage(result.saved ? NARROW_COPY.savedNote : result.message)
  }
  function open(filter: SavedFilter) {
    control.openSaved(filter)
    card.onClose()
  }

  return (
    <PickerCard {...card} label={NARROW_COPY.saved} width="w-72" keepOpen={name !== ''} tall>
      <SavedList control={control} onOpen={open} />
      <form onSubmit={save} className="grid gap-1.5 border-border border-t px-3.5 py-3">
        <label htmlFor={inputId} className="text-secondary type-caption">
          {NARROW_COPY.saveAs}
        </label>
        <div className="flex gap-2">
          <input
            id={inputId}
            aria-label={NARROW_COPY.name}
            placeholder={NARROW_COPY.name}
            autoComplete="off"
            maxLength={TASK_SAVED_FILTER_NAME_MAX}
            disabled={off !== null}
            data-tip={off}
            value={name}
            onChange={({ target }) => setName(target.value)}
            className={cx(FIELD_CLASS, 'min-h-8 w-0 grow')}
          />
          <Button
            type="submit"
            variant="secondary"
            size="bar"
            busy={isSaving}
            aria-disabled={name.trim() === ''}
            disabledReason={off}
          >
            {isSaving ? NARROW_COPY.saving : NARROW_COPY.save}
          </Button>
        </div>
        <p role="status" className="text-secondary type-caption">
          {off ?? message}
        </p>
      </form>
    </PickerCard>
  )
}

/**
 * Shows one state of the read at a time. The first render comes before the effect has started a
 * read, so 'idle' looks the same as 'loading'.
 */
function SavedList({ control, onOpen }: { control: NarrowingControl; onOpen: (filter: SavedFilter) => void }) {
  const { saved, narrowing, readSaved } = control
  switch (saved.status) {
    case 'idle':
    case 'loading':
      return <PickerNote role="status">{NARROW_COPY.savedLoading}</PickerNote>
    case 'not-available':
      return <PickerNote>{NARROW_COPY.savedNotAvailable}</PickerNote>
    case 'failed':
      return (
        <div className="flex items-center pr-3.5">
          <PickerNote role="alert">{NARROW_COPY.savedFailed}</PickerNote>
          <RetryButton size="small" onClick={readSaved} />
        </div>
      )
    // At most one row is checked, and none is when viewId is null, as after a filter was changed
    // by hand.
    case 'ready':
      if (saved.list.length === 0) return <PickerNote>{NARROW_COPY.savedNone}</PickerNote>
      return (
        <FilterMenuList label={NARROW_COPY.saved}>
          {saved.list.map((filter) => (
            <FilterMenuItem
              key={filter.id}
              role="menuitemradio"
              checked={filter.id === narrowing.viewId}
              onSelect={() => onOpen(filter)}
            >
              {filter.name}
            </FilterMenuItem>
          ))}
        </FilterMenuList>
      )
  }
}
