/*
 * Draws two panels of the cockpit: the revenue that a target margin needs, with the pricing
 * floors, and the brands whose revenue is at risk. The figures arrive worked out by
 * `revenueTarget` and `revenueAtRisk`; the code here chooses words, signs and colors.
 * `RevenueTarget` hands its figures to `TargetFigures`, which shows both margins and then either
 * the detail lines or a note. The two exported components are memoized and compare props by
 * identity, so a parent has to pass the same objects and arrays again for a render to be skipped.
 */
import { memo, type ReactNode } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { CockpitPanel, CockpitTable } from '../../leadership/controls/cockpit-panel'
import { annualLabel } from '../../leadership/pod-economics/client-economics'
import { formatPlain, formatUsd } from '../../leadership/view/figure-texts'
import { MINUS_SIGN, POD_ECONOMICS_SECTIONS_COPY, REVENUE_AT_RISK_HEADERS } from './pod-economics-copy'
import {
  clampPct,
  formatPct,
  isCountedAtRisk,
  MAX_TARGET_PCT,
  type RevenueAtRiskFigures,
  type RevenueTargetFigures,
} from './pod-economics-model'
import { CELL_CLASS, NotFromSheetNote, NUMBER_CELL_CLASS, SourceAmount, ToneTag } from './sheet-cells'

const COPY = POD_ECONOMICS_SECTIONS_COPY
const NUMERIC_HEADERS: ReadonlySet<string> = new Set(['Revenue / mo'])
/** The words of the agency's sheet. Any other one is gray. */
const STATUS_TONE: Readonly<Record<string, 'red' | 'amber' | 'green'>> = {
  'notice given': 'red',
  'at risk': 'red',
  paused: 'amber',
  watch: 'amber',
  active: 'green',
}

function statusTone(status: string) {
  const word = status.trim().toLowerCase()
  // Case and outer spaces don't matter: " At Risk " is red. `Object.hasOwn` keeps a status such as
  // "constructor" from finding an inherited property, which would then be passed on as a tone.
  return (Object.hasOwn(STATUS_TONE, word) && STATUS_TONE[word]) || 'gray'
}

interface RevenueTargetProps {
  /** Null while the sheet lacks one of the figures that it follows from. */
  readonly target: RevenueTargetFigures | null
  /**
   * Shown in the order given, with repeats kept.
   */
  readonly pricingFloors: readonly string[]
  /** Stands in place of the floors. */
  readonly pricingFloorsNote?: string | null
}

export const RevenueTarget = memo(function RevenueTarget(props: RevenueTargetProps) {
  // A note that is left out and one that is null both show the floors.
  const { target, pricingFloors, pricingFloorsNote = null } = props
  return (
    <CockpitPanel title={COPY.revenueTarget} region="revenue-target">
      <div className="@container rounded-card border border-border bg-surface p-4">
        {target ? <TargetFigures target={target} /> : <p className="text-secondary">{COPY.targetNotKnown}</p>}
        <h3 className="mt-5 mb-2 type-heading">{COPY.pricingFloors}</h3>
        {pricingFloorsNote === null ? (
          <div className="flex flex-wrap gap-2">
            {pricingFloors.map((floor, place) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two floors can read the same.
              <ToneTag key={place} tone="gray">
                {floor}
              </ToneTag>
            ))}
          </div>
        ) : (
          <NotFromSheetNote>{pricingFloorsNote}</NotFromSheetNote>
        )}
      </div>
    </CockpitPanel>
  )
})

function TargetFigures({ target }: { readonly target: RevenueTargetFigures }) {
  // With the figures known, the tone is "warning" or "positive", so what isn't a warning is green.
  // `targetPct` is the target before the cap, while `required` was worked out with it: at 97 the
  // lines would show the revenue for 95, which is why the note replaces them above the limit.
  const { targetPct, todayPct, todayTone, revenue, operatingMargin } = target
  return (
    <>
      <div className="grid @2xl:grid-cols-2 gap-6">
        <TargetMargin targetPct={targetPct} />
        <div>
          <div className="text-muted type-caption">{COPY.todayLabel}</div>
          <div className={cx('type-display', todayTone === 'warning' ? 'text-warning' : 'text-success')}>
            {formatPct(todayPct, 2)}
          </div>
          <div className="text-muted type-caption">
            {`${formatUsd(revenue)} / mo · op margin ${formatUsd(operatingMargin)} / mo`}
          </div>
        </div>
      </div>
      {targetPct > MAX_TARGET_PCT ? (
        <p className="mt-5 text-secondary">{COPY.noRevenueForTarget(MAX_TARGET_PCT)}</p>
      ) : (
        <TargetLines target={target} />
      )}
    </>
  )
}

function TargetMargin({ targetPct }: { readonly targetPct: number }) {
  // Only the drawing is clamped. A target of 120 puts the knob at 100 %, while the number above it
  // still reads 120 %.
  const knob = `${clampPct(targetPct)}%`
  return (
    <div>
      <div className="text-muted type-caption">{COPY.targetLabel}</div>
      <div className="type-display">{targetPct}%</div>
      <div aria-hidden className="relative mx-1.5 mt-2 h-1 rounded-full bg-subtle">
        <div className="h-full rounded-full bg-accent" style={{ width: knob }} />
        <div className="absolute -top-1 -ml-1.5 size-3 rounded-full bg-accent" style={{ left: knob }} />
      </div>
    </div>
  )
}

