/*
 * Lets the person choose one of up to three segments and narrow two of them through menus. All
 * choices live in the caller's `filters`: a press builds a whole new filters object and hands it
 * to `onChange`, and the next render draws the checks from it. The menus are plain lists of
 * entries prepared in `InboxSegments`, and `SegmentMenu` draws them without knowing what they
 * filter.
 */
import { Fragment, type ReactNode } from 'react'
import { INBOX_ITEM_KINDS } from '../../../bridge/inbox/inbox-list'
import { INBOX_PRIORITIES } from '../../../bridge/inbox/inbox-tasks'
import { heldBack } from '../../shared/controls/held-back'
import { cx } from '../../shared/cx'
import { MenuRow, PopupMenu } from '../../shared/overlays/popup-menu'
import { usePopupMenu } from '../../shared/overlays/use-popup-menu'
import { PRIORITY_LABELS } from '../../shared/tasks/priority-labels'
import { toggled } from '../../shared/toggled'
import type { InboxFilters } from '../data/inbox-filters'
import { INBOX_KIND_LABELS } from '../inbox-copy'
import { InboxAgentFace } from '../rows/inbox-faces'
import { ChevronIcon } from './inbox-views-list'

const SEGMENTS_COPY = {
  show: 'Show',
  all: 'Intelligent',
  mine: 'My tasks',
  agents: 'Agents',
  allOptions: 'Intelligent options',
  allOptionsReason: "Choosing the order isn't available in the app yet.",
  mineOptions: 'My tasks options',
  agentsOptions: 'Agents options',
  status: 'Status',
  priority: 'Priority',
  allKinds: 'All',
  allAgents: 'All agents',
  filtered: 'A filter is set',
}

const TALLEST_MENU_PX = 440
const PART_CLASS =
  'min-h-6.5 -outline-offset-2 transition-colors duration-80 usable:hover:bg-hover any-pointer-coarse:min-h-11'
/**
 * `relative` is what the dot for a set filter is placed against.
 */
const CHEVRON_CLASS = cx(
  PART_CLASS,
  'relative grid w-6 place-items-center unusable:cursor-not-allowed unusable:opacity-50',
)

type Props = {
  readonly filters: InboxFilters
  readonly onChange: (filters: InboxFilters) => void
  /**
   * The statuses to offer. Those already chosen in `filters` are added to them, and a label in
   * both appears once.
   */
  readonly statuses: readonly string[]
  readonly agents: readonly { readonly name: string; readonly picture: string | null }[]
  readonly withMyTasks?: boolean
}

/**
 * One row of a segment's menu. `heading` is drawn above the row by `SegmentMenu`, and the other
 * fields except `onPick` go to the row as they are.
 */
type MenuEntry = {
  readonly label: string
  readonly checked: boolean
  readonly onPick: () => void
  readonly multiple?: boolean
  readonly icon?: ReactNode
  /** Starts a group, under a heading or a rule. */
  readonly heading?: string
  readonly ruleAbove?: boolean
}

