/*
 * Draws the agency's internal view of its clients, one pair of cards for the section key it is
 * given. The launch pair shows ranked launches beside a shout-out text that can be copied; the
 * client pair shows two folding tables. Data runs one way, from the agency record down to the
 * rows, and missing figures stay null until a text helper or `NO_VALUE` words them. The copy
 * button holds the outcome of its last write for a short while, and the folding cards hold whether
 * they are open. Rows are drawn in the order they arrive, so the ranking has to be settled before
 * it gets here.
 */
import { TONE_CLASS } from '../../../../../renderer/shared/controls/tone-class'
import { cx } from '../../../../../renderer/shared/cx'
import { useTransientState } from '../../../../../renderer/shared/use-transient-state'
import { writeToClipboard } from '../../../../../renderer/shared/write-to-clipboard'
import { FoundationButton } from '../../../../kit/controls/foundation-button'
import { connectorIconPath } from '../../../charts/presentation'
import { shortUtcMonthDay } from '../../../series/weeks/calendar-days'
import { ConnectorMark } from '../../../views/marks/connector-mark'
import { type AgencyRecord, adKey, type ClientAd, type ClientRank, type TrackerClient } from '../records'
import { adTitle, countPeek, countText, formatRoas, joined, NO_VALUE, usd } from '../value-texts'
import { TagFlag } from './ad-marks'
import { AdThumb } from './ad-picture'
import { AgencyTable, CELL_CLASS, ClientName, NUMBER_CELL_CLASS, ROW_HEADER_CLASS } from './agency-table'
import { FoldCard, OpenCard, SourceMark } from './fold-card'

/**
 * The last rank that gets a medal: 3 is drawn as a badge, 4 as plain "4.".
 */
const MEDAL_PLACES = 3
/**
 * Milliseconds that the outcome of a copy stays on screen before the status goes back to idle.
 */
const COPIED_RESET_MS = 4000
/**
 * The idle text is empty rather than absent, so the live region stays in the page and a screen
 * reader can announce the change when words arrive in it.
 */
const COPY_STATUS = {
  idle: '',
  copied: 'Copied',
  failed: 'Couldn’t copy. Select the text and copy it yourself.',
} as const
const LAUNCH_LEADERBOARD_EMPTY_TEXT = 'No launch has traction yet.'
const SHOUT_OUT_EMPTY_TEXT = 'There is nothing to shout out this week.'
const SHOUT_OUT_DRAFT_LABEL = 'Draft'

export type InternalSectionKey = 'launchLeaderboard' | 'clientLeaderboard'

type InternalCardSectionProps = {
  /**
   * Picks the pair of cards. A key other than `clientLeaderboard` gets the launch pair, so a new
   * member of `InternalSectionKey` would land there silently until it has its own branch.
   */
  readonly sectionKey: InternalSectionKey
  readonly agency: AgencyRecord
  readonly defaultOpen?: boolean
}

/** What the agency's own team reads about all clients. */
export function InternalCardSection({ sectionKey, agency, defaultOpen }: InternalCardSectionProps) {
  if (sectionKey === 'clientLeaderboard') {
    return (
      <div className="grid min-w-0 items-start gap-3 @6xl:grid-cols-[3fr_2fr]">
        <ClientLeaderboardCard rows={agency.clientLeaderboard} defaultOpen={defaultOpen} />
        <AlsoTractionCard ads={agency.alsoGettingTraction} defaultOpen={defaultOpen} />
      </div>
    )
  }
  // `defaultOpen` isn't passed on here, because both cards of this pair are of the kind that
  // cannot fold.
  return (
    <div className="grid min-w-0 items-start gap-3 @4xl:grid-cols-[3fr_2fr]">
      <LaunchLeaderboardCard
        launches={agency.launchLeaderboard}
        clientLatestStarts={clientLatestStarts(agency.kpiTracker)}
        latestStart={agency.latestWeek?.start ?? null}
      />
      <ShoutOutCard text={agency.shoutOut} />
    </div>
  )
}

/** The latest week that each client has figures for. */
function clientLatestStarts(clients: readonly TrackerClient[]): ReadonlyMap<string, string> {
  // A client without a week gets no entry, so the lookup in the leaderboard finds undefined and
  // falls back to the agency's latest week. Were a client listed twice, its last entry would win,
  // as `Map` keeps the later value for a key.
  return new Map(
    clients.flatMap(({ clientId, rows }) => {
      // Gathers the week starts of all the client's rows and sorts them as text, so the last one
      // is the latest only while the starts are written year first and at a fixed width. Sorting
      // in place is harmless, since `flatMap` has just made this array.
      const latest = rows.flatMap(({ cells }) => cells.map(({ week }) => week.start)).sort()
      const start = latest.at(-1)
      // An empty array makes `flatMap` skip the client; the `as const` pair keeps the tuple type
      // that `Map` needs.
      return start ? [[clientId, start] as const] : []
    }),
  )
}

