/*
 * Draws a heatmap with a row for each person and a column for each brand, as concept counts or as
 * cost bands. Head, cells and foot are tied together only by a brand's place in the brands array:
 * the concept counts, the cost levels and the touches are all read by that index. Switching the
 * view changes texts and shades but leaves the prepared rows as they are. A brand list in another
 * order than the people's figures would put them under the wrong names.
 */
import { memo, useMemo, useState } from 'react'
import { SegmentedRadio } from '../../../../renderer/shared/controls/segmented-radio'
import { cx } from '../../../../renderer/shared/cx'
import { CockpitPanel } from '../../leadership/controls/cockpit-panel'
import { formatPlain } from '../../leadership/view/figure-texts'
import { formatCompactUsd } from '../shared/cockpit-figures'
import { TableScroller } from '../shared/table-scroller'
import { BlankCell } from './blank-cell'
import { conceptLevel, costBand, type HeatmapPerson, heatmapPeople, touchesPerBrand } from './heatmap'
import { POD_ECONOMICS_SECTIONS_COPY } from './pod-economics-copy'
import type { PodEconomicsBrand, PodEconomicsPerson } from './pod-economics-view'
import { PINNED_CELL_CLASS } from './sheet-cells'

const COPY = POD_ECONOMICS_SECTIONS_COPY
const VIEWS = [
  { value: 'concepts', label: COPY.concepts },
  { value: 'money', label: COPY.money },
] as const
/**
 * Taken from VIEWS, so a new option there widens the state's type too.
 */
type HeatmapView = (typeof VIEWS)[number]['value']

/** None, then four that grow stronger. */
const LEVEL_CLASS = ['text-muted', 'bg-accent/10', 'bg-accent/20', 'bg-accent/30', 'bg-accent/40']
/**
 * The level that each legend label stands for, by place: the first label gets the unshaded class,
 * the fifth the strongest.
 */
const LEGEND_LEVELS = [0, 1, 2, 3, 4]
/**
 * The border has the colour of the surface, so it shows as a gap between the shaded cells.
 */
const HEAT_CELL_CLASS = 'h-8 min-w-10 border border-surface px-1 text-center tabular-nums type-caption'

interface BrandByPersonProps {
  readonly brands: readonly PodEconomicsBrand[]
  readonly people: readonly PodEconomicsPerson[]
}

/** It holds thousands of cells, and depends on no assumption: it isn't rendered again while one is typed. */
export const BrandByPerson = memo(function BrandByPerson({ brands, people }: BrandByPersonProps) {
  const [view, setView] = useState<HeatmapView>('concepts')
  // Memoized for the sake of touches as well: a new rows array on each render would have them
  // counted again.
  const rows = useMemo(() => heatmapPeople(people), [people])
  // One count for each brand by place; a place without one shows as 0 in the foot.
  const touches = useMemo(() => touchesPerBrand(brands, rows), [brands, rows])
  const isMoney = view === 'money'
  const aside = <SegmentedRadio label={COPY.viewSwitch} options={VIEWS} value={view} onChange={setView} />
  return (
    <CockpitPanel title={COPY.brandByPerson} region="brand-person-matrix" aside={aside}>
      <TableScroller className="rounded-card border border-border bg-surface p-3 contain-content">
        <table aria-label={COPY.brandByPerson} className="border-separate border-spacing-0">
          <thead>
            <tr>
              <td className={PINNED_CELL_CLASS} />
              {brands.map(({ name }, place) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: two brands can have one name.
                <th key={place} scope="col" className="h-36 px-1 pb-2 align-bottom font-normal type-caption">
                  <span data-tip-cut className="inline-block max-h-32 rotate-180 truncate [writing-mode:vertical-rl]">
                    {name}
                  </span>
                </th>
              ))}
            </tr>
          </thead>
          <tbody>
            {rows.map((person, place) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two people can have one name.
              <PersonRow key={`${place} ${person.name}`} {...{ person, brands, isMoney }} />
            ))}
          </tbody>
          <tfoot>
            <tr>
              <th scope="row" className={PINNED_CELL_CLASS}>
                {isMoney ? COPY.talentRow : COPY.touchesRow}
              </th>
              {brands.map(({ talentCost }, place) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: two brands can have one name.
                <td key={place} className={cx(HEAT_CELL_CLASS, 'font-semibold')}>
                  {isMoney ? formatCompactUsd(talentCost) : formatPlain(touches[place] ?? 0)}
                </td>
              ))}
            </tr>
          </tfoot>
        </table>
      </TableScroller>
      <HeatmapLegend isMoney={isMoney} />
    </CockpitPanel>
  )
})

interface PersonRowProps {
  readonly person: HeatmapPerson
  readonly brands: readonly PodEconomicsBrand[]
  readonly isMoney: boolean
}

/**
 * Walks the brands and not the person's own arrays, so a row has as many cells as the head even
 * where those arrays are shorter.
 */
function PersonRow({ person, brands, isMoney }: PersonRowProps) {
  return (
    <tr>
      <th scope="row" className={cx(PINNED_CELL_CLASS, 'whitespace-nowrap')}>
        {person.name}
      </th>
      {brands.map((_, place) => {
        const concepts = person.conceptsByBrand[place]
        // Missing and null become one null, which means that the cost is unknown. A cost level of
        // 0 is kept, as ?? replaces only null and undefined.
        const costLevel = person.costLevelByBrand[place] ?? null
        const band = costLevel === null ? null : costBand(costLevel)
        // Without concepts the cell is level 0 in both views, even if a cost level exists. With 3
        // concepts and no cost level, the money view gets a null level: the class falls back to
        // the unshaded one and CostMark draws a blank cell. The concept view shades the same cell
        // by conceptLevel(3).
        const level = !concepts ? 0 : isMoney ? band : conceptLevel(concepts)
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: two brands can have one name.
          <td key={place} className={cx(HEAT_CELL_CLASS, LEVEL_CLASS[level ?? 0])}>
            {concepts && isMoney ? <CostMark band={band} /> : formatPlain(concepts ?? 0)}
          </td>
        )
      })}
    </tr>
  )
}

/**
 * The amount itself isn't printed. The dot is hidden from screen readers and the band shows only
 * as a shade, so the hidden text says it in words: band 3 gives "Cost band 3 of 4".
 */
function CostMark({ band }: { readonly band: number | null }) {
  // There was work but its cost is unknown, which must not look like the 0 of a person without
  // concepts.
  if (band === null) return <BlankCell />
  return (
    <>
      <span aria-hidden>·</span>
      <span className="sr-only">Cost band {band} of 4</span>
    </>
  )
}

/**
 * Labels and LEGEND_LEVELS pair up by place, so the labels of either view have to run from none to
 * strongest. The swatches use LEVEL_CLASS like the cells, so a changed shade shows in both.
 */
function HeatmapLegend({ isMoney }: { readonly isMoney: boolean }) {
  const labels = isMoney ? COPY.moneyLegend : COPY.conceptLegend
  return (
    <div className="flex flex-wrap items-center gap-x-4 gap-y-1 text-secondary type-caption">
      {labels.map((label, entry) => (
        <span key={label} className="flex items-center gap-1.5">
          <span
            aria-hidden
            className={cx('size-3 rounded-tick border border-border', LEVEL_CLASS[LEGEND_LEVELS[entry] ?? 1])}
          />
          {label}
        </span>
      ))}
      <span className="text-muted">{isMoney ? COPY.moneyLegendNote : COPY.conceptLegendNote}</span>
    </div>
  )
}