/** Everything, only the person's tasks, or only the agents' items. Each has a menu that narrows it further. */
export function InboxSegments({ filters, onChange, statuses, agents, withMyTasks = true }: Props) {
  // Returns a handler and changes nothing yet. The changes are laid over the filters of this
  // render, so `set({ kind: 'all' })` leaves the agent, the statuses and the segment alone.
  const set = (changes: Partial<InboxFilters>) => () => onChange({ ...filters, ...changes })

  // A chosen value stays on offer after its last row has gone, or it could never be taken off.
  const taskEntries: MenuEntry[] = [
    ...[...new Set([...statuses, ...filters.statuses])].map((label, index) => ({
      label,
      multiple: true,
      heading: index === 0 ? SEGMENTS_COPY.status : undefined,
      checked: filters.statuses.includes(label),
      onPick: set({ statuses: toggled(filters.statuses, label) }),
    })),
    ...INBOX_PRIORITIES.map((priority, index) => ({
      label: PRIORITY_LABELS[priority],
      multiple: true,
      heading: index === 0 ? SEGMENTS_COPY.priority : undefined,
      checked: filters.priorities.includes(priority),
      onPick: set({ priorities: toggled(filters.priorities, priority) }),
    })),
  ]
  // The way back from a single agent, with a rule above it that parts the agents from the kinds.
  const allAgents = {
    label: SEGMENTS_COPY.allAgents,
    ruleAbove: true,
    checked: filters.agent === 'all',
    onPick: set({ agent: 'all' }),
  }
  // Two separate choices share this menu: one kind and one agent, so two rows are checked when
  // both have a row. The row for all agents also appears when the list of agents is empty but one
  // is still chosen, as that choice couldn't be undone otherwise. With no agents and no choice,
  // just the kinds are listed.
  const agentEntries: MenuEntry[] = [
    { label: SEGMENTS_COPY.allKinds, checked: filters.kind === 'all', onPick: set({ kind: 'all' }) },
    ...INBOX_ITEM_KINDS.map((kind) => ({
      label: INBOX_KIND_LABELS[kind],
      checked: filters.kind === kind,
      onPick: set({ kind }),
    })),
    ...(agents.length > 0 || filters.agent !== 'all' ? [allAgents] : []),
    ...agents.map(({ name, picture }) => ({
      label: name,
      icon: <InboxAgentFace name={name} src={picture} size={16} />,
      checked: filters.agent === name,
      onPick: set({ agent: name }),
    })),
  ]

  // Called as a function and not used as a component. A component defined in here would be a new
  // type on every render, so React would mount the menus afresh and an open one would close at
  // each pick. The `id` is also the key of the label in `SEGMENTS_COPY`.
  const segment = (id: InboxFilters['segment'], options: ReactNode) => (
    <div className={cx('flex', filters.segment === id ? 'bg-selected text-primary' : 'text-secondary')}>
      {/* biome-ignore lint/a11y/useSemanticElements: each is a tab stop of its own, like the menus between them. */}
      <button
        type="button"
        role="radio"
        aria-checked={filters.segment === id}
        onClick={set({ segment: id })}
        className={cx(PART_CLASS, 'pr-1 pl-3 type-caption')}
      >
        {SEGMENTS_COPY[id]}
      </button>
      {options}
    </div>
  )
  // Choosing a segment keeps the filters of the others, so a dot can show on a segment that isn't
  // selected. These two flags are what tells the person so.
  const filtersTasks = filters.statuses.length > 0 || filters.priorities.length > 0
  const filtersItems = filters.kind !== 'all' || filters.agent !== 'all'

  return (
    <div
      role="radiogroup"
      aria-label={SEGMENTS_COPY.show}
      className="flex shrink-0 divide-x divide-border overflow-hidden rounded-control border border-border bg-surface"
    >
      {segment(
        'all',
        <button
          type="button"
          aria-label={SEGMENTS_COPY.allOptions}
          className={CHEVRON_CLASS}
          {...heldBack(SEGMENTS_COPY.allOptionsReason)}
        >
          <ChevronIcon />
        </button>,
      )}
      {withMyTasks &&
        segment('mine', <SegmentMenu label={SEGMENTS_COPY.mineOptions} entries={taskEntries} on={filtersTasks} />)}
      {segment('agents', <SegmentMenu label={SEGMENTS_COPY.agentsOptions} entries={agentEntries} on={filtersItems} />)}
    </div>
  )
}

type MenuProps = { readonly label: string; readonly entries: readonly MenuEntry[]; readonly on: boolean }

/** It stays open after a pick, so that several can be made. */
function SegmentMenu({ label, entries, on }: MenuProps) {
  // The count has to match the rows drawn below, whose indexes also serve for their ids and refs.
  // Headings aren't counted, since they are part of an entry and not entries themselves.
  const menu = usePopupMenu({ itemCount: entries.length, align: 'left', tallest: TALLEST_MENU_PX })
  return (
    <div {...menu.rootProps} className="flex">
      <button
        type="button"
        {...menu.triggerProps}
        aria-label={label}
        aria-description={on ? SEGMENTS_COPY.filtered : undefined}
        data-tip={label}
        className={CHEVRON_CLASS}
      >
        <ChevronIcon />
        {on && <span className="absolute top-1 right-0.5 size-1.5 rounded-full bg-accent" />}
      </button>
      {menu.open && (
        <PopupMenu menu={menu} label={label}>
          {entries.map(({ heading, onPick, ...entry }, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a status and a priority may have one label.
            <Fragment key={index}>
              {heading && <p className="px-3.5 pt-2 pb-1 text-muted type-label">{heading}</p>}
              <MenuRow
                {...entry}
                id={`${menu.menuId}-${index}`}
                ref={(element) => {
                  // Each row is stored at its place among the entries, and React sets the place
                  // back to null when the row goes.
                  menu.itemRefs.current[index] = element
                }}
                onChoose={onPick}
              />
            </Fragment>
          ))}
        </PopupMenu>
      )}
    </div>
  )
}