/**
 * `clientLatestStarts` wins over `latestStart`. A client whose figures end at w2 is labelled with
 * w2 even where the agency's latest week is w3. With neither, the row gets null and leaves the
 * week out.
 */
type LaunchLeaderboardCardProps = {
  readonly launches: readonly ClientAd[]
  readonly clientLatestStarts: ReadonlyMap<string, string>
  readonly latestStart: string | null
}

function LaunchLeaderboardCard({ launches, clientLatestStarts, latestStart }: LaunchLeaderboardCardProps) {
  return (
    <OpenCard title="Launch leaderboard" mark={<SourceMark />}>
      {launches.length === 0 ? (
        <p className="text-muted">{LAUNCH_LEADERBOARD_EMPTY_TEXT}</p>
      ) : (
        <ol aria-label="Launch leaderboard" className="divide-y divide-divider">
          {launches.map((launch) => (
            <LaunchRow
              key={adKey(launch)}
              launch={launch}
              weekStart={clientLatestStarts.get(launch.clientId) ?? latestStart}
            />
          ))}
        </ol>
      )}
    </OpenCard>
  )
}

/**
 * The rank and the picture sit in columns of fixed width, so the titles line up even in a row
 * whose rank is null and draws nothing.
 */
function LaunchRow({ launch, weekStart }: { readonly launch: ClientAd; readonly weekStart: string | null }) {
  // The caption is left out when this text is empty, which spares the row a blank line.
  const tags = joined([launch.angle, launch.format])
  return (
    <li className="flex items-start gap-3 py-3">
      <span className="w-6 shrink-0">
        <RankMark rank={launch.rank} />
      </span>
      <span className="w-28 shrink-0">
        <AdThumb ad={launch} />
      </span>
      <div className="min-w-0 grow">
        <div className="flex min-w-0 items-center gap-2">
          <span data-tip-cut className="truncate type-strong">
            {adTitle(launch)}
          </span>
          <span className="shrink-0">
            <TagFlag tag={launch.tag} />
          </span>
        </div>
        <p className="text-secondary wrap-anywhere">
          <span className="font-medium text-primary">{launch.clientName}</span>
          {` | ${launchWeekLine(launch, weekStart)} | ${usd(launch.spend)} spent at ${formatRoas(launch.roas)} ROAS`}
        </p>
        {tags && <p className="text-muted type-caption">{tags}</p>}
      </div>
      <div className="shrink-0 text-right">
        <div className="tabular-nums type-title">{usd(launch.revenue)}</div>
        <div className="text-muted type-caption">Attributed revenue</div>
      </div>
    </li>
  )
}

/**
 * Words what is known, the week first and the launch after a comma. With both it reads "Week of …,
 * launched …", with one it is that part alone, and with neither the empty join falls through to
 * `NO_VALUE`. The filter is what keeps a stray comma away when a part is null.
 */
function launchWeekLine({ launchedOn }: ClientAd, weekStart: string | null): string {
  const launched = launchedOn && `launched ${shortUtcMonthDay(launchedOn)}`
  const week = weekStart && `Week of ${shortUtcMonthDay(weekStart)}`
  return [week, launched].filter(Boolean).join(', ') || NO_VALUE
}

function RankMark({ rank }: { readonly rank: number | null }) {
  // Null has to be caught before the comparison below, which needs a number.
  if (rank === null) return null
  if (rank > MEDAL_PLACES) return <span className="text-muted tabular-nums">{rank}.</span>
  return (
    <span
      data-medal={rank}
      className={cx('inline-grid size-6 place-items-center rounded-full type-caption', TONE_CLASS.amber)}
    >
      <span>
        <span className="sr-only">Rank </span>
        {rank}
      </span>
    </span>
  )
}

/**
 * Null alone counts as having no shout-out. The paragraph and the copy button get the same string,
 * and `whitespace-pre-wrap` keeps its line breaks and spaces visible, so what is read matches what
 * is copied.
 */
function ShoutOutCard({ text }: { readonly text: string | null }) {
  const icon = <ConnectorMark iconPath={connectorIconPath('slack')} size="sm" variant="bare" />
  return (
    <OpenCard title="Slack shout-out" mark={icon}>
      {text === null ? (
        <p className="text-muted">{SHOUT_OUT_EMPTY_TEXT}</p>
      ) : (
        <>
          <div className="mb-3 flex gap-2">
            <span
              aria-hidden
              className={cx('grid size-8 shrink-0 place-items-center rounded-control type-strong', TONE_CLASS.purple)}
            >
              Z
            </span>
            <div className="min-w-0">
              <p>
                <span className="type-strong">Zarn Creative</span>{' '}
                <span className="text-muted type-caption">{SHOUT_OUT_DRAFT_LABEL}</span>
              </p>
              <p className="whitespace-pre-wrap wrap-anywhere">{text}</p>
            </div>
          </div>
          <CopyButton text={text} />
        </>
      )}
    </OpenCard>
  )
}

