/*
 * Draws one filter as a radio group made of buttons. The choice for any value is null outside this
 * component and ANY inside it; the options and the picked value are converted on the way in, and
 * `pick` converts back. Clicks and keys both go through `pick`, so the parent never receives ANY.
 */
import { useId } from 'react'
import { moveRadioSelection } from '../../../shared/controls/segmented-radio'
import { CallsFilterIcon } from './calls-filter-icon'
import type { FilterGroup } from './filter-groups'

/**
 * Must differ from each real filter value, or picking that value would be reported as null.
 */
const ANY = ''

type CallsFilterGroupProps = { group: FilterGroup; picked: string | null; onPick: (value: string | null) => void }

/** One choice among a filter's values. */
export function CallsFilterGroup({ group, picked, onPick }: CallsFilterGroupProps) {
  const headingId = useId()
  const options = group.choices.map(({ value, label }) => ({ value: value ?? ANY, label }))
  const checked = picked ?? ANY
  // Exactly one radio should be in the tab order. If the search has removed the checked option, no
  // radio is checked, and the tab stop falls back to ANY, which filterPanelGroups puts first in
  // each group. Without this the group couldn't be reached with the Tab key.
  const tabStop = options.some(({ value }) => value === checked) ? checked : ANY
  const pick = (value: string) => onPick(value === ANY ? null : value)
  return (
    <div className="py-2">
      <h3 id={headingId} className="flex items-center gap-1.5 px-2 pb-1 text-secondary type-caption">
        <CallsFilterIcon name={group.key} className="size-3.5" />
        {group.title}
      </h3>
      <div
        role="radiogroup"
        aria-labelledby={headingId}
        onKeyDown={(event) => moveRadioSelection(event, options, tabStop, pick)}
        className="grid grid-cols-2"
      >
        {options.map(({ value, label }) => (
          // biome-ignore lint/a11y/useSemanticElements: the group's keys and its one tab stop are its own.
          <button
            key={value}
            type="button"
            role="radio"
            aria-checked={value === checked}
            data-radio-value={value}
            tabIndex={value === tabStop ? 0 : -1}
            onClick={() => pick(value)}
            className="group flex min-h-8 min-w-0 items-center gap-2 rounded-control px-2 text-start text-secondary transition-colors duration-80 hover:bg-hover focus-visible:-outline-offset-2 aria-checked:text-primary any-pointer-coarse:min-h-11"
          >
            <span className="size-4 shrink-0 rounded-full border-2 border-edge group-hover:border-primary group-aria-checked:border-5 group-aria-checked:border-dark" />
            <span dir="auto" data-tip-cut className="truncate">
              {label}
            </span>
          </button>
        ))}
      </div>
      {group.note && <p className="px-2 pt-1 text-muted type-caption">{group.note}</p>}
    </div>
  )
}
