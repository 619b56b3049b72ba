/*
 * Draws the table of brands by group, with what they bring in, cost and contribute, and the
 * month's totals at its foot. The figures arrive computed in `economics`; the only arithmetic here
 * is on column spans. One local switch adds the net terms column, the other shows or hides the
 * brands that are gone. The first has to reach the headers, both kinds of brand rows and the
 * footer alike, because each lays out its own cells and one left behind would shift its columns. A
 * missing figure is drawn as a blank, so it can't be taken for zero.
 */
import { memo, type ReactNode, useState } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { CockpitPanel, CockpitTable } from '../../leadership/controls/cockpit-panel'
import type {
  ClientEconomicsFigures,
  ClientEconomicsRow,
  contributionTone,
} from '../../leadership/pod-economics/client-economics'
import { POD_ECONOMICS_SHEET_COPY } from '../../leadership/pod-economics/pod-economics-sheet-copy'
import { RiskChip } from '../../leadership/pod-economics/risk-chip'
import { formatUsd } from '../../leadership/view/figure-texts'
import { BlankCell } from './blank-cell'
import { clientEconomicsHeaders, POD_ECONOMICS_TABLE_COPY } from './pod-economics-copy'
import { formatPct } from './pod-economics-model'
import type { PodEconomicsGoneBrand } from './pod-economics-view'
import {
  CELL_CLASS,
  LEAD_CELL_CLASS,
  NotFromSheetNote,
  NUMBER_CELL_CLASS,
  SourceAmount,
  SourceFigure,
  ToneTag,
} from './sheet-cells'
import { ToggleButton } from './toggle-button'

/**
 * Derived from the function's return type through a type-only import, so the tones are spelled in
 * one place and nothing is loaded at run time for it.
 */
type ContributionTone = ReturnType<typeof contributionTone>

const COPY = POD_ECONOMICS_TABLE_COPY
const SHEET_COPY = POD_ECONOMICS_SHEET_COPY
const NUMERIC_HEADERS: ReadonlySet<string> = new Set([
  ...['Revenue / mo', 'Deliverables', 'Brand-direct talent', 'Agent costs'],
  ...['Contribution', 'Contribution %', 'Churn risk'],
])

interface ClientEconomicsProps {
  readonly economics: ClientEconomicsFigures
  readonly goneBrands: readonly PodEconomicsGoneBrand[]
  /** The figures come from a linked sheet, which names no strategists. */
  readonly fromSheet?: boolean
}

/** What each brand brings in and costs. */
export const ClientEconomics = memo(function ClientEconomics(props: ClientEconomicsProps) {
  const { economics, goneBrands, fromSheet = false } = props
  const [showTerms, setShowTerms] = useState(false)
  // Gone brands start out hidden. The button that shows them is drawn only when there are some,
  // and it carries their number, so a reader still learns of them.
  const [hidesGone, setHidesGone] = useState(true)
  // Gives 10 columns, or 11 with the net terms. The group rows take their spans from this length,
  // while the gone rows and the footer count their own cells, so a new column has to be added in
  // those places too.
  const headers = clientEconomicsHeaders(showTerms)
  // Both entries are functions that take the number of gone brands. With a linked sheet the
  // wording speaks of brands that aren't in its tab.
  const [hideGone, goneTitle] = fromSheet
    ? [SHEET_COPY.hideNotInTab, SHEET_COPY.notInTabGroup]
    : [COPY.hideGone, COPY.goneGroup]
  const { groups, footer } = economics
  const aside = (
    <>
      <ToggleButton pressed={showTerms} onPress={() => setShowTerms(!showTerms)}>
        {COPY.netTerms}
      </ToggleButton>
      {goneBrands.length > 0 && (
        <ToggleButton pressed={hidesGone} onPress={() => setHidesGone(!hidesGone)}>
          {hideGone(goneBrands.length)}
        </ToggleButton>
      )}
    </>
  )
  // The group keyed `blank` gets an empty revenue cell, whatever its `revenue` holds. The place in
  // a row's key keeps two brands of one name apart; as a consequence, a row that moves within its
  // group is mounted anew.
  return (
    <CockpitPanel title={COPY.clientEconomics} region="client-economics" aside={aside}>
      <CockpitTable headers={headers} numericHeaders={NUMERIC_HEADERS} minWidthClass="min-w-240">
        {groups.map(({ key, label, revenue, rows }) => (
          <tbody key={key}>
            <GroupRow label={label} columns={headers.length}>
              <td className={NUMBER_CELL_CLASS}>{key === 'blank' ? <BlankCell /> : formatUsd(revenue)}</td>
            </GroupRow>
            {rows.map((row, place) => (
              <BrandRow
                // biome-ignore lint/suspicious/noArrayIndexKey: two brands can have one name.
                key={`${place} ${row.name}`}
                row={row}
                showTerms={showTerms}
                strategistNote={fromSheet ? SHEET_COPY.strategist : undefined}
              />
            ))}
          </tbody>
        ))}
        {goneBrands.length > 0 && !hidesGone && (
          <tbody>
            <GroupRow label={goneTitle(goneBrands.length)} columns={headers.length} />
            {goneBrands.map((brand, place) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two brands can have one name.
              <GoneBrandRow key={`${place} ${brand.name}`} brand={brand} showTerms={showTerms} />
            ))}
          </tbody>
        )}
        <EconomicsFooter footer={footer} showTerms={showTerms} />
      </CockpitTable>
      <p className="flex flex-wrap gap-2">
        <ToneTag tone="red">{COPY.legendNegative}</ToneTag>
        <ToneTag tone="amber">{COPY.legendWarning}</ToneTag>
      </p>
      {fromSheet && <NotFromSheetNote>{SHEET_COPY.clientEconomics}</NotFromSheetNote>}
    </CockpitPanel>
  )
})

