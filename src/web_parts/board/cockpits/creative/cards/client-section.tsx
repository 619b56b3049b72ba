/*
 * Draws the cards that follow a client's weekly report, one section for each `sectionKey`. The
 * sprint, messaging and winning ads cards share a pattern: the peek of the folded card is drawn
 * from the same rows as its body, and an empty list gives `NO_VALUE` in the one and a sentence in
 * the other. The tiles of the winning ads open the review drawer, so that section must stand
 * inside an `AdReviewProvider` that has a board.
 */
import type { ReactNode } from 'react'
import { cx } from '../../../../../renderer/shared/cx'
import { FoundationButton } from '../../../../kit/controls/foundation-button'
import { sumKnown } from '../../../leadership/model/arithmetic'
import type { Ad, MessagingRow, ReadyClientBoard, SprintRow } from '../records'
import { countText, formatPct, formatRoas, joined, makerLabel, NO_VALUE, usd } from '../value-texts'
import { AdMarks, AngleChip, WowDelta } from './ad-marks'
import { AdThumb } from './ad-picture'
import { useAdReview } from './ad-review'
import { AgencyTable, CELL_CLASS, NUMBER_CELL_CLASS, ROW_HEADER_CLASS } from './agency-table'
import { FoldCard } from './fold-card'
import { NumbersSection } from './numbers-section'

const SPRINT_EMPTY_TEXT = 'Nothing is planned for the next two weeks yet.'
const MESSAGING_EMPTY_TEXT = 'No ad ran in this week.'
const WINNING_ADS_EMPTY_TEXT = 'No ad is a winner in this week.'

export type ClientSectionKey = 'sprintAndMessaging' | 'winningAds' | 'numbers'

type ClientCardSectionProps = { readonly sectionKey: ClientSectionKey; readonly board: ReadyClientBoard }

/** What follows a client's weekly report. */
export function ClientCardSection({ sectionKey, board }: ClientCardSectionProps) {
  if (sectionKey === 'numbers') return <NumbersSection board={board} />
  if (sectionKey === 'winningAds') return <WinningAdsCard ads={board.winningAds} />
  // Reached with `sprintAndMessaging`, the one key left. A new key in `ClientSectionKey` would
  // also end up here, without a type error, until it gets its own branch above.
  return (
    <div className="grid min-w-0 items-start gap-3 @6xl:grid-cols-2">
      <SprintCard sprint={board.sprint} />
      <MessagingCard rows={board.messaging} />
    </div>
  )
}

type Openable = { readonly defaultOpen?: boolean }

function SprintCard({ sprint, defaultOpen }: Openable & { readonly sprint: readonly SprintRow[] }) {
  const conceptsPerWeek = sumKnown(sprint.map((row) => row.conceptsPerWeek))
  // An empty sprint makes this `false` and not `null`. That is why the card falls back with `||`:
  // `??` would let the `false` through and leave the peek blank.
  const peek = sprint.length > 0 && (
    <>
      <strong className="font-semibold">{countText(conceptsPerWeek)}</strong> concepts a week
    </>
  )
  return (
    <FoldCard title="Next 2 week sprint" peek={peek || NO_VALUE} defaultOpen={defaultOpen}>
      {sprint.length === 0 ? (
        <p className="text-muted">{SPRINT_EMPTY_TEXT}</p>
      ) : (
        <ul className="grid gap-4 @md:grid-cols-2">
          {sprint.map(({ angle, conceptsPerWeek: concepts, description }, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: an angle can be planned twice.
            <li key={`${angle} ${index}`}>
              <AngleChip angle={angle} />{' '}
              <span className="text-muted type-caption">{countText(concepts)} concepts a week</span>
              <p className="mt-1 text-secondary">{description}</p>
            </li>
          ))}
        </ul>
      )}
    </FoldCard>
  )
}

const MESSAGING_COLUMNS = [
  { label: 'Angle' },
  { label: 'Ads live', numeric: true },
  { label: 'Winners', numeric: true },
  { label: 'Share of spend', numeric: true },
  { label: 'ROAS', numeric: true },
  { label: 'Note' },
]
/** In px, of the largest share. */
const SHARE_BAR_WIDTH = 72

function MessagingCard({ rows, defaultOpen }: Openable & { readonly rows: readonly MessagingRow[] }) {
  // Can be `null` although there are rows, when none of them has a known ROAS. The peek then shows
  // `NO_VALUE` above a full table.
  const best = bestRoasAngle(rows)
  // The leading 0 covers an empty list, for which `Math.max` would give `-Infinity`. Unknown
  // shares count as 0 here and so never set the measure for the bars.
  const largestShare = Math.max(0, ...rows.map(({ shareOfSpendPct }) => shareOfSpendPct ?? 0))
  const peek = best && (
    <>
      {best.angle} <strong className="font-semibold">{formatRoas(best.roas)}</strong>
    </>
  )
  return (
    <FoldCard title="Messaging that is working" peek={peek ?? NO_VALUE} defaultOpen={defaultOpen}>
      {rows.length === 0 ? (
        <p className="text-muted">{MESSAGING_EMPTY_TEXT}</p>
      ) : (
        <AgencyTable columns={MESSAGING_COLUMNS} minWidth={560}>
          {rows.map((row) => (
            <tr key={row.angle} className="align-top">
              <th scope="row" className={ROW_HEADER_CLASS}>
                <AngleChip angle={row.angle} />
              </th>
              <td className={NUMBER_CELL_CLASS}>{countText(row.adsLive)}</td>
              <td className={NUMBER_CELL_CLASS}>{countText(row.winners)}</td>
              <td className={NUMBER_CELL_CLASS}>
                {formatPct(row.shareOfSpendPct)}
                <span
                  aria-hidden
                  style={{ width: shareBarPx(row.shareOfSpendPct, largestShare) }}
                  className="mt-1 ml-auto block h-1 rounded-full bg-chart-0"
                />
              </td>
              <td className={NUMBER_CELL_CLASS}>
                {formatRoas(row.roas)} <WowDelta pct={row.roasWowPct} />
              </td>
              <td className={cx(CELL_CLASS, 'min-w-48')}>{row.note ?? NO_VALUE}</td>
            </tr>
          ))}
        </AgencyTable>
      )}
    </FoldCard>
  )
}

