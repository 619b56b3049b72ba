/*
 * Opens one advertisement of the board in a drawer beside the cards. The provider keeps only the
 * id of the open one and looks its record up in the current board, so the drawer follows new data.
 * Cards reach `open`, `close` and `canOpen` through the context, whose value changes with the
 * board's ads and not with what is open.
 */
import { createContext, type ReactNode, useCallback, useContext, useMemo, useState } from 'react'
import { Drawer, DrawerBody, DrawerHeader } from '../../../../kit/overlays/drawer'
import type { Ad, ReadyClientBoard } from '../records'
import { adTitle, formatRoas, labelled, makerLabel, NO_VALUE, usd, usdCents } from '../value-texts'
import { AdMarks, WowDelta } from './ad-marks'
import { AdThumb } from './ad-picture'
import { AgencyTable, NUMBER_CELL_CLASS, ROW_HEADER_CLASS } from './agency-table'

/** Stays the same while an advertisement opens and closes, so that the cards don't render again. */
type AdReview = {
  /**
   * An id that isn't on the board opens nothing, because the provider drops it while it renders.
   */
  readonly open: (adId: string) => void
  readonly close: () => void
  /** Whether the advertisement is on the board. */
  readonly canOpen: (adId: string) => boolean
}

/**
 * `null` has two meanings here: there is no provider above, or its board is `null`.
 */
const AdReviewContext = createContext<AdReview | null>(null)

export function useAdReview(): AdReview {
  const review = useContext(AdReviewContext)
  // Thrown inside a provider without a board too. A card that can stand there needs
  // `useOptionalAdReview`.
  if (!review) throw new Error('useAdReview must be used inside <AdReviewProvider>')
  return review
}

/** `null` on a board without a client. */
export function useOptionalAdReview(): AdReview | null {
  return useContext(AdReviewContext)
}

type AdReviewProviderProps = {
  /** `null` on a board without a client, where nothing can be opened. */
  readonly board: ReadyClientBoard | null
  readonly children: ReactNode
}

/** Lets the cards inside it open an advertisement of the board beside them. */
export function AdReviewProvider({ board, children }: AdReviewProviderProps) {
  const [openId, setOpenId] = useState<string | null>(null)
  const boardClientId = board?.clientId ?? null
  // The client of the render before, kept to notice that the board now belongs to another one.
  const [clientId, setClientId] = useState(boardClientId)
  const ads = useMemo(() => (board ? boardAdsOnScreen(board) : null), [board])
  // State is set during the render, so React starts this component over before it draws the
  // children. The first branch has to store the new client id, or its condition would stay true
  // and the render would never settle. The second branch closes the drawer when newer data of the
  // same client no longer has the advertisement.
  if (clientId !== boardClientId) {
    setClientId(boardClientId)
    setOpenId(null)
  } else if (openId !== null && !ads?.has(openId)) setOpenId(null)
  // Decided here too, so that not even one frame shows the advertisement under another client's name.
  const ad = (clientId === boardClientId && openId !== null && ads?.get(openId)) || null

  // Needs no dependencies, as React keeps `setOpenId` the same. A new function on each render
  // would give `review` a new value too, and every reader of the context would render again.
  const close = useCallback(() => setOpenId(null), [])
  const review = useMemo(
    () => ads && { open: setOpenId, close, canOpen: (adId: string) => ads.has(adId) },
    [close, ads],
  )
  return (
    <AdReviewContext value={review}>
      {children}
      <AdReviewDrawer ad={ad} onClose={close} />
    </AdReviewContext>
  )
}

/** By their ids. Of two records of one advertisement, the one of the top ads has the most to say. */
function boardAdsOnScreen({ topAds, winningAds, launches }: ReadyClientBoard): ReadonlyMap<string, Ad> {
  const ads = [...topAds, ...winningAds, ...launches.zarnLastWeek, ...launches.allNewWithTraction]
  // A later entry of a `Map` replaces an earlier one with the same key, so the list is turned
  // round to let the first record win. An ad that is in `topAds` and in `launches` keeps its
  // record from `topAds`. `toReversed` works on a copy.
  return new Map(ads.toReversed().map((ad) => [ad.adId, ad]))
}

/**
 * The drawer itself stays mounted and only its content comes and goes, so `open` and the content
 * both hang on the one `ad`.
 */
function AdReviewDrawer({ ad, onClose }: { readonly ad: Ad | null; readonly onClose: () => void }) {
  return (
    <Drawer open={ad !== null} onClose={onClose}>
      {ad && <AdInFull ad={ad} />}
    </Drawer>
  )
}

function AdInFull({ ad }: { readonly ad: Ad }) {
  const maker = makerLabel(ad.maker)
  const notes = adReviewNotes(ad)
  return (
    <>
      <DrawerHeader eyebrow="Ad review" title={adTitle(ad)} />
      <DrawerBody className="space-y-4 [--card-ground:var(--elevated)] [--divider:var(--border)]">
        <AdThumb ad={ad} size="large" />
        <AdMarks
          ad={ad}
          detail={labelled('Made by', maker)}
          makerKnown={maker !== null}
          className="flex flex-wrap items-center gap-2"
        />
        {notes.length > 0 && (
          <dl className="grid gap-x-4 gap-y-1 sm:grid-cols-[1fr_3fr] sm:gap-y-3">
            {notes.map(({ label, text }) => (
              <div key={label} className="contents">
                <dt className="text-muted">{label}</dt>
                <dd className="mb-2 wrap-anywhere sm:mb-0">{text}</dd>
              </div>
            ))}
          </dl>
        )}
        <AdWeekTable ad={ad} />
      </DrawerBody>
    </>
  )
}

function adReviewNotes({ description, benefit, why, iterate }: Ad) {
  const notes = { 'What it shows': description, 'Core benefit': benefit, 'Why it works': why, 'Next step': iterate }
  // The notes appear in the order in which the object lists them. One that is `null` or empty goes
  // together with its label, and when none is left `AdInFull` leaves out the whole list.
  return Object.entries(notes).flatMap(([label, text]) => (text ? [{ label, text }] : []))
}

/**
 * In the order in which `AdWeekTable` writes its cells: name, last week, this week, change. Move
 * one here and it has to move there too.
 */
const WEEK_COLUMNS = [
  { label: 'This ad' },
  { label: 'Last week', numeric: true },
  { label: 'This week', numeric: true },
  { label: 'WoW', numeric: true },
]

function AdWeekTable({ ad }: { readonly ad: Ad }) {
  // The figures become texts here, so the table below treats all rows alike. The `CPA` row fills
  // only the cell of this week.
  const rows = [
    { label: 'Spend', last: usd(ad.prevSpend), now: usd(ad.spend), change: <WowDelta pct={ad.spendWowPct} /> },
    {
      label: 'ROAS',
      last: formatRoas(ad.prevRoas),
      now: formatRoas(ad.roas),
      change: <WowDelta pct={ad.roasWowPct} />,
    },
    { label: 'CPA', last: NO_VALUE, now: usdCents(ad.cpa), change: NO_VALUE },
  ]
  return (
    <AgencyTable columns={WEEK_COLUMNS}>
      {rows.map(({ label, last, now, change }) => (
        <tr key={label}>
          <th scope="row" className={ROW_HEADER_CLASS}>
            {label}
          </th>
          <td className={NUMBER_CELL_CLASS}>{last}</td>
          <td className={NUMBER_CELL_CLASS}>{now}</td>
          <td className={NUMBER_CELL_CLASS}>{change}</td>
        </tr>
      ))}
    </AgencyTable>
  )
}
