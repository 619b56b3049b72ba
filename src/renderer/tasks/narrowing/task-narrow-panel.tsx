/*
 * Renders the quick filter's card, with sections for status, assignee, due date and folder, a menu
 * of saved filters and a button that clears everything. A choice isn't buffered: it is merged into
 * the current filters and handed to `control.setFilters`, and the ticks are drawn from what
 * `control` holds. The exception is a custom due range, whose days stay in local state until they
 * form a valid range. That state must be dropped when the filters are replaced as a whole, which
 * `openSaved` does by changing the due section's key.
 */
import { type ReactNode, useState } from 'react'
import type { SavedFilter } from '../../../bridge/tasks/saved-views'
import { TASK_DATE_PRESETS } from '../../../bridge/tasks/task-filter'
import type { AssigneeFilter, DueFilter, NarrowingFilters } from '../../../bridge/tasks/task-narrowing'
import { Button } from '../../shared/controls/button'
import { cx } from '../../shared/cx'
import { UNPADDED_FIELD_CLASS } from '../../shared/fields/field-class'
import { toggled } from '../../shared/toggled'
import { TaskIcon } from '../common/task-icon'
import { TASK_DATE_PRESET_LABEL } from '../filters/filter-copy'
import { FilterMenuItem, FilterMenuList } from '../filters/filter-menu'
import { type Anchored, PickerCard } from '../pickers/picker-card'
import { useOpenMenu } from '../pickers/use-open-menu'
import { AssigneeFace, ToneDot } from '../pickers/value-marks'
import { NARROW_COPY } from './narrow-copy'
import type { NarrowOptions } from './narrow-options'
import { TaskSavedFiltersMenu } from './task-saved-filters-menu'
import { filtersNarrow, type NarrowingControl } from './use-view-narrowing'

/** A date field reports a year while it is still being typed, such as 0002. */
const WHOLE_DAY = /^[1-9]\d{3}-\d{2}-\d{2}$/

type TaskNarrowPanelProps = Anchored & { readonly control: NarrowingControl; readonly options: NarrowOptions }

export function TaskNarrowPanel({ control, options: { statuses, people, folders }, ...card }: TaskNarrowPanelProps) {
  const { filters } = control.narrowing
  const savedMenu = useOpenMenu<'saved'>()
  // Serves only as the due section's key; the number itself means nothing.
  const [replacements, setReplacements] = useState(0)
  // Starts from the filters of this render, so two changes made in one event belong in a single
  // call.
  const set = (change: Partial<NarrowingFilters>) => control.setFilters({ ...filters, ...change })

  // Assignees are objects, so they are compared by user id and not by identity. With u1 and u2
  // chosen, toggling u1 leaves one of the two, so it was a removal; toggling u3 leaves both, so u3
  // is added at the end.
  function toggleAssignee(assignee: AssigneeFilter) {
    const others = filters.assignee.filter((other) => userIdOf(other) !== userIdOf(assignee))
    set({ assignee: others.length < filters.assignee.length ? others : [...others, assignee] })
  }
  // Moves the focus to the card first, so that the keyboard stays in the panel.
  function clearAll(button: HTMLElement) {
    button.closest<HTMLElement>('[data-picker-card]')?.focus() // The button is about to go.
    openSaved(null)
  }
  // Whole replacements go through here, also those from the saved filters menu, which gets this
  // function in place of `control.openSaved`. Calling the control directly would leave an old
  // custom range in the due section.
  function openSaved(filter: SavedFilter | null) {
    setReplacements(replacements + 1)
    control.openSaved(filter)
  }

  return (
    <PickerCard {...card} label={NARROW_COPY.panel} width="w-80" keepOpen={savedMenu.card !== null} staysOnScroll tall>
      <header className="sticky top-0 z-1 flex items-center justify-between border-border border-b bg-elevated py-1.5 pr-1.5 pl-3.5">
        <h2 className="type-strong">{NARROW_COPY.panel}</h2>
        <Button variant="quiet" size="small" {...savedMenu.triggerProps('saved')}>
          {NARROW_COPY.saved}
          <TaskIcon name="caret" className="size-3.5" />
        </Button>
      </header>
      {savedMenu.card && <TaskSavedFiltersMenu {...savedMenu.card} control={{ ...control, openSaved }} />}

      {statuses.length > 0 && (
        <Section title={NARROW_COPY.status}>
          {statuses.map(({ key, label, tone }) => (
            <FilterMenuItem
              key={key}
              role="menuitemcheckbox"
              checked={filters.status.includes(key)}
              leading={<ToneDot tone={tone} />}
              onSelect={() => set({ status: toggled(filters.status, key) })}
            >
              {label}
            </FilterMenuItem>
          ))}
        </Section>
      )}
      <Section title={NARROW_COPY.assignee}>
        {[null, ...people].map((person) => (
          <FilterMenuItem
            key={person?.id ?? ''}
            role="menuitemcheckbox"
            checked={filters.assignee.some((assignee) => userIdOf(assignee) === person?.id)}
            leading={<AssigneeFace person={person} people={people} />}
            onSelect={() => toggleAssignee(person ? { kind: 'user', id: person.id } : { kind: 'unassigned' })}
          >
            {person?.name ?? NARROW_COPY.unassigned}
          </FilterMenuItem>
        ))}
      </Section>
      {/* A cleared or opened filter brings its own range. */}
      <DueSection key={replacements} due={filters.due} onDue={(due) => set({ due })} />
      {folders.length > 1 && (
        <Section title={NARROW_COPY.folder}>
          {folders.map(({ id, name }) => (
            <FilterMenuItem
              key={id}
              role="menuitemcheckbox"
              checked={filters.folder.includes(id)}
              onSelect={() => set({ folder: toggled(filters.folder, id) })}
            >
              {name}
            </FilterMenuItem>
          ))}
        </Section>
      )}

      {filtersNarrow(filters) && (
        <div className="sticky bottom-0 -mt-px border-border border-t bg-elevated p-1.5">
          <Button variant="quiet" size="small" onClick={({ currentTarget }) => clearAll(currentTarget)}>
            {NARROW_COPY.clearAll}
          </Button>
        </div>
      )}
    </PickerCard>
  )
}