/**
 * Gives the row with the highest known ROAS, or `null` when none is known. Of equal rows the first
 * one stays, because only a greater value replaces it.
 */
function bestRoasAngle(rows: readonly MessagingRow[]): MessagingRow | null {
  const known = rows.filter(({ roas }) => roas !== null)
  // Starting from -1 lets a ROAS of 0 count as a result. For 0, 1.8 and 1.8 the steps are 0 > -1,
  // which takes the first row, 1.8 > 0, which takes the second, and 1.8 > 1.8, which changes
  // nothing.
  return known.reduce<MessagingRow | null>((best, row) => ((row.roas ?? 0) > (best?.roas ?? -1) ? row : best), null)
}

function shareBarPx(share: number | null, largest: number): number {
  // Measured against the largest share and not against 100 percent, so small shares can still be
  // told apart. With 40 as the largest, a share of 40 gets the full 72 px and one of 10 gets 10 /
  // 40 * 72 = 18 px. An unknown or negative share gets no bar, and the check of `largest` keeps
  // out a division by zero.
  return largest > 0 ? Math.round((Math.max(0, share ?? 0) / largest) * SHARE_BAR_WIDTH) : 0
}

function WinningAdsCard({ ads, defaultOpen }: Openable & { readonly ads: readonly Ad[] }) {
  // Nothing is sorted here: the peek names whichever ad the board lists first, and the tiles keep
  // that order too.
  const [first] = ads
  const peek = first && (
    <>
      {first.code} <strong className="font-semibold">{formatRoas(first.roas)}</strong>
    </>
  )
  return (
    <FoldCard title="Winning ads" peek={peek ?? NO_VALUE} defaultOpen={defaultOpen}>
      {ads.length === 0 ? (
        <p className="text-muted">{WINNING_ADS_EMPTY_TEXT}</p>
      ) : (
        <ul className="grid gap-4 @md:grid-cols-2 @4xl:grid-cols-4">
          {ads.map((ad) => (
            <WinningAdTile key={ad.adId} ad={ad} />
          ))}
        </ul>
      )}
    </FoldCard>
  )
}

function WinningAdTile({ ad }: { readonly ad: Ad }) {
  // `prevRoas` decides whether there is a change to show. When it is `null`, the tile passes on
  // `null` whatever `roasWowPct` holds, so that `newWhenMissing` can put `new` beside the figure.
  // A ROAS of 0 in the week before is a known value and lets the percentage through.
  const { adId, code, why, maker, prevRoas, roas, roasWowPct } = ad
  // The id needs no `canOpen` first, since the provider collects the `winningAds` of its board as
  // well. This holds as long as the provider and this section get the same board.
  const { open } = useAdReview()
  // The picture and the button at the bottom open the same advertisement. The thumbnail is hidden
  // from screen readers, because the headline on its fallback tile and the format would otherwise
  // become part of the button's name. The hidden code in both buttons tells the tiles apart when
  // they are read aloud.
  return (
    <li className="flex min-w-0 flex-col gap-2">
      <button type="button" onClick={() => open(adId)} className="block w-full rounded-control text-left">
        <span className="sr-only">{`Open ${code} in Ad review`}</span>
        <span aria-hidden>
          <AdThumb ad={ad} />
        </span>
      </button>
      <AdMarks
        ad={ad}
        detail={joined([code, makerLabel(maker)])}
        makerKnown={makerLabel(maker) !== null}
        className="flex flex-wrap items-center gap-x-2 gap-y-1"
      />
      {why && (
        <p className="text-secondary">
          <span className="font-medium text-primary">Why it works:</span> {why}
        </p>
      )}
      <dl className="mt-auto flex flex-wrap justify-between gap-x-4 gap-y-2">
        <WinningAdStat label="ROAS">
          {formatRoas(roas)} <WowDelta pct={prevRoas === null ? null : roasWowPct} newWhenMissing />
        </WinningAdStat>
        <WinningAdStat label="Spend">{usd(ad.spend)}</WinningAdStat>
        <WinningAdStat label="Days live">{countText(ad.daysLive)}</WinningAdStat>
      </dl>
      <FoundationButton size="sm" onClick={() => open(adId)} className="w-fit">
        <span>
          Review ad<span className="sr-only"> {code}</span>
        </span>
      </FoundationButton>
    </li>
  )
}

function WinningAdStat({ label, children }: { readonly label: string; readonly children: ReactNode }) {
  // HTML allows a `div` around a pair inside a `dl`. It keeps the label and its value together
  // when the list wraps onto another line.
  return (
    <div className="whitespace-nowrap">
      <dt className="text-muted type-caption">{label}</dt>
      <dd className="tabular-nums type-strong">{children}</dd>
    </div>
  )
}
