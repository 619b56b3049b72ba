/*
 * Draws a week's advertisements as rows that unfold, either the launches in two blocks or the top
 * ones in a single list. Each record is first mapped to an AdRowView, by launchRowView or by
 * topRowView, and from there both kinds go through the same AdRows and AdRow, which don't know
 * what list they are in. A new figure or paragraph therefore belongs in the mapping and not in the
 * row. The caller holds the chosen list, through `list` and `onList`, while each row holds whether
 * it is open.
 */
import { type ReactNode, useId, useState } from 'react'
import { cx } from '../../../../../renderer/shared/cx'
import { SegmentedChoice } from '../../../blocks/segmented-choice'
import { A2uiWeeklyGridChangeTagText } from '../../../charts/changes/change-cells'
import { shortUtcMonthDay } from '../../../series/weeks/calendar-days'
import { TagFlag } from '../cards/ad-marks'
import { AdPicture, tileToneClass, useUnfailed } from '../cards/ad-picture'
import { useOptionalAdReview } from '../cards/ad-review'
import { Chevron } from '../cards/fold-card'
import { type AdList, LIST_OPTIONS, launchesOnLatestWeekOnly, TALVRENN_BOARD_COPY, TALVRENN_REPORT_COPY } from '../copy'
import type { Ad, AdTag, ReadyClientBoard } from '../records'
import { countText, formatPct, formatRoas, joined, labelled, makerLabel, NO_VALUE, present, usd } from '../value-texts'
import { type WowTag, wowTag } from '../wow-tag'

type CreativeListProps = {
  readonly list: AdList
  readonly onList: (list: AdList) => void
  readonly launches: ReadyClientBoard['launches']
  readonly topAds: readonly Ad[]
  readonly isLatestWeek: boolean
  readonly latestRange: string
  /** Without it, nobody can say what the agency launched. */
  readonly makerKnown: boolean
}

/** The week's new advertisements, or those that cost most. */
export function CreativeList(props: CreativeListProps) {
  // The chosen list is looked at first and `launches.available` second, so the top advertisements
  // show even for a week without launches. Where there are none to show, one sentence with
  // `latestRange` replaces both blocks.
  const { list, onList, launches, topAds, isLatestWeek, latestRange, makerKnown } = props
  const copy = TALVRENN_REPORT_COPY
  return (
    <section aria-label={copy.listLabel} data-parity-region="concepts" className="grid min-w-0 gap-4">
      <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
        <SegmentedChoice label={copy.listLabel} options={LIST_OPTIONS} value={list} onChange={onList} look="joined" />
        <h3 className="type-heading">{list === 'launches' ? copy.launchesTitle : copy.topTitle}</h3>
      </div>
      {list === 'top' ? (
        <AdRows ads={topAds.map((ad) => topRowView(ad, isLatestWeek))} empty={copy.topEmpty} />
      ) : launches.available ? (
        <>
          <LaunchBlock
            title={copy.zarnLastWeek}
            rows={launches.zarnLastWeek}
            empty={makerKnown ? copy.zarnLastWeekEmpty : TALVRENN_BOARD_COPY.makersUnknown}
          />
          <LaunchBlock title={copy.allNew} rows={launches.allNewWithTraction} empty={copy.allNewEmpty} />
        </>
      ) : (
        <p className="text-muted">{launchesOnLatestWeekOnly(latestRange)}</p>
      )}
    </section>
  )
}

type LaunchBlockProps = { readonly title: string; readonly rows: readonly Ad[]; readonly empty: string }

/**
 * The number beside the title counts the rows, so an empty block shows 0 together with the `empty`
 * sentence.
 */
function LaunchBlock({ title, rows, empty }: LaunchBlockProps) {
  return (
    <div className="min-w-0">
      <h4 className="mb-1 type-strong">
        {title} <span className="text-muted tabular-nums">{rows.length}</span>
      </h4>
      <AdRows ads={rows.map(launchRowView)} empty={empty} />
    </div>
  )
}

/**
 * The key is the advertisement's id, so a row that moves within its list stays open. Ids must be
 * unique in a list; the record schemas see to that by keeping the first of two advertisements with
 * the same `adId`.
 */
function AdRows({ ads, empty }: { readonly ads: readonly AdRowView[]; readonly empty: string }) {
  if (ads.length === 0) return <p className="text-muted">{empty}</p>
  return (
    <ol className="divide-y divide-divider">
      {ads.map((ad) => (
        <AdRow key={ad.id} ad={ad} />
      ))}
    </ol>
  )
}

