/*
 * Lets the user build up the page's filters by status, assignee and due date in a popover behind a
 * funnel button. The filters themselves belong to the caller: each change builds a new
 * SpaceFilters object and goes up through onChange, then comes back as a prop. The dialog itself
 * remembers only which rows were added but have no value yet. A row is shown if it is in that set
 * or its filter has a value, so removing or switching a row has to change both.
 */
import { CalendarDays, CircleDashed, ListFilter, type LucideIcon, Pencil, Plus, Trash2, UserRound } from 'lucide-react'
import { type ReactNode, useRef, useState } from 'react'
import { ISSUE_STATUSES } from '../../../../bridge/tasks/task-colors'
import { Button } from '../../../../renderer/shared/controls/button'
import { CloseButton } from '../../../../renderer/shared/controls/close-button'
import { IconButton } from '../../../../renderer/shared/controls/icon-button'
import { SearchField } from '../../../../renderer/shared/fields/search-field'
import { StripIcon } from '../../../../renderer/shared/icons/strip-icon'
import { humanizeStatusKey } from '../../../field-cells/status-vocabulary'
import { Popover } from '../../../kit/overlays/anchored-popover'
import { Menu, MenuItem } from '../../../kit/overlays/menu'
import type { ElementRef } from '../../../kit/overlays/place-anchored-panel'
import { type AssigneeFilter, DUE_PRESETS, EMPTY_FILTERS, hasFilter, type SpaceFilters } from './workload-filters'

const FILTERS_COPY = {
  title: 'Filters',
  active: 'Filters (active)',
  clearAll: 'Clear all',
  select: 'Select filter',
  search: 'Search',
  searchLabel: 'Search filter fields',
  noMatch: 'No matching fields.',
  unassigned: 'Unassigned',
  agent: (label: string) => `Agent: ${label}`,
  selected: (count: number) => `${count} selected`,
  edit: (label: string) => `Edit ${label} values`,
  remove: (label: string) => `Remove ${label} filter`,
}

/**
 * These names are also keys of SpaceFilters, which cleared relies on. The folder filter has no
 * kind here and therefore no row.
 */
type FilterKind = 'status' | 'assignee' | 'due'
/**
 * This order decides that of both the dialog's rows and the field menu, whatever order the fields
 * were added in.
 */
const FILTER_FIELDS: readonly { readonly kind: FilterKind; readonly label: string; readonly icon: LucideIcon }[] = [
  { kind: 'status', label: 'Status', icon: CircleDashed },
  { kind: 'assignee', label: 'Assignee', icon: UserRound },
  { kind: 'due', label: 'Due date', icon: CalendarDays },
]

export type AssigneeOption = { readonly kind: 'user' | 'agent'; readonly id: string; readonly label: string }
type FiltersProps = {
  readonly filters: SpaceFilters
  readonly onChange: (filters: SpaceFilters) => void
  readonly assignees: readonly AssigneeOption[]
}

/** A funnel that opens the filters of the page. */
export function FiltersDialogButton(props: FiltersProps) {
  const buttonRef = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  // Depends on the filters alone, so a row that was added but has no value yet doesn't light the
  // dot.
  const isActive = hasFilter(props.filters)
  return (
    <>
      <IconButton
        ref={buttonRef}
        label={isActive ? FILTERS_COPY.active : FILTERS_COPY.title}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
        className="relative"
      >
        <StripIcon icon={ListFilter} size={16} />
        {isActive && <span aria-hidden className="absolute top-1 right-1 size-1.5 rounded-full bg-accent" />}
      </IconButton>
      <Popover
        anchorRef={buttonRef}
        open={isOpen}
        onClose={() => setOpen(false)}
        align="end"
        ariaLabel={FILTERS_COPY.title}
        className="w-100 p-3!"
      >
        <FiltersDialog {...props} onClose={() => setOpen(false)} />
      </Popover>
    </>
  )
}

/**
 * Due is a single value or null, while status and assignee are lists that count as set once they
 * hold an entry.
 */
const isSet = ({ status, assignee, due }: SpaceFilters, kind: FilterKind) =>
  kind === 'due' ? due !== null : (kind === 'status' ? status : assignee).length > 0
/**
 * Only the one field goes back to its empty value; the others, folder included, are carried over.
 */