interface GroupRowProps {
  readonly label: string
  readonly columns: number
  /** The cell of the revenue. */
  readonly children?: ReactNode
}

/**
 * The last cell spans what the label and the optional revenue cell leave over. Of 10 columns that
 * is 8 with a revenue cell and 9 without one, as for the gone brands.
 */
function GroupRow({ label, columns, children }: GroupRowProps) {
  return (
    <tr className="font-semibold">
      <th scope="rowgroup" className={cx(LEAD_CELL_CLASS, 'font-semibold')}>
        {label}
      </th>
      {children}
      <td colSpan={columns - (children ? 2 : 1)} className={CELL_CLASS} />
    </tr>
  )
}

interface BrandRowProps {
  readonly row: ClientEconomicsRow
  readonly showTerms: boolean
  /** Explains an empty strategist. */
  readonly strategistNote?: string | undefined
}

/**
 * Cells stand in the order of the headers, and the net terms cell comes and goes with its header.
 * Deliverables use `??`, so a count of 0 is shown as 0 and only a missing one is blank.
 */
function BrandRow({ row, showTerms, strategistNote }: BrandRowProps) {
  const { name, revenue, talentCost, agentCost, contribution, contributionPct, tone } = row
  // Names the place in the sheet that a figure comes from, for example "Pod Economics · Revenue ·
  // Harbour Hall".
  const source = (word: string) => `Pod Economics · ${word} · ${name}`
  // The amount and the percentage share one tone, so both cells are coloured and marked alike.
  const contributionClass = cx(NUMBER_CELL_CLASS, contributionToneClass(tone))
  return (
    <tr data-brand={name}>
      <th scope="row" className={LEAD_CELL_CLASS}>
        {name}
      </th>
      <td className={NUMBER_CELL_CLASS}>
        <SourceAmount source={source('Revenue')} amount={revenue} />
      </td>
      <TextCell text={row.variable} />
      {showTerms && <TextCell text={row.netTerms} />}
      <TextCell text={row.strategist} blankTitle={strategistNote} />
      <td className={cx(CELL_CLASS, 'text-right')}>{row.deliverables ?? <BlankCell />}</td>
      <td className={NUMBER_CELL_CLASS}>
        <SourceAmount source={source('BRAND-DIRECT TALENT')} amount={talentCost} />
      </td>
      <td className={NUMBER_CELL_CLASS}>
        <SourceAmount source={source('AGENT COSTS')} amount={agentCost} />
      </td>
      <td className={contributionClass}>
        <SourceAmount source={source('BRAND CONTRIBUTION ($)')} amount={contribution} />
        <ToneMarker tone={tone} />
      </td>
      <td className={contributionClass}>
        {contributionPct === null ? (
          <BlankCell />
        ) : (
          <SourceFigure source={source('BRAND CONTRIBUTION (%)')}>{formatPct(contributionPct)}</SourceFigure>
        )}
        <ToneMarker tone={tone} />
      </td>
      <td className={NUMBER_CELL_CLASS}>
        <RiskChip risk={row.churnRisk} />
      </td>
    </tr>
  )
}