/**
 * Figure tells the two shapes apart by the mere presence of `change`. A text figure must not carry
 * that key, not even as undefined.
 */
type RowFigure =
  { readonly strong?: string; readonly rest: string; readonly tone?: 'success' | 'muted' } | { readonly change: WowTag }

export type AdRowView = {
  readonly id: string
  /**
   * With null the number's column stays empty but keeps its width, so the pictures remain in line.
   */
  readonly rank: number | null
  readonly code: string
  readonly headline: string | null
  readonly thumbnailUrl: string | null
  readonly tag: AdTag | null
  readonly figures: readonly RowFigure[]
  /** One paragraph each. */
  readonly details: readonly string[]
}

/**
 * An unknown share of spend is left out, so this row has two or three figures. A top row keeps the
 * place and fills it with `NO_VALUE`.
 */
function launchRowView(ad: Ad): AdRowView {
  const { description, maker, angle, format, iterate, shareOfSpendPct } = ad
  const made = joined([makerLabel(maker), launchNote(ad), labelled('Angle', angle), labelled('Format', format)])
  return {
    ...placeOf(ad),
    tag: ad.tag,
    figures: [
      { strong: formatRoas(ad.roas), rest: 'ROAS' },
      { strong: usd(ad.spend), rest: 'spend this week' },
      ...(shareOfSpendPct === null
        ? []
        : [{ rest: `${formatPct(shareOfSpendPct)} of account spend`, tone: 'success' } as const]),
    ],
    details: present([description, made, labelled('Next', iterate)]),
  }
}

/**
 * Without a launch day there is no note, even if `daysLive` is known. Without `daysLive` the day
 * stands alone; 0 is not null, so it is still written out.
 */
function launchNote({ launchedOn, daysLive }: Ad): string | null {
  if (!launchedOn) return null
  const live = daysLive === null ? '' : `, ${countText(daysLive)} days live`
  return `Launched ${shortUtcMonthDay(launchedOn)}${live}`
}

/**
 * For an older week the tag, the word "new" and the next step are left out. Spend, share, ROAS and
 * its change are shown for every week.
 */
function topRowView(ad: Ad, isLatestWeek: boolean): AdRowView {
  const { benefit, angle, format, maker, iterate, shareOfSpendPct, prevRoas } = ad
  // A change goes before the word "new", so a row shows one of them or neither, but not both.
  const change = wowTag(ad.roasWowPct)
  // Null means that there is no earlier ROAS. An earlier ROAS of 0 is a figure, and doesn't make
  // the advertisement new.
  const isNew = isLatestWeek && prevRoas === null
  const made = [
    labelled('Core benefit', benefit),
    labelled('Angle', angle),
    labelled('Format', format),
    labelled('Made by', makerLabel(maker)),
  ]
  return {
    ...placeOf(ad),
    // The list is in the order of spend already.
    tag: isLatestWeek && ad.tag !== 'top_spender' ? ad.tag : null,
    figures: [
      { strong: usd(ad.spend), rest: 'spend' },
      { rest: shareOfSpendPct === null ? NO_VALUE : `${formatPct(shareOfSpendPct, 2)} of account spend` },
      { strong: formatRoas(ad.roas), rest: 'ROAS' },
      ...(change ? [{ change }] : isNew ? [{ rest: 'new', tone: 'muted' } as const] : []),
    ],
    details: present([ad.description, joined(made), isLatestWeek ? labelled('Next', iterate) : null]),
  }
}

/**
 * The fields that both kinds of row take over unchanged, with `adId` renamed to `id`. Tag, figures
 * and details differ, so the callers add them.
 */
function placeOf({ adId, rank, code, headline, thumbnailUrl }: Ad) {
  return { id: adId, rank, code, headline, thumbnailUrl }
}

const FIGURE_TONES = { success: 'text-success', muted: 'text-muted' } as const

/**
 * With `content-visibility` the browser skips the drawing of rows off the screen and reserves
 * 4.5rem for a row it hasn't measured yet, which keeps the scrollbar roughly right. This also
 * clips the row at its edges, and the clip margin leaves 4px there for outlines.
 */