const cleared = (filters: SpaceFilters, kind: FilterKind): SpaceFilters => ({ ...filters, [kind]: EMPTY_FILTERS[kind] })
/** A due filter narrows from the start. */
const begun = (filters: SpaceFilters, kind: FilterKind): SpaceFilters =>
  kind === 'due' ? { ...filters, due: { kind: 'preset', preset: 'today' } } : filters

function FiltersDialog({ filters, onChange, assignees, onClose }: FiltersProps & { readonly onClose: () => void }) {
  /** Rows without a value yet. */
  const [engaged, setEngaged] = useState<ReadonlySet<FilterKind>>(new Set())
  // Checking the value as well makes filters that were already set, such as those read from the
  // URL, appear when the dialog opens.
  const isShown = ({ kind }: { readonly kind: FilterKind }) => engaged.has(kind) || isSet(filters, kind)
  const shown = FILTER_FIELDS.filter(isShown)
  const available = FILTER_FIELDS.filter((field) => !isShown(field)).map(({ kind }) => kind)
  // Adds first and removes second. Switching status to assignee takes {status} through {status,
  // assignee} to {assignee}; if both arguments were the same kind, the removal would win.
  const engage = (added: FilterKind | null, removed?: FilterKind) =>
    setEngaged((now) => new Set([...now, ...(added ? [added] : [])].filter((kind) => kind !== removed)))

  return (
    <div className="grid gap-2">
      <header className="flex items-center justify-between">
        <h2 className="type-heading">{FILTERS_COPY.title}</h2>
        <CloseButton onClose={onClose} />
      </header>
      {shown.map(({ kind }) => (
        <FilterRow
          key={kind}
          {...{ kind, filters, onChange, assignees, available }}
          onRemove={() => {
            // Both steps are needed: a row left in the set would stay on show without a value, and
            // a value left in the filters would keep the row as well.
            engage(null, kind)
            onChange(cleared(filters, kind))
          }}
          onSwitch={(next) => {
            engage(next, kind)
            // One call carries both changes. Two calls would each start from the same filters
            // prop, and the second would bring back what the first had cleared. Switching from
            // status to due empties status and sets due to the "today" preset at once.
            onChange(begun(cleared(filters, kind), next))
          }}
        />
      ))}
      <div className="flex items-center justify-between gap-2">
        {available.length > 0 && (
          <AddFilterRow
            available={available}
            onPick={(kind) => {
              engage(kind)
              // Status and assignee have no starting value, so for them only the row appears and
              // the page's filters stay as they are.
              if (kind === 'due') onChange(begun(filters, kind))
            }}
          />
        )}
        {(shown.length > 0 || filters.folder.length > 0) && (
          <Button
            variant="quiet"
            size="small"
            onClick={() => {
              // Clears the added rows together with the values, or rows without a value would
              // remain. The button also shows for a folder filter alone, as no row here could
              // remove that one.
              setEngaged(new Set())
              onChange(EMPTY_FILTERS)
            }}
          >
            {FILTERS_COPY.clearAll}
          </Button>
        )}
      </div>
    </div>
  )
}

type FilterRowProps = FiltersProps & {
  readonly kind: FilterKind
  /**
   * Kinds that have no row yet. The row adds its own kind to these for its field menu, so
   * switching can't lead to two rows of one kind.
   */
  readonly available: readonly FilterKind[]
  readonly onRemove: () => void
  /**
   * Receives the new kind; the parent already knows which one it replaces.
   */
  readonly onSwitch: (kind: FilterKind) => void
}

