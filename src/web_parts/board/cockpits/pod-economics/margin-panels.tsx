/*
 * Draws the key figures as cards and the way from revenue to margin as a list with bars. Both take
 * finished values: texts, tones, offsets and widths are computed before they get here, and these
 * components only choose how to show them and what to do about a missing one. The two exported
 * components are memoised, so they skip rendering as long as their arrays keep their identity.
 */
import { memo } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { CockpitPanel } from '../../leadership/controls/cockpit-panel'
import { BlankCell } from './blank-cell'
import { ChangeChip } from './change-chip'
import { POD_ECONOMICS_SECTION_TITLES, POD_ECONOMICS_SECTIONS_COPY } from './pod-economics-copy'
import { formatPct, type PodEconomicsKpi, type WaterfallStep } from './pod-economics-model'
import { SourceAmount, SourceFigure } from './sheet-cells'

const DETAIL_TONE = { neutral: 'text-secondary', warning: 'text-warning', positive: 'text-success' }
const BAR_CLASS = { start: 'bg-secondary', cost: 'bg-destructive/60', total: 'bg-accent' }

interface KpiRowProps {
  readonly kpis: readonly PodEconomicsKpi[]
  /** They are those of a plan. */
  readonly isPlanned: boolean
}

export const KpiRow = memo(function KpiRow({ kpis, isPlanned }: KpiRowProps) {
  // The number of columns follows the width of this section and not that of the window, so the
  // cards also rearrange when the board gets narrower beside something else.
  return (
    <section aria-label={POD_ECONOMICS_SECTION_TITLES.kpis} className="@container">
      <div className="grid @lg:grid-cols-2 @3xl:grid-cols-3 @7xl:grid-cols-6 gap-3">
        {kpis.map((kpi) => (
          <KpiCard key={kpi.key} kpi={kpi} isPlanned={isPlanned} />
        ))}
      </div>
    </section>
  )
})

/**
 * Value and detail are judged separately, so a card can show a detail beside a blank value. A
 * blank is explained only for a plan, where it means that the snapshot lacks the figure. A detail
 * without a source of its own is plain text.
 */
function KpiCard({ kpi, isPlanned }: { readonly kpi: PodEconomicsKpi; readonly isPlanned: boolean }) {
  const { key, label, value, source, detail, detailSource, tone, change } = kpi
  const detailClass = cx('type-caption', DETAIL_TONE[tone])
  return (
    <div data-kpi={key} className="grid min-w-0 content-start gap-1 rounded-card border border-border bg-surface p-4">
      <div className="text-muted type-caption">{label}</div>
      <div className="flex flex-wrap items-baseline gap-x-2 tabular-nums">
        {value === null ? (
          <BlankCell title={isPlanned ? POD_ECONOMICS_SECTIONS_COPY.notInSnapshot : undefined} />
        ) : (
          <SourceFigure source={source} className="type-page">
            {value}
          </SourceFigure>
        )}
        {detail !== null &&
          (detailSource === null ? (
            <span className={detailClass}>{detail}</span>
          ) : (
            <SourceFigure source={detailSource} className={detailClass}>
              {detail}
            </SourceFigure>
          ))}
      </div>
      {change && (
        <div>
          <ChangeChip change={change} />
        </div>
      )}
    </div>
  )
}

export const MarginWaterfall = memo(function MarginWaterfall({ steps }: { readonly steps: readonly WaterfallStep[] }) {
  return (
    <CockpitPanel title={POD_ECONOMICS_SECTION_TITLES.waterfall} region="margin-waterfall">
      <ol className="@container rounded-card border border-border bg-surface px-4 py-2">
        {steps.map((step) => (
          <WaterfallRow key={step.key} step={step} />
        ))}
      </ol>
    </CockpitPanel>
  )
})

/**
 * Margin and width are both percentages of the same track, so they add up: an offset of 60 and a
 * width of 20 draw a bar from 60% to 80%. The track clips what would run past its end. In a narrow
 * list the bar is hidden, and screen readers skip it at any width, so the label and amount have to
 * say everything alone.
 */
function WaterfallRow({ step }: { readonly step: WaterfallStep }) {
  // `amount` can be null, hence the check before the comparison with zero: a missing amount stays
  // uncoloured, and only one below zero turns red.
  const { key, label, amount, kind, offsetPct, widthPct, source, pct } = step
  return (
    <li
      data-step={key}
      className={cx(
        'grid @xl:grid-cols-[15rem_1fr_7rem] grid-cols-[1fr_auto] items-center gap-x-4 py-2',
        kind === 'total' && 'border-border border-t font-semibold',
      )}
    >
      <span>
        {label}
        {pct !== null && <span className="font-normal text-muted"> ({formatPct(pct, 2)})</span>}
      </span>
      <span aria-hidden className="@xl:block hidden h-2.5 overflow-hidden rounded-full bg-subtle">
        <span
          className={cx('block h-full rounded-full', BAR_CLASS[kind])}
          style={{ marginLeft: `${offsetPct}%`, width: `${widthPct}%` }}
        />
      </span>
      <span className={cx('text-right tabular-nums', amount !== null && amount < 0 && 'text-destructive')}>
        <SourceAmount source={source} amount={amount} />
      </span>
    </li>
  )
}