function AdRow({ ad }: { readonly ad: AdRowView }) {
  const { id, rank, code, headline, thumbnailUrl, tag, figures, details } = ad
  // Kept per row, so opening one doesn't close another. A row that leaves the list and comes back
  // starts closed.
  const [isOpen, setOpen] = useState(false)
  // `aria-controls` uses this id only while the row is open. The paragraphs of a closed row aren't
  // in the page, and the id would point at nothing.
  const detailsId = useId()
  return (
    <li className="py-3 [contain-intrinsic-block-size:auto_4.5rem] [content-visibility:auto] [overflow-clip-margin:4px]">
      <div className="flex min-w-0 items-start gap-3">
        <span className="w-5 shrink-0 text-right text-muted tabular-nums">{rank !== null && `${rank}.`}</span>
        <OpensReview adId={id} code={code}>
          <Thumbnail url={thumbnailUrl} headline={headline} code={code} />
        </OpensReview>
        <div className="min-w-0 grow">
          <div className="flex flex-wrap items-center gap-x-2 wrap-anywhere">
            <span className="text-muted">{code}</span>
            {headline && <span className="type-strong">{headline}</span>}
            <TagFlag tag={tag} />
          </div>
          <div className="flex flex-wrap gap-x-4 text-secondary tabular-nums">
            {figures.map((figure, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a figure is its place.
              <Figure key={index} figure={figure} />
            ))}
          </div>
        </div>
        {details.length > 0 && (
          <button
            type="button"
            aria-expanded={isOpen}
            aria-controls={isOpen ? detailsId : undefined}
            aria-label={`${TALVRENN_REPORT_COPY.details}: ${code}`}
            onClick={() => setOpen(!isOpen)}
            className="grid size-8 shrink-0 place-items-center rounded-control hover:bg-hover any-pointer-coarse:size-11"
          >
            <Chevron isOpen={isOpen} />
          </button>
        )}
      </div>
      {isOpen && (
        <div id={detailsId} className="mt-2 space-y-1 pl-23 text-secondary wrap-anywhere">
          {details.map((text) => (
            <p key={text}>{text}</p>
          ))}
        </div>
      )}
    </li>
  )
}

type OpensReviewProps = { readonly adId: string; readonly code: string; readonly children: ReactNode }

/** A component of its own, so that an ad that opens doesn't render all rows again. */
function OpensReview({ adId, code, children }: OpensReviewProps) {
  const review = useOptionalAdReview()
  // With no review around the list, or for an advertisement that it can't open, the picture is
  // drawn plain and adds no tab stop.
  if (!review?.canOpen(adId)) return children
  // The button's name is the visually hidden text. The picture is hidden from screen readers, or
  // its own alternative text would be read as part of that name.
  return (
    <button type="button" onClick={() => review.open(adId)} className="shrink-0 rounded-control">
      <span className="sr-only">{`Open ${code} in Ad review`}</span>
      <span aria-hidden>{children}</span>
    </button>
  )
}

function Figure({ figure }: { readonly figure: RowFigure }) {
  if ('change' in figure) return <A2uiWeeklyGridChangeTagText change={figure.change} />
  // Without a tone the class is undefined, and the text keeps the colour of the line around it.
  const { strong, rest, tone } = figure
  return (
    <span className={tone && FIGURE_TONES[tone]}>
      {strong && <strong className="font-semibold text-primary">{strong}</strong>} {rest}
    </span>
  )
}

type ThumbnailProps = { readonly url: string | null; readonly headline: string | null; readonly code: string }

function Thumbnail({ url, headline, code }: ThumbnailProps) {
  // Without a `shownUrl` the coloured tile below stands in at the same size, so the row doesn't
  // change its height. `onFail` reports a picture that didn't load back to the hook.
  const { shownUrl, fail } = useUnfailed(url)
  // The code stands in for a missing headline. On the tile this name is hidden from screen
  // readers, as the row has the code and headline as text already.
  const name = headline ?? code
  const look = 'size-12 shrink-0 overflow-clip rounded-control'
  if (shownUrl) return <AdPicture url={shownUrl} alt={name} onFail={fail} className={cx(look, 'object-cover')} />
  return (
    <span aria-hidden className={cx(look, 'grid place-items-center p-1 text-center', tileToneClass(code))}>
      <span className="line-clamp-3 text-[8px] leading-tight wrap-anywhere">{name}</span>
    </span>
  )
}
