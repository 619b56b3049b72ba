/*
 * Lets a person choose filters in a popover and apply them in one step. useCallsFilterPanel holds
 * the open state and a draft, `picks`; choosing and resetting change the draft alone, and apply
 * hands it to onApply. In the panel, the search text narrows the groups and doubles as the name of
 * a tag to create. The refs made in CallsFilterControl link the button, the popover and the search
 * field, which is given as the initial focus.
 */
import { type RefObject, useEffect, useRef, useState } from 'react'
import { TAG_NAME_MAX } from '../../../../bridge/calls/call-limits'
import { Button } from '../../../shared/controls/button'
import { FilterChip } from '../../../shared/controls/chips'
import { SearchField } from '../../../shared/fields/search-field'
import { Popover } from '../../../shared/overlays/popover'
import { useAnchoredPanel } from '../../../shared/overlays/use-anchored-panel'
import { CallsFilterGroup } from './calls-filter-group'
import { CallsFilterIcon } from './calls-filter-icon'
import { type CallsFilterKey, type CallsFilters, NO_FILTERS, sameFilters } from './calls-filters'
import { type FilterSource, filterPanelGroups } from './filter-groups'

/** The button that opens the panel. The chips give the focus back to it. */
export const CALLS_FILTER_OPEN_ID = 'calls-filter-open'

export const CALLS_FILTER_PANEL_COPY = {
  open: 'Filter',
  search: 'Find a filter',
  noMatch: 'No filter matches.',
  createTag: 'Create tag',
  createTagAvailable: (name: string) => `No filter matches. You can create the tag ${name}.`,
  reset: 'Reset',
  apply: 'Apply',
  chipsLabel: 'Filters that are set',
  remove: (label: string) => `Remove the filter ${label}`,
  clear: 'Clear filters',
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
export function CallsFilterControl({ onApply, ...props }: CallsFilterControlProps) {
  // The callback goes to the hook and not to the panel, which can reach it only through
  // `state.apply`.
  const state = useCallsFilterPanel(props.applied, onApply)
  const buttonRef = useRef<HTMLButtonElement>(null)
  const panelRef = useRef<HTMLDivElement>(null)
  const searchRef = useRef<HTMLInputElement>(null)
  const { panelId, trigger } = useAnchoredPanel({
    open: state.open,
    onOpenChange: state.onOpenChange,
    buttonRef,
    panelRef,
    initialFocus: searchRef,
  })
  // The panel is mounted only while open, so its search text starts empty each time.
  return (
    <>
      <FilterChip ref={buttonRef} id={CALLS_FILTER_OPEN_ID} {...trigger}>
        <CallsFilterIcon name="add" />
        {CALLS_FILTER_PANEL_COPY.open}
      </FilterChip>
      {state.open && (
        <Popover
          id={panelId}
          panelRef={panelRef}
          buttonRef={buttonRef}
          label={CALLS_FILTER_PANEL_COPY.open}
          trapFocus
          className="flex w-96 flex-col p-0"
        >
          <CallsFilterPanel {...props} {...{ state, panelRef, searchRef }} />
        </Popover>
      )}
    </>
  )
}

/** The panel works on a copy of the applied filters, made anew each time it opens. */
function useCallsFilterPanel(applied: CallsFilters, onApply: (filters: CallsFilters) => void) {
  const [open, setOpen] = useState(false)
  // `applied` counts only as the initial value here; onOpenChange copies later values into the
  // draft.
  const [picks, setPicks] = useState(applied)
  return {
    open,
    picks,
    onOpenChange(next: boolean) {
      // Happens on opening and on closing, so a draft that is dismissed without Apply is dropped.
      setPicks(applied)
      setOpen(next)
    },
    // Copies the draft and replaces one key; null puts that filter back to any value.
    pick: (key: CallsFilterKey, value: string | null) => setPicks({ ...picks, [key]: value }),
    // The panel stays open and the applied filters stay in force until Apply is pressed.
    reset: () => setPicks(NO_FILTERS),
    apply() {
      // Calls setOpen directly, because onOpenChange would put the draft back to the applied
      // filters.
      setOpen(false)
      // Compares values, not objects: picking a month and then going back to the applied one
      // closes the panel without a call to onApply.
      if (!sameFilters(picks, applied)) onApply(picks)
    },
  }
}

type CallsFilterPanelProps = Omit<CallsFilterControlProps, 'onApply'> & {
  state: ReturnType<typeof useCallsFilterPanel>
  panelRef: RefObject<HTMLDivElement | null>
  searchRef: RefObject<HTMLInputElement | null>
}

function CallsFilterPanel({ source, team, applied, state, panelRef, searchRef, onCreateTag }: CallsFilterPanelProps) {
  const { picks, pick, reset, apply } = state
  const [search, setSearch] = useState('')
  // Passes both the applied filters and the draft as kept. If the page no longer offers the
  // applied month, it stays on offer even after another month is picked, so the person can return
  // to it.
  const groups = filterPanelGroups(source, team, [applied, picks], search)
  // Without onCreateTag this is undefined, and with an unusable name it is null; both hide the
  // button.
  const newTagName = onCreateTag && creatableTagName(source, search)
  useEffect(() => {
    // The effect has no dependency list, because a change of the search text can remove the
    // focused element in a later render. Browsers then report the body as the active element, and
    // keys would no longer reach the panel.
    if (document.activeElement === document.body) panelRef.current?.focus() // The focused option was removed.
  })
  // The status paragraph stays mounted so that its changes are announced, and has text only if no
  // group matches. It is hidden from view while a tag can be created, since the button already
  // shows that. The button can also appear above matching groups: with a tag Sales, the search
  // 'sal' finds it and is still a free name.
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
            onPick={(value) => pick(group.key, value)}
          />
        ))}
      </div>
      <div className="flex justify-end gap-2 border-border border-t p-3">
        <Button variant="secondary" size="bar" onClick={reset}>
          {CALLS_FILTER_PANEL_COPY.reset}
        </Button>
        <Button size="bar" onClick={apply}>
          {CALLS_FILTER_PANEL_COPY.apply}
        </Button>
      </div>
    </>
  )
}

/** The search text, if a new tag could have it as its name. */
function creatableTagName({ tagOptions = [] }: FilterSource, search: string): string | null {
  // Trimmed before the checks, so outer spaces count neither towards the length nor as a
  // difference from an existing name.
  const name = search.trim()
  // Ignores case: with a tag Sales, the search ' sales ' counts as taken. A source without
  // tagOptions is treated as having no tags.
  const isTaken = tagOptions.some((tag) => tag.name.toLowerCase() === name.toLowerCase())
  // A name of exactly TAG_NAME_MAX characters is still allowed.
  return name === '' || name.length > TAG_NAME_MAX || isTaken ? null : name
}
