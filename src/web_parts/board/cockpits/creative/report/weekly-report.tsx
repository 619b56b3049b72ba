/*
 * Draws one week of a client's board: a rail of weeks, and beside it the tiles, a word on what
 * works and the list of advertisements. Nothing is fetched here. Choosing a week or a list calls
 * `onWeek` or `onList`, and the report changes once the caller passes new props. `list` steers two
 * places at once, the third tile and the advertisements below, so both must get the same value.
 * The one state kept here is whether the insight is unfolded.
 */
import { type KeyboardEvent, type ReactNode, useId, useState } from 'react'
import { cx } from '../../../../../renderer/shared/cx'
import { nextRovingIndex } from '../../../../../renderer/shared/focus/next-roving-index'
import { A2uiWeeklyGridChangeTagText } from '../../../charts/changes/change-cells'
import { Chevron, MetaMark } from '../cards/fold-card'
import { type AdList, TALVRENN_BOARD_COPY, TALVRENN_REPORT_COPY } from '../copy'
import type { MakerChoice, ReadyClientBoard } from '../records'
import { adTitle, countText, formatPct, formatRoas, usd, weekHeading, weekRangeLabel } from '../value-texts'
import { wowTag } from '../wow-tag'
import { CreativeList } from './creative-list'

type WeeklyReportProps = {
  readonly board: ReadyClientBoard
  readonly list: AdList
  readonly onList: (list: AdList) => void
  /** `null` where no other week can be read. */
  readonly onWeek: ((start: string) => void) | null
  /** As the board was drawn. */
  readonly makers: MakerChoice
}

export function WeeklyReport({ board, list, onList, onWeek, makers }: WeeklyReportProps) {
  const headingId = useId()
  // `selectedWeek` is the week that is drawn. `latestWeek` serves only the sentence that replaces
  // the launches where they aren't available, and the first dash of its range becomes "to" for
  // that.
  const { selectedWeek, latestWeek, isLatestWeek, tiles, whatsWorking } = board
  return (
    <section aria-labelledby={headingId} className="grid min-w-0 gap-3">
      <h3 id={headingId} className="flex items-center gap-2 type-title">
        {TALVRENN_REPORT_COPY.title}
        <MetaMark />
      </h3>
      <div className="grid min-w-0 items-start gap-4 @3xl:grid-cols-[10rem_minmax(0,1fr)]">
        <WeeksRail weeks={board.weekRail} selected={selectedWeek.start} onSelect={onWeek} />
        <div className="grid min-w-0 gap-4">
          <h4 className="type-heading">{weekHeading(selectedWeek)}</h4>
          <ReportTiles tiles={tiles} list={list} isLatestWeek={isLatestWeek} makers={makers} />
          <WhatsWorking whatsWorking={whatsWorking} spend={tiles.spend} roas={tiles.roas} />
          <CreativeList
            list={list}
            onList={onList}
            launches={board.launches}
            topAds={board.topAds}
            isLatestWeek={isLatestWeek}
            makerKnown={board.makerKnown}
            latestRange={weekRangeLabel(latestWeek).replace('–', ' to ')}
          />
        </div>
      </div>
    </section>
  )
}

type WeeksRailProps = {
  readonly weeks: ReadyClientBoard['weekRail']
  /** The week that is drawn. */
  readonly selected: string
  readonly onSelect: ((start: string) => void) | null
}

/**
 * Without `onSelect` the weeks are marked `aria-disabled` and not `disabled`, so they can still
 * take the focus and tell the reason. Clicks and keys still arrive then, which is why both
 * handlers check for null themselves.
 */
