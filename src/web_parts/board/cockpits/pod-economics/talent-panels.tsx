/*
 * Draws two tables about people: the roster with pay, load and idle cost, and the list of spare
 * capacity. Footers and the spare rows arrive already worked out; what is decided here is how a
 * figure looks and when it gives way to a blank. That depends on the person's `missing` field
 * together with the single value, and pay is hidden sooner than counts are. Rows are keyed by
 * place and name, as names can repeat.
 */
import { memo } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { CockpitPanel, CockpitTable } from '../../leadership/controls/cockpit-panel'
import type { RosterFooterFigures, SpareCapacityFigures } from '../../leadership/pod-economics/roster-figures'
import { formatPlain, formatUsd } from '../../leadership/view/figure-texts'
import { BlankCell } from './blank-cell'
import { POD_ECONOMICS_TABLE_COPY, SPARE_CAPACITY_HEADERS, TALENT_ROSTER_HEADERS } from './pod-economics-copy'
import { clampPct } from './pod-economics-model'
import type { PodEconomicsPerson } from './pod-economics-view'
import { CELL_CLASS, LEAD_CELL_CLASS, NUMBER_CELL_CLASS, SourceAmount, SourceFigure, ToneTag } from './sheet-cells'

const COPY = POD_ECONOMICS_TABLE_COPY
/**
 * Numeric columns are named by their header text, so a header reworded in TALENT_ROSTER_HEADERS
 * has to be reworded here too.
 */
const ROSTER_NUMERIC_HEADERS: ReadonlySet<string> = new Set([
  ...['Monthly cost', 'Brands', 'Concepts / wk', 'Capacity / wk', 'Utilization', 'Absorbed', 'Idle'],
])
const SPARE_NUMERIC_HEADERS: ReadonlySet<string> = new Set(['Free / wk', 'Idle / mo'])

/**
 * Exclusive: 69 is amber, while 70 has no tone.
 */
const UNDER_PCT = 70
/**
 * The classes are written out whole because Tailwind finds them by scanning the source; names put
 * together from parts at run time would get no styles.
 */
const TONE_LOOK = {
  amber: { text: 'text-warning', bar: 'bg-warning' },
  red: { text: 'text-destructive', bar: 'bg-destructive' },
}

/**
 * From 70 up to and including 100 there is no tone: 65 gives amber, 85 gives null and 101 gives
 * red.
 */
function utilisationTone(pct: number): keyof typeof TONE_LOOK | null {
  if (pct > 100) return 'red'
  return pct < UNDER_PCT ? 'amber' : null
}

/**
 * Looks for the word anywhere in the pay basis, in upper or lower case. A null basis counts as not
 * per concept. The result picks the wording of a blank and doesn't hide a value.
 */
const isPerConcept = ({ payBasis }: PodEconomicsPerson) => /concept/i.test(payBasis ?? '')

interface TalentRosterProps {
  readonly people: readonly PodEconomicsPerson[]
  readonly footer: RosterFooterFigures
}

/**
 * The footer has to fill the same ten columns as a row: the label, 4 empty, the touches under the
 * weekly concepts, 3 for their caption, and the idle cost. Adding a column to the roster means
 * changing one of these spans as well.
 */
