/*
 * Compares the agency's clients in two folding tables: one with a row for each client, one with a
 * row for each client and metric and a column for each week. Both get the id of the client whose
 * board is open, and `marksOf` turns a match into the attributes that make its rows stand out. The
 * tracker takes its columns from the latest week alone and then looks for each client's figures by
 * week, so the clients stay aligned even where some have gaps.
 */
import { useId } from 'react'
import { TONE_CLASS } from '../../../../../renderer/shared/controls/tone-class'
import type { AgencyRecord, HealthRow, TrackerClient, TrendRisk, Week } from '../records'
import {
  countPeek,
  countText,
  formatPct,
  formatRoas,
  isCostMetric,
  metricLabel,
  metricText,
  NO_VALUE,
  trackerWeeks,
  trendText,
  usd,
  weekRangeLabel,
  weekShortLabel,
} from '../value-texts'
import { Flag, ToneFlag, WowDelta } from './ad-marks'
import {
  type AgencyColumn,
  AgencyTable,
  CELL_CLASS,
  ClientName,
  NUMBER_CELL_CLASS,
  ROW_HEADER_CLASS,
} from './agency-table'
import { FoldCard } from './fold-card'

const FEE_SHARE_TIP = 'The fee as a part of what the client pays in a month: the fee, and what the ads cost.'
const NO_RESULTS_TEXT = 'No weekly results yet'

/**
 * In the order of the cells in `HealthRowView`, which are written out by hand, so a column that is
 * added or moved here needs the same there. The five columns from `Spend` to `Spend in 30 days`
 * are the ones that a client without weekly results fills with a single wide cell; its `colSpan`
 * has to follow their number.
 */
const CLIENT_HEALTH_HEADERS: readonly AgencyColumn[] = [
  { label: 'Client' },
  { label: 'Spend', numeric: true },
  { label: 'ROAS', numeric: true },
  { label: 'New winners', numeric: true },
  { label: 'Launches with traction', numeric: true },
  { label: 'Spend in 30 days', numeric: true },
  { label: 'Monthly fee', numeric: true },
  { label: 'Fee share', numeric: true, explained: FEE_SHARE_TIP },
  { label: 'Trend risk' },
  { label: 'Getting worse' },
]
/** In px, with which no column wraps its figures. */
const HEALTH_MIN_WIDTH = 960
const TRACKER_MIN_WIDTH = 920

/**
 * The `Record` type asks for an entry for each `TrendRisk`, so a new level without a label and a
 * tone fails to compile.
 */
const TREND_RISKS: Readonly<Record<TrendRisk, { readonly label: string; readonly tone: string }>> = {
  high: { label: 'High', tone: TONE_CLASS.red },
  medium: { label: 'Medium', tone: TONE_CLASS.amber },
  low: { label: 'Low', tone: TONE_CLASS.gray },
}

type CardProps = {
  /** Whose board is open. Its rows stand out. */
  readonly currentClientId: string | null
  readonly defaultOpen?: boolean
}

/** All clients of the agency beside each other. */
export function AgencySection({ agency, ...card }: CardProps & { readonly agency: AgencyRecord }) {
  // The heading's id is made for this instance, so `aria-labelledby` still finds the right heading
  // when the section stands on a page twice.
  const headingId = useId()
  return (
    <section aria-labelledby={headingId} className="grid min-w-0 gap-3">
      <h2 id={headingId} className="type-title">
        Agency
      </h2>
      <ClientHealthCard rows={agency.clientHealth} {...card} />
      <KpiTrackerCard clients={agency.kpiTracker} latestWeek={agency.latestWeek} {...card} />
    </section>
  )
}

function ClientHealthCard({ rows, currentClientId, defaultOpen }: CardProps & { readonly rows: readonly HealthRow[] }) {
  return (
    <FoldCard title="Client health" peek={countPeek(rows.length, 'client', 'clients')} defaultOpen={defaultOpen}>
      <AgencyTable columns={CLIENT_HEALTH_HEADERS} minWidth={HEALTH_MIN_WIDTH}>
        {rows.map((row) => (
          <HealthRowView key={row.clientId} row={row} selected={row.clientId === currentClientId} />
        ))}
      </AgencyTable>
    </FoldCard>
  )
}

/** What marks the rows of the client whose board is open. */
const marksOf = (selected: boolean) => ({
  row: selected ? { 'data-selected': true } : {},
  header: selected ? ({ 'aria-current': 'true' } as const) : {},
})

/**
 * Without weekly results only the five weekly cells give way to a sentence. The fee, its share,
 * the risk and the drop are still shown, each with its own fallback.
 */