function CopyButton({ text }: { readonly text: string }) {
  // There is no outcome before the first click and again once the reset time has passed; both read
  // as `idle` below.
  const [outcome, setOutcome] = useTransientState<{ readonly status: 'copied' | 'failed' }>(COPIED_RESET_MS)
  function copy() {
    // Success and refusal are both handled in the one `then`, so a refused write ends as a message
    // to the user and not as an unhandled rejection.
    writeToClipboard(text).then(
      () => setOutcome({ status: 'copied' }),
      () => setOutcome({ status: 'failed' }),
    )
  }
  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-1">
      <FoundationButton onClick={copy}>Copy for Slack</FoundationButton>
      <span role="status" aria-live="polite" className="text-secondary">
        {COPY_STATUS[outcome?.status ?? 'idle']}
      </span>
    </div>
  )
}

/**
 * The order has to match the cells of the rows below, since header and cell are paired by position
 * alone.
 */
const CLIENT_COLUMNS = [
  { label: 'Client' },
  { label: 'Launches with traction', numeric: true },
  { label: 'New winners', numeric: true },
  { label: 'Attributed revenue', numeric: true },
  { label: 'Best launch' },
]

type ClientLeaderboardCardProps = { readonly rows: readonly ClientRank[]; readonly defaultOpen?: boolean | undefined }

/** Only a leader with revenue has a medal. */
function ClientLeaderboardCard({ rows, defaultOpen }: ClientLeaderboardCardProps) {
  // The leader is the first row as delivered; nothing is sorted here. Null revenue counts as 0, so
  // a first row with null or 0 gives no leader: the closed card then shows `NO_VALUE` and no row
  // has a medal, even if a later row has revenue. The medal goes to the row that is this same
  // object, not to one with an equal figure.
  const leader = rows[0] && (rows[0].attributedRevenue ?? 0) > 0 ? rows[0] : null
  return (
    <FoldCard title="Client leaderboard" peek={leader?.clientName ?? NO_VALUE} defaultOpen={defaultOpen}>
      <AgencyTable columns={CLIENT_COLUMNS} minWidth={600}>
        {rows.map((row) => (
          <tr key={row.clientId}>
            <th scope="row" className={ROW_HEADER_CLASS}>
              {row === leader && <RankMark rank={1} />} <ClientName clientId={row.clientId} name={row.clientName} />
            </th>
            <td className={NUMBER_CELL_CLASS}>{countText(row.launchesWithTraction)}</td>
            <td className={NUMBER_CELL_CLASS}>{countText(row.newWinners)}</td>
            <td className={NUMBER_CELL_CLASS}>{usd(row.attributedRevenue)}</td>
            <td className={cx(CELL_CLASS, 'min-w-40')}>{row.bestLaunch ? adTitle(row.bestLaunch) : NO_VALUE}</td>
          </tr>
        ))}
      </AgencyTable>
    </FoldCard>
  )
}

/**
 * Paired by position with the cells of `AlsoTractionCard`, as the client columns are with theirs.
 */
const TRACTION_COLUMNS = [
  { label: 'Ad' },
  { label: 'Client' },
  { label: 'ROAS', numeric: true },
  { label: 'Spend', numeric: true },
  { label: 'Launched' },
]

type AlsoTractionCardProps = { readonly ads: readonly ClientAd[]; readonly defaultOpen?: boolean | undefined }

function AlsoTractionCard({ ads, defaultOpen }: AlsoTractionCardProps) {
  // Counts the same list that the table draws, so the figure on the closed card equals the number
  // of rows inside.
  const peek = countPeek(ads.length, 'ad', 'ads')
  return (
    <FoldCard title="Also getting traction, not ours" peek={peek} defaultOpen={defaultOpen}>
      <AgencyTable columns={TRACTION_COLUMNS} minWidth={400}>
        {ads.map((ad) => (
          <tr key={adKey(ad)}>
            <th scope="row" className={ROW_HEADER_CLASS}>
              {adTitle(ad)}
            </th>
            <td className={CELL_CLASS}>{ad.clientName}</td>
            <td className={NUMBER_CELL_CLASS}>{formatRoas(ad.roas)}</td>
            <td className={NUMBER_CELL_CLASS}>{usd(ad.spend)}</td>
            <td className={CELL_CLASS}>{ad.launchedOn ? shortUtcMonthDay(ad.launchedOn) : NO_VALUE}</td>
          </tr>
        ))}
      </AgencyTable>
    </FoldCard>
  )
}