function FilterRow({ kind, filters, onChange, assignees, available, onRemove, onSwitch }: FilterRowProps) {
  const fieldRef = useRef<HTMLButtonElement>(null)
  const valueRef = useRef<HTMLButtonElement>(null)
  // One state for both menus, so that at most one is open. Choosing the field the row already has
  // moves on to its values: that waits for a microtask, so that a close in the same event, which
  // sets null, can't overwrite it.
  const [open, setOpen] = useState<'field' | 'values' | null>(null)
  const field = FILTER_FIELDS.find((known) => known.kind === kind)
  const label = field?.label ?? ''
  return (
    <div className="flex items-center gap-1">
      <button
        ref={fieldRef}
        type="button"
        aria-haspopup="menu"
        aria-expanded={open === 'field'}
        onClick={() => setOpen(open === 'field' ? null : 'field')}
        className="flex min-h-9 min-w-0 grow items-center gap-2 rounded-control border border-border px-3 hover:border-edge any-pointer-coarse:min-h-11"
      >
        <StripIcon icon={field?.icon} size={14} className="shrink-0 text-secondary" />
        <span className="type-strong">{label}</span>{' '}
        <span dir="auto" data-tip-cut className="truncate text-secondary">
          {summaryFor(kind, filters, assignees)}
        </span>
      </button>
      <IconButton
        ref={valueRef}
        label={FILTERS_COPY.edit(label)}
        aria-haspopup="menu"
        aria-expanded={open === 'values'}
        onClick={() => setOpen(open === 'values' ? null : 'values')}
      >
        <StripIcon icon={Pencil} size={14} />
      </IconButton>
      <IconButton label={FILTERS_COPY.remove(label)} onClick={onRemove}>
        <StripIcon icon={Trash2} size={14} />
      </IconButton>
      <FieldPicker
        anchorRef={fieldRef}
        open={open === 'field'}
        onClose={() => setOpen(null)}
        kinds={[kind, ...available]}
        current={kind}
        onPick={(next) => (next === kind ? queueMicrotask(() => setOpen('values')) : onSwitch(next))}
      />
      <Menu
        anchorRef={valueRef}
        open={open === 'values'}
        onClose={() => setOpen(null)}
        ariaLabel={label}
        align="end"
        maxHeight={376}
        touchTargets="coarse"
      >
        <ValueItems {...{ kind, filters, onChange, assignees }} />
      </Menu>
    </div>
  )
}

type AddFilterRowProps = { readonly available: readonly FilterKind[]; readonly onPick: (kind: FilterKind) => void }

/**
 * Offers only the fields without a row, and the dialog leaves it out once none are left.
 */
function AddFilterRow({ available, onPick }: AddFilterRowProps) {
  const buttonRef = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <Button
        ref={buttonRef}
        variant="secondary"
        size="small"
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <StripIcon icon={Plus} size={14} />
        {FILTERS_COPY.select}
      </Button>
      <FieldPicker
        anchorRef={buttonRef}
        open={isOpen}
        onClose={() => setOpen(false)}
        kinds={available}
        onPick={onPick}
      />
    </>
  )
}

type FieldPickerProps = {
  readonly anchorRef: ElementRef
  readonly open: boolean
  readonly onClose: () => void
  readonly kinds: readonly FilterKind[]
  /**
   * Given when a row changes its field, which makes the items radio buttons with this one checked.
   * Left out when a filter is added, and the items are then plain ones.
   */
  readonly current?: FilterKind
  readonly onPick: (kind: FilterKind) => void
}

function FieldPicker({ anchorRef, open, onClose, kinds, current, onPick }: FieldPickerProps) {
  const [search, setSearch] = useState('')
  // Case and outer spaces don't matter: " DUE " becomes "due" and finds "Due date". A search of
  // spaces alone keeps every field on offer.
  const wanted = search.trim().toLowerCase()
  // Goes through FILTER_FIELDS rather than kinds, so the menu keeps its fixed order even though a
  // row passes its own kind first.
  const matching = FILTER_FIELDS.filter(
    ({ kind, label }) => kinds.includes(kind) && label.toLowerCase().includes(wanted),
  )
  return (
    <Menu
      anchorRef={anchorRef}
      open={open}
      onClose={() => {
        // The picker stays mounted while closed, so without this the old search would still narrow
        // the list at the next opening.
        setSearch('')
        onClose()
      }}
      ariaLabel={FILTERS_COPY.searchLabel}
      autoFocusFirstItem={false}
    >
      <SearchField
        autoFocus
        label={FILTERS_COPY.searchLabel}
        placeholder={FILTERS_COPY.search}
        value={search}
        onChange={setSearch}
        className="mx-1 mb-1"
      />
      {matching.length === 0 && <p className="px-3.5 py-2 text-muted">{FILTERS_COPY.noMatch}</p>}
      {matching.map(({ kind, label, icon }) => (
        <MenuItem
          key={kind}
          role={current ? 'menuitemradio' : 'menuitem'}
          checked={kind === current}
          icon={<StripIcon icon={icon} />}
          onSelect={() => onPick(kind)}
        >
          {label}
        </MenuItem>
      ))}
    </Menu>
  )
}

/**
 * Builds the menu for one field: check items for status and assignee, of which several can be on,
 * and radio items for due, which holds one preset at a time.
 */