/**
 * Undefined stands for unassigned. The null entry at the head of the assignee section gives the
 * same through `person?.id`, so the two match without a case of their own.
 */
const userIdOf = (assignee: AssigneeFilter) => (assignee.kind === 'user' ? assignee.id : undefined)

/**
 * `after` is placed below the menu and not in it, because date inputs aren't menu items. The
 * classes lift the inner menu's own height limit, and give buttons a scroll margin so that one
 * scrolled into view isn't covered by the sticky header or footer.
 */
function Section({ title, after, children }: { title: string; after?: ReactNode; children: ReactNode }) {
  return (
    <section
      aria-label={title}
      className="border-border not-last:border-b **:[[role=menu]]:max-h-none **:[button]:scroll-my-12"
    >
      <h3 className="px-3.5 pt-2.5 text-muted type-label">{title}</h3>
      <FilterMenuList label={title}>{children}</FilterMenuList>
      {after}
    </section>
  )
}

/**
 * A null `due` means that no due filter is set.
 */
type DueProps = { readonly due: DueFilter | null; readonly onDue: (due: DueFilter | null) => void }

/** Choosing the custom range changes nothing until both of its days are given. */
function DueSection({ due, onDue }: DueProps) {
  // Kept locally because choosing the custom range has nothing to report yet, and `due` keeps its
  // earlier value until then. It is read from `due` on mount only.
  const [isCustom, setCustom] = useState(due?.kind === 'custom')
  const chosenPreset = due?.kind === 'preset' ? due.preset : null
  return (
    <Section title={NARROW_COPY.due} after={isCustom && <CustomRange due={due} onDue={onDue} />}>
      {[null, ...TASK_DATE_PRESETS].map((preset) => (
        <FilterMenuItem
          key={preset ?? ''}
          role="menuitemradio"
          checked={!isCustom && preset === chosenPreset}
          onSelect={() => {
            // Without this the range inputs would stay open and no preset could show as checked.
            setCustom(false)
            // The entry for any date is null, which `&&` passes on as it is, and so lifts the due
            // filter.
            onDue(preset && { kind: 'preset', preset })
          }}
        >
          {preset ? TASK_DATE_PRESET_LABEL[preset] : NARROW_COPY.anyDue}
        </FilterMenuItem>
      ))}
      <FilterMenuItem role="menuitemradio" checked={isCustom} onSelect={() => setCustom(true)}>
        {NARROW_COPY.custom}
      </FilterMenuItem>
    </Section>
  )
}

/**
 * Holds both ends as they are typed, since half a range can't be expressed as a due filter.
 */
function CustomRange({ due, onDue }: DueProps) {
  const [range, setRange] = useState(due?.kind === 'custom' ? { from: due.from, to: due.to } : { from: '', to: '' })
  function change(next: typeof range) {
    // Done for every edit, also one that isn't reported, or the controlled inputs would jump back.
    setRange(next)
    // Days written this way sort as text, so `<=` compares them by date: 2024-09-30 comes before
    // 2024-10-01, and equal days pass. While the year reads 0002 the pattern fails on its leading
    // zero, and nothing is reported.
    if (WHOLE_DAY.test(next.from) && WHOLE_DAY.test(next.to) && next.from <= next.to) onDue({ kind: 'custom', ...next })
  }
  return (
    <div className="grid grid-cols-2 gap-2 px-3.5 pb-3">
      {(['from', 'to'] as const).map((end) => (
        <label key={end} className="grid gap-1 text-secondary type-caption">
          {NARROW_COPY[end]}
          <input
            type="date"
            value={range[end]}
            {...(end === 'from' ? { max: range.to } : { min: range.from })}
            onChange={({ target }) => change({ ...range, [end]: target.value })}
            className={cx(UNPADDED_FIELD_CLASS, 'min-h-8 min-w-0 px-2')}
          />
        </label>
      ))}
    </div>
  )
}
