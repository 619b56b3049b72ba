import { useEffect, useRef, useState } from 'react'
import { TAG_NAME_MAX } from '../../../../bridge/calls/call-limits'
import { Button } from '../../../shared/controls/button'
import { FilterChip } from '../../../shared/controls/chips'
import { SearchField } from '../../../shared/controls/search-field'
import { Popover } from '../../../shared/overlays/popover'
import { useAnchoredPanel } from '../../../shared/overlays/use-anchored-panel'
import { CallsFilterGroup } from './calls-filter-group'
import { CallsFilterIcon } from './calls-filter-icon'
import { type CallsFilters, NO_FILTERS, sameFilters } from './calls-filters'
import { type FilterSource, filterPanelGroups } from './filter-groups'

/** The button that opens the panel. The chips give the focus back to it. */
export const CALLS_FILTER_OPEN_ID = 'calls-filter-open'

const CALLS_FILTER_PANEL_COPY = {
  open: 'Filter',
  search: 'Find a filter',
  noMatch: 'No filter matches.',
  createTag: 'Create tag',
  createTagAvailable: (name: string) => `No filter matches. You can create the tag ${name}.`,
  reset: 'Reset',
  apply: 'Apply',
}

type CallsFilterControlProps = {
  source: FilterSource
  /** Only the team's calls can be narrowed to a client. */
  team: boolean
  applied: CallsFilters
  onApply: (filters: CallsFilters) => void
  /** Given to a person who may manage tags. */
  onCreateTag?: (name: string) => void
}

/** The filter panel. Choices take effect when they are applied. */
export function CallsFilterControl({ source, team, applied, onApply, onCreateTag }: CallsFilterControlProps) {
  const [open, setOpen] = useState(false)
  const [picks, setPicks] = useState(applied)
  const buttonRef = useRef<HTMLButtonElement>(null)
  const panelRef = useRef<HTMLDivElement>(null)
  const searchRef = useRef<HTMLInputElement>(null)
  const { panelId, trigger } = useAnchoredPanel({
    open,
    onOpenChange(next) {
      setPicks(applied)
      setOpen(next)
    },
    buttonRef,
    panelRef,
    initialFocus: searchRef,
  })
  function apply() {
    setOpen(false)
    if (!sameFilters(picks, applied)) onApply(picks)
  }
  return (
    <>
      <FilterChip ref={buttonRef} id={CALLS_FILTER_OPEN_ID} {...trigger}>
        <CallsFilterIcon name="add" />
        {CALLS_FILTER_PANEL_COPY.open}
      </FilterChip>
      {open && (
        <Popover
          id={panelId}
          panelRef={panelRef}
          buttonRef={buttonRef}
          label={CALLS_FILTER_PANEL_COPY.open}
          trapFocus
          className="flex w-96 flex-col p-0"
        >
          <FilterPanelBody {...{ source, team, applied, picks, panelRef, searchRef, onCreateTag }} onPicks={setPicks} />
          <div className="flex justify-end gap-2 border-border border-t p-3">
            <Button variant="secondary" size="bar" onClick={() => setPicks(NO_FILTERS)}>
              {CALLS_FILTER_PANEL_COPY.reset}
            </Button>
            <Button size="bar" onClick={apply}>
              {CALLS_FILTER_PANEL_COPY.apply}
            </Button>
          </div>
        </Popover>
      )}
    </>
  )
}

type FilterPanelBodyProps = Omit<CallsFilterControlProps, 'onApply'> & {
  picks: CallsFilters
  onPicks: (picks: CallsFilters) => void
  panelRef: React.RefObject<HTMLDivElement | null>
  searchRef: React.RefObject<HTMLInputElement | null>
}

function FilterPanelBody({
  source,
  team,
  applied,
  picks,
  onPicks,
  panelRef,
  searchRef,
  onCreateTag,
}: FilterPanelBodyProps) {
  const [search, setSearch] = useState('')
  const groups = filterPanelGroups(source, team, [applied, picks], search)
  const newTagName = onCreateTag && creatableTagName(source, search)
  useEffect(() => {
    if (document.activeElement === document.body) panelRef.current?.focus() // The focused option was removed.
  })
  return (
    <>
      <div className="p-3 pb-1">
        <SearchField
          ref={searchRef}
          label={CALLS_FILTER_PANEL_COPY.search}
          placeholder={CALLS_FILTER_PANEL_COPY.search}
          value={search}
          onChange={setSearch}
        />
      </div>
      <p role="status" className={newTagName ? 'sr-only' : 'px-5 text-secondary not-empty:py-4'}>
        {groups.length === 0 &&
          (newTagName ? CALLS_FILTER_PANEL_COPY.createTagAvailable(newTagName) : CALLS_FILTER_PANEL_COPY.noMatch)}
      </p>
      {newTagName && (
        <Button variant="quiet" size="bar" onClick={() => onCreateTag(newTagName)} className="mx-3 my-2 self-start">
          <CallsFilterIcon name="add" />
          {CALLS_FILTER_PANEL_COPY.createTag} {newTagName}
        </Button>
      )}
      <div className="max-h-96 min-h-0 overflow-y-auto px-3 pb-1">
        {groups.map((group) => (
          <CallsFilterGroup
            key={group.key}
            group={group}
            picked={picks[group.key]}
            onPick={(value) => onPicks({ ...picks, [group.key]: value })}
          />
        ))}
      </div>
    </>
  )
}

/** The search text, if a new tag could have it as its name. */
function creatableTagName({ tagOptions = [] }: FilterSource, search: string): string | null {
  const name = search.trim()
  const isTaken = tagOptions.some((tag) => tag.name.toLowerCase() === name.toLowerCase())
  return name === '' || name.length > TAG_NAME_MAX || isTaken ? null : name
}