function WeeksRail({ weeks, selected, onSelect }: WeeksRailProps) {
  /** From the focused week, not the drawn one: a quick second press goes one further, though no answer has come yet. */
  function walk(event: KeyboardEvent<HTMLDivElement>) {
    // Found in the order of the page, which is the order of `weeks`, so a place in one list is
    // good for the other. Another element with the role radio inside the group would shift the two
    // against each other.
    const radios = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="radio"]')]
    const focused = radios.findIndex((radio) => radio.matches(':focus'))
    const place = nextRovingIndex(event.key, focused, radios.length)
    const start = place === null ? undefined : weeks[place]?.week.start
    // A key that leads nowhere leaves before `preventDefault` and keeps its usual effect.
    if (place === null || start === undefined) return
    // Comes before the check of `onSelect`, so a key that would move through the group doesn't
    // scroll instead while the weeks can't be chosen.
    event.preventDefault()
    if (!onSelect) return
    // The focus moves at once, because the next press counts from it. With weeks A, B and C and
    // the focus on A, two quick steps forward ask for B and then C. If the focus waited for the
    // answer, the second would ask for B again.
    radios[place]?.focus()
    onSelect(start)
  }
  // The drawn week may be missing from the rail. The first week then takes the tab stop; otherwise
  // each button would have -1 and Tab would pass over the group.
  const hasSelected = weeks.some(({ week }) => week.start === selected)
  return (
    <div className="min-w-0">
      <div aria-hidden className="mb-1 text-muted type-caption">
        {TALVRENN_REPORT_COPY.weeksLabel}
      </div>
      <div
        role="radiogroup"
        aria-label={TALVRENN_REPORT_COPY.weeksGroupLabel}
        onKeyDown={walk}
        className="-m-1 flex gap-1 overflow-x-auto p-1 @3xl:flex-col"
      >
        {weeks.map(({ week, spend }, index) => (
          // biome-ignore lint/a11y/useSemanticElements: the group handles its own keys and tab stop.
          <button
            key={week.start}
            type="button"
            role="radio"
            aria-checked={week.start === selected}
            aria-disabled={onSelect ? undefined : true}
            data-tip={onSelect ? undefined : TALVRENN_BOARD_COPY.unsavedReason}
            aria-description={onSelect ? undefined : TALVRENN_BOARD_COPY.unsavedReason}
            tabIndex={week.start === selected || (!hasSelected && index === 0) ? 0 : -1}
            // The drawn week can be chosen again while another one is on its way.
            onClick={() => onSelect?.(week.start)}
            className="shrink-0 rounded-control px-3 py-1.5 text-left text-secondary [--muted:var(--secondary)] usable:hover:bg-hover unusable:cursor-not-allowed unusable:opacity-60 chosen:bg-selected chosen:text-primary any-pointer-coarse:min-h-11"
          >
            <span className="block whitespace-nowrap type-strong">{weekRangeLabel(week)}</span>
            <span className="block whitespace-nowrap text-muted tabular-nums type-caption">{usd(spend)} spend</span>
          </button>
        ))}
      </div>
    </div>
  )
}

type ReportTilesProps = {
  readonly tiles: ReadyClientBoard['tiles']
  readonly list: AdList
  readonly isLatestWeek: boolean
  readonly makers: MakerChoice
}

/**
 * There are four tiles whatever is missing, as an unknown figure goes to its formatter and doesn't
 * remove the tile. `makers` changes the label of the first tile and not its figure, which has to
 * be served for that choice already.
 */
function ReportTiles({ tiles, list, isLatestWeek, makers }: ReportTilesProps) {
  const copy = TALVRENN_REPORT_COPY
  // If one of the three conditions fails, the share of the top three takes this tile. Null is an
  // unknown count; 0 is a known one and keeps the launches tile.
  const showsLaunches = list === 'launches' && isLatestWeek && tiles.launchesWithTraction !== null
  return (
    <div className="grid grid-cols-2 gap-3 @4xl:grid-cols-4">
      <ReportTile
        label={makers === 'zarn' ? copy.zarnSpendTile : copy.spendTile}
        value={usd(tiles.spend)}
        wow={tiles.spendWowPct}
      />
      <ReportTile label={copy.roasTile} value={formatRoas(tiles.roas)} wow={tiles.roasWowPct} />
      {showsLaunches ? (
        <ReportTile
          label={copy.launchesTile}
          value={countText(tiles.launchesWithTraction)}
          tooltip={copy.launchesTileTooltip}
        />
      ) : (
        <ReportTile
          label={copy.topThreeTile}
          value={formatPct(tiles.topThreeSharePct)}
          tooltip={copy.topThreeTileTooltip}
        />
      )}
      <ReportTile label={copy.winnersTile} value={countText(tiles.newWinners)} />
    </div>
  )
}

type ReportTileProps = {
  readonly label: string
  readonly value: string
  readonly wow?: number | null
  readonly tooltip?: string
}

/**
 * The tooltip is written twice, as `data-tip` and as visually hidden text, because the tile takes
 * no focus and a screen reader would otherwise miss it. A tile without `wow` is treated like one
 * whose change is unknown.
 */
function ReportTile({ label, value, wow = null, tooltip }: ReportTileProps) {
  const change = wowTag(wow)
  return (
    <div data-tip={tooltip} className="min-w-0 rounded-card border border-border bg-surface px-4 py-3 shadow-card">
      <div className="text-muted type-caption">{label}</div>
      <div className="flex flex-wrap items-baseline gap-x-2">
        <span className="tabular-nums type-page">{value}</span>
        {change && <A2uiWeeklyGridChangeTagText change={change} />}
      </div>
      {tooltip && <span className="sr-only">{tooltip}</span>}
    </div>
  )
}