function HealthRowView({ row, selected }: { readonly row: HealthRow; readonly selected: boolean }) {
  // A row that isn't selected gets empty objects, and so no attribute at all. With
  // `data-selected={false}` React would write out the text `false`, and the table's
  // `data-selected:` style asks only whether the attribute is there, so each row would look
  // selected.
  const marks = marksOf(selected)
  return (
    <tr {...marks.row}>
      <th scope="row" {...marks.header} className={ROW_HEADER_CLASS}>
        <ClientName clientId={row.clientId} name={row.clientName} />
      </th>
      {row.hasWeeks ? (
        <>
          <td className={NUMBER_CELL_CLASS}>
            {usd(row.spend)} <WowDelta pct={row.spendWowPct} />
          </td>
          <td className={NUMBER_CELL_CLASS}>
            {formatRoas(row.roas)} <WowDelta pct={row.roasWowPct} />
          </td>
          <td className={NUMBER_CELL_CLASS}>{countText(row.newWinners)}</td>
          <td className={NUMBER_CELL_CLASS}>{countText(row.launchesWithTraction)}</td>
          <td className={NUMBER_CELL_CLASS}>{usd(row.spend30)}</td>
        </>
      ) : (
        <td colSpan={5} className="px-2.5 py-2 text-center text-muted">
          {NO_RESULTS_TEXT}
        </td>
      )}
      <td className={NUMBER_CELL_CLASS}>{usd(row.monthlyFeeUsd)}</td>
      <td className={NUMBER_CELL_CLASS}>{formatPct(row.feeSharePct)}</td>
      <td className={CELL_CLASS}>
        <TrendRiskCell risk={row.trendRisk} />
      </td>
      <td className={CELL_CLASS}>
        <DroppingCell row={row} />
      </td>
    </tr>
  )
}

function TrendRiskCell({ risk }: { readonly risk: TrendRisk | null }) {
  return risk ? <Flag tone={TREND_RISKS[risk].tone}>{TREND_RISKS[risk].label}</Flag> : NO_VALUE
}

function DroppingCell({ row: { droppingWow } }: { readonly row: HealthRow }) {
  if (!droppingWow) return NO_VALUE
  // All the metrics share one streak: two of them with a `minStreak` of 3 read as both labels, a
  // comma between them, and then `· 3 wks`.
  return <ToneFlag>{`${droppingWow.metrics.map(metricLabel).join(', ')} · ${droppingWow.minStreak} wks`}</ToneFlag>
}

type KpiTrackerCardProps = CardProps & {
  readonly clients: readonly TrackerClient[]
  readonly latestWeek: Week | null
}

function KpiTrackerCard({ clients, latestWeek, currentClientId, defaultOpen }: KpiTrackerCardProps) {
  const weeks = trackerWeeks(latestWeek)
  // For the peek of the folded card. With one week both ends are the same; with none both are
  // `undefined`, and the peek falls back to `NO_VALUE`.
  const [first, last] = [weeks[0], weeks.at(-1)]
  // The heads and the cells of `TrackerRows` go through the same `weeks` in the same order, which
  // keeps the figures under their week. `AgencyHead` uses the label as the React key, so the short
  // labels of the weeks must differ from each other.
  const columns = [
    { label: 'Client' },
    { label: 'KPI' },
    ...weeks.map((week) => ({ label: weekShortLabel(week), title: weekRangeLabel(week), numeric: true })),
    { label: 'Trend' },
  ]
  return (
    <FoldCard
      title="Per client weekly KPI tracker"
      peek={first && last ? `${weekShortLabel(first)} to ${weekShortLabel(last)}` : NO_VALUE}
      defaultOpen={defaultOpen}
    >
      <AgencyTable columns={columns} minWidth={TRACKER_MIN_WIDTH}>
        {clients.map((client) => (
          <TrackerRows
            key={client.clientId}
            client={client}
            weeks={weeks}
            selected={client.clientId === currentClientId}
          />
        ))}
      </AgencyTable>
    </FoldCard>
  )
}

type TrackerRowsProps = {
  readonly client: TrackerClient
  readonly weeks: readonly Week[]
  readonly selected: boolean
}

/** One row for each figure. The name shows in the first one, and is read aloud in all. */
function TrackerRows({ client: { clientId, clientName, rows }, weeks, selected }: TrackerRowsProps) {
  const marks = marksOf(selected)
  // Gives back a bare array, as the rows must be direct children of the table body, whose styles
  // reach for `>tr`. The first row carries the heavier line that parts one client from the next. A
  // client without `rows` doesn't appear in the table.
  return rows.map((row, index) => {
    const trend = trendText(row)
    return (
      <tr key={row.key} {...marks.row} className={index === 0 ? 'border-t-2! border-t-border!' : undefined}>
        <th scope="row" {...marks.header} className={ROW_HEADER_CLASS}>
          {index === 0 ? (
            <ClientName clientId={clientId} name={clientName} />
          ) : (
            <span className="sr-only">{clientName}</span>
          )}
        </th>
        <td className={CELL_CLASS}>{metricLabel(row.key)}</td>
        {weeks.map(({ start }) => {
          // Found by the start of the week and not by position. If a client has cells for the
          // first and third of three weeks, the second column shows `NO_VALUE` and the third keeps
          // its own figure. A cell of a week outside `weeks` isn't drawn.
          const cell = row.cells.find(({ week }) => week.start === start)
          return (
            <td key={start} className={NUMBER_CELL_CLASS}>
              {cell ? (
                <>
                  {metricText(row.key, cell.value)} <WowDelta pct={cell.wowPct} cost={isCostMetric(row.key)} />
                </>
              ) : (
                NO_VALUE
              )}
            </td>
          )
        })}
        <td className={CELL_CLASS}>{trend ? <ToneFlag>{trend}</ToneFlag> : NO_VALUE}</td>
      </tr>
    )
  })
}