function TargetLines({ target }: { readonly target: RevenueTargetFigures }) {
  const { required, gap, gapPct, averageRetainer, extraBrands, contributionPct } = target
  // The sign is chosen here and the number printed without its own: -22 reads "-22%", 24 reads
  // "+24%" and no gap reads "+0%".
  const gapSign = gapPct < 0 ? MINUS_SIGN : '+'
  return (
    <dl className="mt-5">
      <TargetLine id="required" label="Required revenue if costs hold flat">
        {formatUsd(required)} / mo
      </TargetLine>
      <TargetLine id="annual" label="= annual" look="detail">
        {annualLabel(required)}
      </TargetLine>
      <TargetLine id="gap" label="Gap vs today">
        {`${formatUsd(gap)} / mo (${gapSign}${Math.abs(gapPct)}%)`}
      </TargetLine>
      <TargetLine
        id="brands"
        label={`= more brands at today's avg retainer ${formatUsd(averageRetainer)}`}
        look="total"
      >
        {formatPlain(extraBrands)}
      </TargetLine>
      <TargetLine
        id="volume"
        label={`But new brands carry talent cost too. At today's ${formatPct(contributionPct, 2)} contribution, op margin tops out below ${formatPct(contributionPct, 0)}`}
      >
        {target.reachableByVolume ? (
          <span className="text-success">reachable</span>
        ) : (
          <span className="text-destructive">not by volume</span>
        )}
      </TargetLine>
      <TargetLine id="needed" label="Contribution needed at today's revenue">
        {formatPct(target.contributionNeededPct, 1)}
      </TargetLine>
    </dl>
  )
}

/**
 * `row` styles the whole line and `value` the figure alone. The keys are the values that `look`
 * accepts.
 */
const LINE_LOOK = {
  line: { row: '', value: 'font-semibold' },
  detail: { row: 'pl-4 text-muted', value: '' },
  total: { row: 'border-border border-t font-semibold', value: '' },
}

interface TargetLineProps {
  /**
   * Ends up in `data-line`, so a line can be found without its label, which in some lines contains
   * figures that change.
   */
  readonly id: string
  readonly label: string
  readonly look?: keyof typeof LINE_LOOK
  readonly children: ReactNode
}

function TargetLine({ id, label, look = 'line', children }: TargetLineProps) {
  // The `dt` and `dd` need a `dl` around them, so this has to be rendered inside the list of
  // `TargetLines`.
  return (
    <div data-line={id} className={cx('flex items-baseline justify-between gap-6 py-1.5', LINE_LOOK[look].row)}>
      <dt>{label}</dt>
      <dd className={cx('shrink-0 text-right tabular-nums', LINE_LOOK[look].value)}>{children}</dd>
    </div>
  )
}

interface RevenueAtRiskProps {
  readonly risk: RevenueAtRiskFigures
  /**
   * Stands below the table and doesn't replace it, unlike the note for the pricing floors.
   */
  readonly note?: string | null
}

export const RevenueAtRisk = memo(function RevenueAtRisk({ risk, note = null }: RevenueAtRiskProps) {
  const { rows, atRisk, atRiskPct, activeCount } = risk
  // These rows add 0 to the sum, which would look complete if their number weren't stated in the
  // footer. The test is the one that the sum uses, so the two agree on which rows count. The table
  // lists the other rows as well, so its revenue column can add up to more than the footer. A
  // blank total revenue drops the share and leaves the amount.
  const withoutRevenue = rows.filter((row) => isCountedAtRisk(row) && row.revenue === null).length
  return (
    <CockpitPanel title={COPY.revenueAtRisk} region="revenue-at-risk">
      <CockpitTable headers={REVENUE_AT_RISK_HEADERS} numericHeaders={NUMERIC_HEADERS} minWidthClass="min-w-96">
        <tbody>
          {rows.map(({ brand, status, detail, revenue, source }, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two brands can have one name.
            <tr key={`${place} ${brand}`} data-brand={brand}>
              <th scope="row" className={cx(CELL_CLASS, 'text-left font-medium')}>
                {brand}
              </th>
              <td className={CELL_CLASS}>
                <ToneTag tone={statusTone(status)}>{status}</ToneTag>
                {detail && <span className="text-muted"> {detail}</span>}
              </td>
              <td className={NUMBER_CELL_CLASS}>
                <SourceAmount source={`${source ?? 'Pod Economics · Revenue'} · ${brand}`} amount={revenue} />
              </td>
            </tr>
          ))}
        </tbody>
        <tfoot>
          <tr className="font-semibold">
            <td colSpan={2} className={CELL_CLASS}>
              {activeCount === null ? 'At risk' : `At risk inside the ${activeCount}`}, churn risk 4+
              {atRiskPct !== null && (
                <span className="font-normal text-muted"> ({formatPct(atRiskPct)} of revenue)</span>
              )}
              {withoutRevenue > 0 && (
                <span className="font-normal text-muted">, without {withoutRevenue} whose revenue is blank</span>
              )}
            </td>
            <td className={NUMBER_CELL_CLASS}>{formatUsd(atRisk)}</td>
          </tr>
        </tfoot>
      </CockpitTable>
      {note !== null && <NotFromSheetNote>{note}</NotFromSheetNote>}
    </CockpitPanel>
  )
})