export const TalentRoster = memo(function TalentRoster({ people, footer }: TalentRosterProps) {
  return (
    <CockpitPanel title={COPY.talentRoster} region="talent-roster">
      <CockpitTable headers={TALENT_ROSTER_HEADERS} numericHeaders={ROSTER_NUMERIC_HEADERS} minWidthClass="min-w-240">
        <tbody>
          {people.map((person, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two people can have one name.
            <TalentRosterRow key={`${place} ${person.name}`} person={person} />
          ))}
        </tbody>
        <tfoot>
          <tr className="font-semibold">
            <th scope="row" className={cx(LEAD_CELL_CLASS, 'font-semibold')}>
              {footer.label}
            </th>
            <td colSpan={4} className={CELL_CLASS} />
            <td className={NUMBER_CELL_CLASS}>{formatPlain(footer.touches)}</td>
            <td colSpan={3} className={cx(CELL_CLASS, 'font-normal text-muted')}>
              {COPY.touches}
            </td>
            <td className={NUMBER_CELL_CLASS}>
              <SourceAmount source="Pod Economics · UNABSORBED RETAINER CAPACITY (idle)" amount={footer.idleCost} />
            </td>
          </tr>
        </tfoot>
      </CockpitTable>
      <p className="flex flex-wrap items-center gap-x-4 gap-y-1 text-secondary type-caption">
        <span>
          <ToneTag tone="amber">{COPY.underLegend}</ToneTag> {COPY.underLegendText}
        </span>
        <span>
          <ToneTag tone="red">{COPY.overLegend}</ToneTag> {COPY.overLegendText}
        </span>
      </p>
    </CockpitPanel>
  )
})

/** Rendered again only when the roster itself changes. */
const TalentRosterRow = memo(function TalentRosterRow({ person }: { readonly person: PodEconomicsPerson }) {
  // The memo compares `person` by identity, so a person changed in place would keep the old row on
  // screen.
  const { name, role, payBasis, monthlyCost, brands, conceptsPerWeek, capacityPerWeek, absorbed, note } = person
  // Why the capacity is blank: someone paid per concept gets a wording of their own, anyone else
  // the general one.
  const noCapacity = isPerConcept(person) ? COPY.perConceptNoCapacity : COPY.blank
  return (
    <tr data-person={name}>
      <th scope="row" className={LEAD_CELL_CLASS}>
        {name}
      </th>
      <td className={CELL_CLASS}>{role ?? <BlankCell />}</td>
      <td className={CELL_CLASS}>{payBasis ?? <BlankCell />}</td>
      <PayCell
        person={person}
        value={monthlyCost}
        blankTitle={note ? `${note} ${COPY.salaryBlank}` : COPY.salaryBlank}
      />
      <CountCell person={person} value={brands} />
      <CountCell person={person} value={conceptsPerWeek} />
      <CountCell person={person} value={capacityPerWeek} blankTitle={noCapacity} />
      <UtilisationCell person={person} />
      <PayCell person={person} value={absorbed} blankTitle={COPY.blank} />
      <td className={NUMBER_CELL_CLASS}>
        <IdleCost person={person} />
      </td>
    </tr>
  )
})

/**
 * A null value is drawn as a blank by both cells that take these props, but they differ in when
 * `blankTitle` is used: PayCell gives it when the person has something missing, CountCell when
 * just this value is null.
 */
interface ValueCellProps {
  readonly person: PodEconomicsPerson
  readonly value: number | null
  readonly blankTitle?: string
}

/** Blank as soon as one input of the person is. */
function PayCell({ person, value, blankTitle }: ValueCellProps) {
  // Hides the amount even if there is one, as soon as `missing` is anything but null. When nothing
  // is missing and the value alone is null, the blank has no title.
  const isBlank = person.missing !== null
  return (
    <td className={NUMBER_CELL_CLASS}>
      {isBlank || value === null ? <BlankCell title={isBlank ? blankTitle : undefined} /> : formatUsd(value)}
    </td>
  )
}

function CountCell({ person, value, blankTitle }: ValueCellProps) {
  // Less strict than PayCell: with `missing` set to something other than 'all', a brand count of 2
  // still shows while the monthly cost is blank. With 'all', the title is left off.
  const hasNothing = person.missing === 'all'
  return (
    <td className={NUMBER_CELL_CLASS}>
      {hasNothing || value === null ? <BlankCell title={hasNothing ? undefined : blankTitle} /> : formatPlain(value)}
    </td>
  )
}