/**
 * Only null becomes a blank; an empty string would be drawn as it is. `blankTitle` goes to the
 * blank cell alone, so a brand that has a strategist never shows the note.
 */
function TextCell({ text, blankTitle }: { readonly text: string | null; readonly blankTitle?: string | undefined }) {
  return <td className={CELL_CLASS}>{text ?? <BlankCell title={blankTitle} />}</td>
}

interface GoneBrandRowProps {
  readonly brand: PodEconomicsGoneBrand
  readonly showTerms: boolean
}

/**
 * One cell spans the 4 columns of talent, agents, contribution and contribution %, for which a
 * gone brand has no figures. With the name, revenue, variable, strategist, deliverables and risk
 * that makes 10, and net terms make it 11. Strategist and deliverables are left blank, as nothing
 * is read for them.
 */
function GoneBrandRow({ brand, showTerms }: GoneBrandRowProps) {
  const { name, status, revenue, variable, netTerms, churnRisk } = brand
  return (
    <tr data-gone-brand={name} className="text-muted">
      <th scope="row" className={LEAD_CELL_CLASS}>
        {name} <ToneTag tone="red">{status}</ToneTag>
      </th>
      <td className={NUMBER_CELL_CLASS}>{revenue === null ? <BlankCell /> : formatUsd(revenue)}</td>
      <TextCell text={variable} />
      {showTerms && <TextCell text={netTerms} />}
      <TextCell text={null} />
      <td className={NUMBER_CELL_CLASS}>
        <BlankCell />
      </td>
      <td colSpan={4} className={cx(CELL_CLASS, 'text-right')}>
        {COPY.notLive}
      </td>
      <td className={NUMBER_CELL_CLASS}>
        <RiskChip risk={churnRisk} />
      </td>
    </tr>
  )
}

interface EconomicsFooterProps {
  readonly footer: ClientEconomicsFigures['footer']
  readonly showTerms: boolean
}

/** The month's totals, which needn't be the sums of the rows. */
function EconomicsFooter({ footer, showTerms }: EconomicsFooterProps) {
  // `row` is the sheet's own label of the total. Unlike in a brand's row, no brand name follows
  // it.
  const money = (amount: number | null, row: string) => (
    <td className={NUMBER_CELL_CLASS}>
      <SourceAmount source={`Pod Economics · ${row}`} amount={amount} />
    </td>
  )
  // The annual text fills the columns between revenue and talent: variable, strategist and
  // deliverables, and the net terms when they are shown, hence 3 or 4. The last cell stays empty
  // because a churn risk has no total.
  return (
    <tfoot>
      <tr className="font-semibold">
        <th scope="row" className={cx(LEAD_CELL_CLASS, 'font-semibold')}>
          {footer.label}
        </th>
        {money(footer.revenue, 'TOTAL REV')}
        <td colSpan={showTerms ? 4 : 3} className={cx(CELL_CLASS, 'font-normal text-muted')}>
          {footer.annual}
        </td>
        {money(footer.talentCost, 'BRAND-DIRECT TALENT')}
        {money(footer.agentCost, 'AGENT COSTS')}
        {money(footer.contribution, 'BRAND CONTRIBUTION ($)')}
        <td className={NUMBER_CELL_CLASS}>
          {footer.contributionPct === null ? <BlankCell /> : formatPct(footer.contributionPct, 2)}
        </td>
        <td className={CELL_CLASS} />
      </tr>
    </tfoot>
  )
}

/**
 * The names are the same texts as in the legend, so a mark and its explanation can't drift apart.
 */
const TONE_LOOK = {
  red: { text: 'text-destructive', mark: '▼', name: COPY.legendNegative },
  amber: { text: 'text-warning', mark: '!', name: COPY.legendWarning },
}

/**
 * Any other tone, and null, gives null: the cell then gets neither a colour nor a mark. Narrowing
 * to the two keys here lets the callers index nothing themselves.
 */
function lookOf(tone: ContributionTone | null) {
  return tone === 'red' || tone === 'amber' ? TONE_LOOK[tone] : null
}

const contributionToneClass = (tone: ContributionTone | null) => lookOf(tone)?.text

/** Says without colour what the legend under the table explains. */
function ToneMarker({ tone }: { readonly tone: ContributionTone | null }) {
  const look = lookOf(tone)
  return (
    look && (
      <span role="img" aria-label={look.name} data-tip={look.name} className="ml-1 inline-block w-2 type-caption">
        {look.mark}
      </span>
    )
  )
}
