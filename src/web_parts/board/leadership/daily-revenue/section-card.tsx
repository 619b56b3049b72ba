/*
 * Lays out one section in one of two shapes. A single table becomes a panel that carries the
 * section's title and aside itself. Otherwise a labelled section holds the title and aside above a
 * grid, with a panel for each table. The aside is built once for both shapes and holds the
 * comparison with the sheet and, for one section id, a disabled button.
 */
import { Check } from 'lucide-react'
import { useId } from 'react'
import { Pill } from '../../../../renderer/shared/controls/pill'
import { cx } from '../../../../renderer/shared/cx'
import { Tooltip } from '../../../kit/overlays/tooltip'
import { CockpitPanel } from '../controls/cockpit-panel'
import { DisabledButton } from '../controls/read-only-controls'
import type { DailyRevenueChip, DailyRevenueSection } from './daily-revenue-payload'
import { DAILY_REVENUE_BOARD_COPY as COPY, chipText } from './daily-revenue-texts'
import { SectionTable } from './section-table'

const CHIP_TONE = { matches: 'green', off: 'amber', not_in_sheet: 'gray', no_sheet: 'gray' } as const

/** One table is a panel of its own. Several stand side by side under the section's heading. */
export function SectionCard({ section }: { readonly section: DailyRevenueSection }) {
  const { id, title, tables } = section
  // Only the second layout uses this id, but a hook has to run before the early return to keep the
  // order of hooks the same on each render.
  const headingId = useId()
  const aside = <SectionAside section={section} />
  const [only, ...others] = tables
  // With no tables `only` is undefined, so an empty section takes the second layout: its heading
  // and aside over an empty grid.
  if (only && others.length === 0) {
    return (
      <CockpitPanel title={title} region={id} aside={aside} headingGrows={false}>
        <SectionTable table={only} />
      </CockpitPanel>
    )
  }
  // A table without a title borrows the section's. Table ids are the keys and a part of the region
  // names, so they must differ within a section.
  return (
    <section aria-labelledby={headingId} data-parity-region={id} className="@container grid min-w-0 gap-3">
      <div className="flex min-h-8 flex-wrap items-center gap-2">
        <h2 id={headingId} className="wrap-anywhere min-w-0 type-title">
          {title}
        </h2>
        {aside}
      </div>
      <div
        className={cx(
          'grid min-w-0 items-start gap-4',
          id === 'stripe' ? '@4xl:grid-cols-[3fr_2fr]' : '@4xl:grid-cols-2',
        )}
      >
        {tables.map((table) => (
          <CockpitPanel key={table.id} title={table.title || title} region={`${id}-${table.id}`} headingLevel={3}>
            <SectionTable table={table} />
          </CockpitPanel>
        ))}
      </div>
    </section>
  )
}

/**
 * A null chip draws nothing. The button depends on the section's id alone, so it shows with or
 * without a chip.
 */
function SectionAside({ section: { id, chip } }: { readonly section: DailyRevenueSection }) {
  return (
    <>
      {chip && <SheetChip chip={chip} />}
      {id === 'still_to_collect' && (
        <span className="ml-auto">
          <DisabledButton primary tip={COPY.inboxNotConnected}>
            {COPY.addFromInbox}
          </DisabledButton>
        </span>
      )}
    </>
  )
}

/** Whether the sheet agrees. */
function SheetChip({ chip }: { readonly chip: DailyRevenueChip }) {
  // The check mark is hidden from screen readers, since the label already says that the sheet
  // agrees.
  const { label, tip } = chipText(chip)
  return (
    <Tooltip label={tip} tapToOpen>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard reads the tooltip from here. */}
      <span role="note" tabIndex={0} className="inline-flex rounded-full">
        <Pill tone={CHIP_TONE[chip.state]}>
          {chip.state === 'matches' && <Check aria-hidden strokeWidth={2} />}
          <span>{label}</span>
        </Pill>
      </span>
    </Tooltip>
  )
}
