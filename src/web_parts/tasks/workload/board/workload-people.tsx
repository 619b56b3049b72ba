/*
 * Lists people one below the other, each as a block with a total, a summary of the weeks and the
 * bars. The blocks arrive already worked out, and nothing is added up here: the code chooses what
 * to show and passes the figures to shared text helpers and meters. Bars are drawn by the same
 * kind of renderBar as in the grid.
 */
import { cx } from '../../../../renderer/shared/cx'
import { weekRangeLabel } from '../model/weeks'
import type { PeopleBlock } from '../model/workload-rows'
import {
  busiestWeekText,
  hoursText,
  peopleCapacityText,
  peopleHeaderText,
  WORKLOAD_REDESIGN_COPY,
} from '../workload-copy'
import { type CapacityChooser, PersonLoad, WorkloadAvatar, WorkloadMeter } from './load-parts'
import type { RenderBar } from './workload-grid'

/**
 * The capacity chooser and renderBar pass unchanged through each block; rangeText is used in the
 * line at the top.
 */
type WorkloadPeopleProps = {
  readonly blocks: readonly PeopleBlock[]
  readonly rangeText: string
  readonly capacity: CapacityChooser
  readonly renderBar: RenderBar
}

/** One block for each person, over all weeks. */
export function WorkloadV3People({ blocks, rangeText, capacity, renderBar }: WorkloadPeopleProps) {
  return (
    <div>
      <p className="pb-2 text-secondary">{peopleHeaderText(rangeText)}</p>
      <div className="grid gap-3">
        {blocks.map((block) => (
          <PersonBlock key={block.person.key} block={block} capacity={capacity} renderBar={renderBar} />
        ))}
      </div>
    </div>
  )
}

type PersonBlockProps = Pick<WorkloadPeopleProps, 'capacity' | 'renderBar'> & { readonly block: PeopleBlock }

/**
 * Bars get null for their cell, and with a null cell useBarDrag returns no handlers. The wrapper
 * is left out when there are no bars, so no empty gap remains.
 */
function PersonBlock({ block, capacity, renderBar }: PersonBlockProps) {
  const { person, bars } = block
  return (
    <section aria-label={person.label} className="rounded-card border border-border bg-surface p-4">
      <header className="mb-3 flex items-center gap-2.5">
        <WorkloadAvatar person={person} />
        <h2 dir="auto" data-tip-cut className="min-w-0 grow truncate text-left type-heading">
          {person.label}
        </h2>
        <PersonLoad of={block} capacity={capacity} />
      </header>
      <PersonSummary block={block} />
      {bars.length > 0 && <div className="mt-3 flex flex-wrap gap-1.5">{bars.map((bar) => renderBar(bar, null))}</div>}
    </section>
  )
}

/**
 * Two capacities are in use: the wide meter takes the total for the whole range, the small ones
 * take that of a single week. The small meters are hidden from screen readers, which get the texts
 * instead. "Nothing due" needs both no busiest week and no bars, so a person with bars but no
 * busiest week gets neither text.
 */
function PersonSummary({ block }: { readonly block: PeopleBlock }) {
  // `over` is about the total; the one of each week is renamed isOver below, to keep them apart.
  const { totalMs, capacityHours, capacityTotalHours, over, weeks, busiest, bars } = block
  return (
    <>
      <WorkloadMeter valueMs={totalMs} capacityHours={capacityTotalHours} over={over} />
      <div className="mt-2 flex flex-wrap items-center gap-x-4 gap-y-1 text-muted type-caption">
        <span>
          <strong className="font-semibold text-primary">{hoursText(totalMs)}</strong>{' '}
          {peopleCapacityText(capacityTotalHours, weeks.length, capacityHours)}
        </span>
        {busiest && (
          <span className={cx(busiest.over && 'text-destructive')}>
            {busiestWeekText(weekRangeLabel(busiest.weekStart), busiest.loadMs, capacityHours)}
          </span>
        )}
        {!busiest && bars.length === 0 && <span>{WORKLOAD_REDESIGN_COPY.nothingDue}</span>}
        <span aria-hidden className="ml-auto flex gap-1">
          {weeks.map(({ weekStart, loadMs, over: isOver }) => (
            <WorkloadMeter
              key={weekStart}
              valueMs={loadMs}
              capacityHours={capacityHours}
              over={isOver}
              className="w-8"
            />
          ))}
        </span>
      </div>
    </>
  )
}
