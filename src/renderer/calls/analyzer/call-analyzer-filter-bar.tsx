/*
 * Draws a board's filters and turns each change into a complete new filters object for the parent,
 * which owns them. The selects report at once, while the search keeps its own text and reports
 * after a pause. A filter that isn't set is a missing key, not an empty string, and the clear
 * button relies on that to know when to show.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import {
  type AnalyzerBoard,
  type AnalyzerFilters,
  CALL_ANALYZER_FILTER_MAX_LENGTH,
  CALL_ANALYZER_LAST_30_DAYS,
} from '../../../bridge/calls/call-analyzer'
import { Button } from '../../shared/controls/button'
import { cx } from '../../shared/cx'
import { FIELD_CLASS } from '../../shared/fields/field-class'
import { SearchField } from '../../shared/fields/search-field'
import { monthLabel } from '../library/list/call-groups'
import { CALL_ANALYZER_COPY as COPY } from './call-analyzer-copy'

const SEARCH_WAIT_MS = 300

type CallAnalyzerFilterBarProps = {
  readonly filters: AnalyzerFilters
  readonly options: AnalyzerBoard['filterOptions']
  /** The label of the type filter. Null when the board has no call types. */
  readonly typeLead: string | null
  readonly onChange: (filters: AnalyzerFilters) => void
}

export function CallAnalyzerFilterBar({ filters, options, typeLead, onChange }: CallAnalyzerFilterBarProps) {
  // The key of SearchFilter. A new number remounts it, which empties its text and cancels a
  // waiting timer. With onChange({}) alone the typed text would stay and could be sent again.
  const [timesCleared, setTimesCleared] = useState(0)
  const barRef = useRef<HTMLFieldSetElement>(null)
  // Turns a missing key into '', the value of the "all" option. On the way back, pick turns ''
  // into a missing key.
  const bind = (key: keyof AnalyzerFilters) => ({
    value: filters[key] ?? '',
    onChange: (value: string) => onChange(pick(filters, key, value)),
  })
  // The name is value, label and React key at once, so the names in one list have to be unique.
  const named = (name: string) => ({ value: name, label: name })

  function clear() {
    // The first select is the period, which is drawn whatever the board offers, so there is a
    // target for the focus.
    barRef.current?.querySelector('select')?.focus() // The pressed button is about to unmount.
    setTimesCleared(timesCleared + 1)
    onChange({})
  }

  return (
    <fieldset ref={barRef} aria-label={COPY.filtersLabel} className="flex min-w-0 flex-wrap items-center gap-2">
      <SelectFilter
        label={COPY.period}
        all={COPY.allTime}
        options={[
          { value: CALL_ANALYZER_LAST_30_DAYS, label: COPY.last30Days },
          ...options.months.map((month) => ({ value: month, label: monthLabel(month) })),
        ]}
        {...bind('period')}
      />
      {options.people.length > 0 && (
        <SelectFilter
          label={COPY.person}
          all={COPY.allPeople}
          options={options.people.map(named)}
          {...bind('person')}
        />
      )}
      {typeLead !== null && options.types.length > 0 && (
        <SelectFilter label={typeLead} all={COPY.allTypes} options={options.types.map(named)} {...bind('type')} />
      )}
      <SearchFilter key={timesCleared} {...bind('q')} />
      {Object.keys(filters).length > 0 && (
        <Button variant="link" onClick={clear}>
          {COPY.clearFilters}
        </Button>
      )}
    </fieldset>
  )
}

/** An empty value removes its key. */
function pick(filters: AnalyzerFilters, key: keyof AnalyzerFilters, value: string): AnalyzerFilters {
  // Copies instead of changing the props. From { person: 'Noor', q: 'echo' }, an empty q gives {
  // person: 'Noor' }.
  const { [key]: _replaced, ...others } = filters
  return value ? { ...others, [key]: value } : others
}

type FilterProps = { readonly value: string; readonly onChange: (value: string) => void }
type SelectFilterProps = FilterProps & {
  readonly label: string
  /** The label of the option that filters nothing. */
  readonly all: string
  readonly options: readonly { readonly value: string; readonly label: string }[]
}

function SelectFilter({ label, all, options, value, onChange }: SelectFilterProps) {
  // The board may stop offering a choice that still filters it. The select would then show "all".
  const isOffered = value === '' || options.some((option) => option.value === value)
  // A choice added back here is labelled with its raw value, so a month shows its key and not its
  // month label.
  return (
    <select
      aria-label={label}
      value={value}
      onChange={({ target }) => onChange(target.value)}
      className={cx(FIELD_CLASS, 'min-h-8 max-w-48 field-sizing-content')}
    >
      <option value="">{all}</option>
      {!isOffered && <option>{value}</option>}
      {options.map((option) => (
        <option key={option.value} value={option.value}>
          {option.label}
        </option>
      ))}
    </select>
  )
}

/** Keeps its own text, and reports it trimmed once the typing pauses. */
function SearchFilter({ value, onChange }: FilterProps) {
  // The value only seeds the text on mount. Later changes to it don't reach the field.
  const [text, setText] = useState(value)
  // Lets the timer call the newest onChange, which holds the newest filters. Otherwise a person
  // picked during the wait would be dropped when the search goes out. As a dependency, onChange
  // would restart the wait at each render, because bind makes a new function every time.
  const report = useEffectEvent(onChange)
  useEffect(() => {
    // Nothing is sent on mount, or when only the outer spaces differ, as with "echo " after
    // "echo".
    if (text.trim() === value) return
    const timer = setTimeout(() => report(text.trim()), SEARCH_WAIT_MS)
    // Runs before the next effect and on unmount, so at most one report is waiting.
    return () => clearTimeout(timer)
  }, [text, value])

  return (
    <SearchField
      label={COPY.search}
      placeholder={COPY.searchPlaceholder}
      maxLength={CALL_ANALYZER_FILTER_MAX_LENGTH}
      value={text}
      onChange={setText}
      className="max-w-64 flex-1 basis-32"
    />
  )
}