function UtilisationCell({ person }: { readonly person: PodEconomicsPerson }) {
  const { utilisationPct, missing } = person
  // Null is handled before the tone is worked out, because utilisationTone needs a number. With
  // 'all' missing the blank has no title, as in CountCell.
  if (missing === 'all' || utilisationPct === null) {
    const title = isPerConcept(person) ? COPY.perConceptNoUtilisation : COPY.blank
    return (
      <td className={NUMBER_CELL_CLASS}>
        <BlankCell title={missing === 'all' ? undefined : title} />
      </td>
    )
  }
  // Colours the text and the bar alike; without a tone the bar falls back to the accent colour.
  // The text keeps the real number, so 120 reads 120% in red, and just the bar's width goes
  // through `clampPct`.
  const tone = utilisationTone(utilisationPct)
  return (
    <td className={NUMBER_CELL_CLASS}>
      <span className={tone ? TONE_LOOK[tone].text : undefined}>{formatPlain(utilisationPct)}%</span>
      <span aria-hidden className="mt-1 block h-1 overflow-hidden rounded-full bg-subtle">
        <span
          className={cx('block h-full rounded-full', tone ? TONE_LOOK[tone].bar : 'bg-accent')}
          style={{ width: `${clampPct(utilisationPct)}%` }}
        />
      </span>
    </td>
  )
}

/**
 * Goes blank only for 'all' or a null amount, so somebody with other things missing can have an
 * idle cost beside blank pay cells.
 */
function IdleCost({ person: { name, missing, idlePerMonth } }: { readonly person: PodEconomicsPerson }) {
  if (missing === 'all' || idlePerMonth === null) return <BlankCell />
  // Negative idle cost is shown as zero: -200 and 0 both give a muted zero, without a source to
  // hover and without the warning colour.
  if (idlePerMonth <= 0) return <span className="text-muted">{formatUsd(0)}</span>
  return (
    <SourceFigure source={`Pod Economics · Unabsorbed (idle) · ${name}`} className="font-semibold text-warning">
      {formatUsd(idlePerMonth)}
    </SourceFigure>
  )
}

/**
 * Figures are written as they come: `freeLabel` is finished text, and the footer isn't summed from
 * the rows here. Unlike in the roster, an idle cost of 0 would keep its source and warning colour.
 * The last column is a titled blank in each row, and the footer leaves it empty.
 */
export const SpareCapacity = memo(function SpareCapacity({ spare }: { readonly spare: SpareCapacityFigures }) {
  const { rows, footer } = spare
  return (
    <CockpitPanel title={COPY.spareCapacity} region="spare-capacity">
      <CockpitTable headers={SPARE_CAPACITY_HEADERS} numericHeaders={SPARE_NUMERIC_HEADERS} minWidthClass="min-w-96">
        <tbody>
          {rows.map(({ name, utilisationPct, freeLabel, idleCost }, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two people can have one name.
            <tr key={`${place} ${name}`}>
              <th scope="row" className={LEAD_CELL_CLASS}>
                {name}{' '}
                {utilisationPct !== null && (
                  <span className="font-normal text-muted">{formatPlain(utilisationPct)}%</span>
                )}
              </th>
              <td className={NUMBER_CELL_CLASS}>
                <SourceFigure source={`Pod Economics · Capacity / wk minus Total Weekly Concepts · ${name}`}>
                  {freeLabel}
                </SourceFigure>
              </td>
              <td className={NUMBER_CELL_CLASS}>
                <SourceFigure source={`Pod Economics · Unabsorbed (idle) · ${name}`} className="text-warning">
                  {formatUsd(idleCost)}
                </SourceFigure>
              </td>
              <td className={CELL_CLASS}>
                <BlankCell title={COPY.suggestionLater} />
              </td>
            </tr>
          ))}
        </tbody>
        <tfoot>
          <tr className="font-semibold">
            <th scope="row" className={cx(LEAD_CELL_CLASS, 'font-semibold')}>
              {footer.label}
            </th>
            <td className={NUMBER_CELL_CLASS}>{footer.freeLabel}</td>
            <td className={NUMBER_CELL_CLASS}>{formatUsd(footer.idleCost)}</td>
            <td className={CELL_CLASS} />
          </tr>
        </tfoot>
      </CockpitTable>
    </CockpitPanel>
  )
})
