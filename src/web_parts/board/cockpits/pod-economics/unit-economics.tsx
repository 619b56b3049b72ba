/*
 * Draws a table of what each deliverable costs and earns, with one group of three columns for each
 * entry of COMBOS. The headers and the body both walk COMBOS in its own order, and its keys also
 * pick the cells out of a row, which keeps figures under their headings. The first column stays in
 * place while the table scrolls sideways.
 */
import { memo } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { CockpitPanel } from '../../leadership/controls/cockpit-panel'
import { formatUsd } from '../../leadership/view/figure-texts'
import { TableScroller } from '../shared/table-scroller'
import { BlankCell } from './blank-cell'
import { COMBOS, POD_ECONOMICS_SECTIONS_COPY } from './pod-economics-copy'
import { formatPct } from './pod-economics-model'
import type { UnitEconomicsCell, UnitEconomicsRow } from './pod-economics-view'
import { NUMBER_CELL_CLASS, PINNED_CELL_CLASS, SourceAmount, SourceFigure } from './sheet-cells'

const COPY = POD_ECONOMICS_SECTIONS_COPY
/**
 * Exclusive: 29.9 counts as thin, 30 doesn't.
 */
const THIN_PROFIT_PCT = 30
/**
 * The length has to stay at three, to agree with `colSpan={3}` in the header and the three figures
 * in ComboCells. The texts also serve as React keys, so they must differ.
 */
const COMBO_HEADERS = ['Cost', 'Profit', '%'] as const
const HEAD_CLASS = 'px-3 py-2 text-secondary type-label'
const NUMBER_HEAD_CLASS = cx(HEAD_CLASS, 'text-right')

/**
 * Gives a yes or no and not a class; ComboCells turns it into the warning colour.
 */
const profitTone = (profitPct: number) => profitPct < THIN_PROFIT_PCT

/**
 * Deliverable and Price span both header rows, so the second row holds nothing but the combo
 * columns. A note that is an empty string adds no line under the name.
 */
export const UnitEconomics = memo(function UnitEconomics({ rows }: { readonly rows: readonly UnitEconomicsRow[] }) {
  return (
    <CockpitPanel title={COPY.unitEconomics} region="unit-economics">
      <TableScroller className="rounded-card border border-border bg-surface">
        <table aria-label={COPY.unitEconomics} className="w-full min-w-200">
          <thead>
            <tr>
              <th scope="col" rowSpan={2} className={cx(HEAD_CLASS, 'sticky left-0 z-1 bg-surface text-left')}>
                Deliverable
              </th>
              <th scope="col" rowSpan={2} className={NUMBER_HEAD_CLASS}>
                Price
              </th>
              {COMBOS.map(({ key, label }) => (
                <th key={key} scope="colgroup" colSpan={3} className={cx(HEAD_CLASS, 'pb-0 text-center')}>
                  {label}
                </th>
              ))}
            </tr>
            <tr>
              {COMBOS.flatMap(({ key }) =>
                COMBO_HEADERS.map((header) => (
                  <th key={`${key} ${header}`} scope="col" className={NUMBER_HEAD_CLASS}>
                    {header}
                  </th>
                )),
              )}
            </tr>
          </thead>
          <tbody>
            {rows.map((row, place) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two deliverables can have one name.
              <tr key={`${place} ${row.deliverable}`}>
                <th scope="row" className={PINNED_CELL_CLASS}>
                  {row.deliverable}
                  {row.note !== '' && <span className="block font-normal text-muted type-caption">{row.note}</span>}
                </th>
                <td className={NUMBER_CELL_CLASS}>
                  <SourceAmount source={`Unit Econs · ${row.deliverable} · Pricing`} amount={row.price} />
                </td>
                {COMBOS.map(({ key }) => (
                  <ComboCells key={key} cell={row[key]} deliverable={row.deliverable} combo={key} />
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </TableScroller>
    </CockpitPanel>
  )
})

interface ComboCellsProps {
  readonly cell: UnitEconomicsCell
  readonly deliverable: string
  readonly combo: string
}

/**
 * Returns an array of three cells without a wrapper, so it has to stand directly in a table row.
 */
function ComboCells({ cell, deliverable, combo }: ComboCellsProps) {
  // Both cases draw three blanks, one for each header, as fewer would shift the combos that follow
  // to the left. Only 'none' explains itself with a title.
  if (cell === null || cell === 'none') {
    return COMBO_HEADERS.map((header) => (
      <td key={header} data-combo={combo} className={NUMBER_CELL_CLASS}>
        <BlankCell title={cell === 'none' ? COPY.noCombo : undefined} />
      </td>
    ))
  }
  const { cost, profit, profitPct } = cell
  // `word` goes into the source label and is the key, which is why it says 'Profit %' where the
  // header has '%'. Only the percentage can take the warning colour: a profitPct of 25 does, and
  // the amounts beside it stay plain.
  const figures = [
    { word: 'Cost', text: formatUsd(cost) },
    { word: 'Profit', text: formatUsd(profit) },
    { word: 'Profit %', text: formatPct(profitPct), look: profitTone(profitPct) && 'text-warning' },
  ]
  return figures.map(({ word, text, look }) => (
    <td key={word} data-combo={combo} className={cx(NUMBER_CELL_CLASS, look)}>
      <SourceFigure source={`Unit Econs · ${deliverable} · ${word}`}>{text}</SourceFigure>
    </td>
  ))
}