function ValueItems({ kind, filters, onChange, assignees }: FiltersProps & { readonly kind: FilterKind }): ReactNode {
  // The menu stays open after a choice, so that several values can be ticked in one go.
  const check = (key: string, label: string, checked: boolean, onSelect: () => void) => (
    <MenuItem
      key={key}
      role="menuitemcheckbox"
      showLeadingCheck
      checked={checked}
      closeOnSelect={false}
      onSelect={onSelect}
    >
      {label}
    </MenuItem>
  )
  if (kind === 'status') {
    const { status } = filters
    return ISSUE_STATUSES.map((key) => {
      const isOn = status.includes(key)
      // Toggles without changing the current array: a status that is on is filtered out, another
      // is added at the end. The list thus keeps the order of picking, not that of the menu.
      const next = isOn ? status.filter((one) => one !== key) : [...status, key]
      return check(key, humanizeStatusKey(key), isOn, () => onChange({ ...filters, status: next }))
    })
  }
  if (kind === 'due') {
    // A custom range checks none of the presets, and picking one replaces the range.
    const chosen = filters.due?.kind === 'preset' ? filters.due.preset : null
    return DUE_PRESETS.map(({ value, label }) => (
      <MenuItem
        key={value}
        role="menuitemradio"
        showLeadingCheck
        checked={value === chosen}
        onSelect={() => onChange({ ...filters, due: { kind: 'preset', preset: value } })}
      >
        {label}
      </MenuItem>
    ))
  }
  const item = (key: string, label: string, filter: AssigneeFilter) => {
    const { assignee } = filters
    // Compared by content, because filterOf makes a new object on each render and an identity
    // check would find nothing.
    const isOn = assignee.some((one) => isSame(one, filter))
    const next = isOn ? assignee.filter((one) => !isSame(one, filter)) : [...assignee, filter]
    return check(key, label, isOn, () => onChange({ ...filters, assignee: next }))
  }
  // The kind in the key keeps a user and an agent with the same id apart, and the "Agent:" prefix
  // does the same for the reader.
  return [
    item('unassigned', FILTERS_COPY.unassigned, { kind: 'unassigned' }),
    ...assignees.map((option) =>
      item(
        `${option.kind}:${option.id}`,
        option.kind === 'agent' ? FILTERS_COPY.agent(option.label) : option.label,
        filterOf(option),
      ),
    ),
  ]
}

/**
 * The id goes under a different name for each kind, so code that compares filters reads it back
 * through idOf.
 */
const filterOf = ({ kind, id }: AssigneeOption): AssigneeFilter =>
  kind === 'user' ? { kind, userId: id } : { kind, agentId: id }
const idOf = (filter: AssigneeFilter) => {
  if (filter.kind === 'unassigned') return ''
  return filter.kind === 'user' ? filter.userId : filter.agentId
}
/**
 * The kinds must match as well as the ids, so a user and an agent sharing an id are different,
 * while two unassigned filters are equal.
 */
const isSame = (one: AssigneeFilter, other: AssigneeFilter) => one.kind === other.kind && idOf(one) === idOf(other)

/**
 * The text beside the field name in a row: the value's label if there is one value, a count such
 * as "2 selected" for more, and nothing for a row without a value yet.
 */
function summaryFor(
  kind: FilterKind,
  { status, assignee, due }: SpaceFilters,
  assignees: readonly AssigneeOption[],
): string {
  if (kind === 'due') {
    // A custom range has no label of its own, so its two ends are shown as they are, such as
    // 2026-03-09..2026-03-15.
    if (due?.kind === 'custom') return `${due.range.start}..${due.range.end}`
    return DUE_PRESETS.find(({ value }) => value === due?.preset)?.label ?? ''
  }
  const chosen = kind === 'status' ? status : assignee
  if (chosen.length > 1) return FILTERS_COPY.selected(chosen.length)
  if (kind === 'status') return status[0] ? humanizeStatusKey(status[0]) : ''
  const [only] = assignee
  if (!only) return ''
  if (only.kind === 'unassigned') return FILTERS_COPY.unassigned
  // An assignee who is not among the options, though still named in the filters, shows as the
  // first eight characters of the id. Agents appear here without the "Agent:" prefix that the menu
  // gives them.
  return assignees.find((option) => isSame(filterOf(option), only))?.label ?? idOf(only).slice(0, 8)
}