type WhatsWorkingProps = {
  readonly whatsWorking: ReadyClientBoard['whatsWorking']
  readonly spend: number | null
  readonly roas: number | null
}

/** What somebody wrote about the week, or else one sentence out of its figures. */
function WhatsWorking({ whatsWorking, spend, roas }: WhatsWorkingProps) {
  const { headline, callouts, next, weekNote } = whatsWorking
  // The first source that has something wins: a headline or callouts, then `weekNote`, then the
  // sentence made of figures. `next` doesn't count here, so by itself it isn't shown. `spend` and
  // `roas` matter in the last case alone.
  if (headline || callouts.length > 0) {
    return (
      <InsightBox>
        <Unfolding
          label={<span className="shrink-0 type-strong">{TALVRENN_REPORT_COPY.whatsWorking}</span>}
          closedText={headline}
        >
          {headline && <p>{headline}</p>}
          {callouts.length > 0 && (
            <ul className="list-disc space-y-1 pl-5">
              {callouts.map(({ angle, text }, index) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: an angle can have two of them.
                <li key={index}>
                  <strong className="font-semibold">{angle}:</strong> {text}
                </li>
              ))}
            </ul>
          )}
          {next && (
            <p>
              <strong className="font-semibold">{TALVRENN_REPORT_COPY.next}</strong> {next}
            </p>
          )}
        </Unfolding>
      </InsightBox>
    )
  }
  // One paragraph stands open, with nothing to fold and no headline to show while closed.
  return (
    <InsightBox>
      <div className="px-4 py-2.5">
        <span className="type-strong">{TALVRENN_REPORT_COPY.whatsWorking}</span>
        <p className="text-secondary">{weekNote ?? generatedWhatsWorking(whatsWorking, spend, roas)}</p>
      </div>
    </InsightBox>
  )
}

/**
 * Both forms of the insight are wrapped in this, so the frame and the region's mark stay the same
 * whichever is drawn.
 */
function InsightBox({ children }: { readonly children: ReactNode }) {
  return (
    <div data-parity-region="insight" className="min-w-0 rounded-card border border-border bg-surface shadow-card">
      {children}
    </div>
  )
}

type UnfoldingProps = {
  readonly label: ReactNode
  /** Beside the label, while it is closed. */
  readonly closedText: string | null
  readonly children: ReactNode
}

/**
 * While closed, the children are taken out of the page and not just hidden. State inside them
 * would be lost on closing, and `aria-controls` goes away together with its target.
 */
function Unfolding({ label, closedText, children }: UnfoldingProps) {
  // Starts closed. React keeps this value when another week arrives, as long as the report stays
  // mounted and that week has a headline or callouts too; otherwise the other form replaces this
  // one and the value is lost.
  const [isOpen, setOpen] = useState(false)
  const bodyId = useId()
  // The middle span stays when open, only without its text, and so keeps the chevron at the far
  // end.
  return (
    <>
      <button
        type="button"
        aria-expanded={isOpen}
        aria-controls={isOpen ? bodyId : undefined}
        onClick={() => setOpen(!isOpen)}
        className="flex min-h-11 w-full items-center gap-2 rounded-card px-4 text-left -outline-offset-2 hover:bg-hover"
      >
        {label}
        <span className="min-w-0 grow truncate text-secondary">{!isOpen && closedText}</span>
        <Chevron isOpen={isOpen} />
      </button>
      {isOpen && (
        <div id={bodyId} className={cx('space-y-2 px-4 pb-3 text-secondary wrap-anywhere')}>
          {children}
        </div>
      )}
    </>
  )
}

/**
 * Takes just the one field it needs from the insight, so it can be called without a whole board.
 */
export function generatedWhatsWorking(
  { leadSpender }: Pick<ReadyClientBoard['whatsWorking'], 'leadSpender'>,
  spend: number | null,
  roas: number | null,
): string {
  // Written even if both figures are null, since the formatters take null as well.
  const sentence = `Spend ${usd(spend)} at ${formatRoas(roas)} ROAS.`
  // The second sentence needs a share. With a share of 40 it names the advertisement and 40
  // percent; with null it is left out, and the first sentence stands alone. A share of 0 is a
  // figure and keeps it.
  if (!leadSpender || leadSpender.shareOfSpendPct === null) return sentence
  return `${sentence} ${adTitle(leadSpender)} led spend at ${formatPct(leadSpender.shareOfSpendPct)} of the account.`
}
