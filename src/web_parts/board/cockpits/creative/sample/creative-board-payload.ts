/*
 * Turns the weekly sums of brands into the payload that a creative board draws for one audience.
 * brandWeeksOf first splits each week into ads; from these, clientBoardOf builds the board of the
 * requested brand, and agencyRecordOf compares the brands by their latest weeks. Both use
 * adRecordOf for single ads, and metricOf with changePct for figures and their change. Sums stay
 * in cents until a record is built, and a ratio that has nothing to divide by is null.
 */
import {
  type Ad,
  type AgencyRecord,
  AUDIENCES,
  type Audience,
  type ClientAd,
  type ClientBoardState,
  type MakerChoice,
  type MetricRow,
  type ReadyClientBoard,
  type TalvrennBoardPayload,
} from '../records'
import { countText, formatPct, formatRoas, isCostMetric, usd, weekRangeLabel } from '../value-texts'
import { type AdWeek, type Brand, type BrandWeek, brandWeeksOf, type Sums } from './brand-weeks'
import { SPRINT_IDEAS } from './concepts'

/**
 * Makes the payload of a creative board as the server does. The gallery, the tests and the local platform call it, each
 * with brands of its own.
 */

export type CreativeBoardRequest = {
  readonly clientId: string
  readonly audience: Audience
  /** `null` for the latest one. */
  readonly week?: string | null
  /**
   * With 'zarn' the client board counts the agency's own ads alone. The agency record depends
   * neither on this nor on the week.
   */
  readonly makers?: MakerChoice
  readonly audiences?: readonly Audience[]
  /** The address of an advertisement's picture or video. */
  readonly pictureOf?: (ad: AdWeek) => string | null
  /** What is still missing: "clients_pending", "weeks_pending", "pictures_pending". */
  readonly pending?: readonly string[]
}

/**
 * Counted from the newest. Of twelve known weeks, the four oldest appear in the list of weeks and
 * in the number series, but not on the rail.
 */
const RAIL_WEEKS = 8
/**
 * Concepts per week by place in the order of ROAS: the best angle gets 3, the fourth gets 1.
 */
const SPRINT_CONCEPTS = [3, 2, 2, 1]
const COMPARED = ['spend', 'revenue', 'roas', 'cpa', 'launched', 'newWinners'] as const
const TRACKED = ['spend', 'roas', 'cpa'] as const
/**
 * Follows COMPARED, so a key added there also needs a case in the switch of metricOf.
 */
type MetricKey = (typeof COMPARED)[number]

export function creativeBoardPayload(brands: readonly Brand[], request: CreativeBoardRequest): TalvrennBoardPayload {
  const { clientId, audience, makers = 'overall', audiences = AUDIENCES, pending = [] } = request
  const brand = brands.find((each) => each.clientId === clientId)
  if (!brand) throw new Error(`No brand ${clientId}`)
  // While other clients are pending, the agency record is made from the requested brand alone, so
  // its leaderboards have no other brand in them.
  const agency = agencyRecordOf(pending.includes('clients_pending') ? [brand] : brands, request)
  const client = clientBoardOf(brand, request)
  // The const assertion keeps each audience as a literal, which ties it to the records that its
  // view carries.
  const view = {
    exec: { audience: 'exec', client, agency },
    client: { audience: 'client', client },
    internal: { audience: 'internal', agency },
  } as const
  return {
    state: 'board',
    clientName: brand.clientName,
    audiences,
    audience,
    makers,
    view: view[audience],
    ...(pending.length > 0 && { partial: { reasons: pending } }),
  }
}

function clientBoardOf(brand: Brand, request: CreativeBoardRequest): ClientBoardState {
  const { clientId, clientName } = brand
  const { makers = 'overall', pending = [] } = request
  // Kept beside the narrowed weeks, because shares are taken of what the whole account spent. Both
  // lists have the same length and order, so one index fits both.
  const all = brandWeeksOf(brand)
  // Narrowing comes after brandWeeksOf has marked the winners, so an ad is still judged against
  // the whole brand and not against the agency's ads.
  const weeks = all.map((week) => (makers === 'zarn' ? zarnPartOf(week) : week))
  const latest = weeks.at(-1)
  if (!latest) return { state: 'no_weeks', clientName }
  // No week, null and an unknown start all give -1 here, and then the latest week is taken.
  const asked = weeks.findIndex(({ start }) => start === request.week)
  const place = asked < 0 ? weeks.length - 1 : asked
  // Ends with the selected week, so at(-1) is that week and at(-2) the one before. For the first
  // week at(-2) is undefined, and its changes come out as null.
  const until = weeks.slice(0, place + 1)
  const selected = weeks[place] ?? latest
  const accountSpend = all[place]?.spend ?? 0
  // Comparing the objects is enough, since both come from the same array.
  const isLatestWeek = selected === latest
  // The rank is the place in the list that is passed in, so it starts at 1 again for top ads,
  // winning ads and launches.
  const adsOf = (ads: readonly AdWeek[]) =>
    ads.map((ad, index) => adRecordOf(ad, { until, accountSpend, rank: index + 1, request }))
  // Shortens what is listed while older weeks are pending. The selected week and its comparisons
  // still come from the full list.
  const known = weeks.slice(pending.includes('weeks_pending') ? -2 : 0)
  const messaging = messagingOf(until, accountSpend)
  const [best, second] = messaging.toSorted((a, b) => (b.roas ?? 0) - (a.roas ?? 0))
  // The ads are sorted by spend, and narrowing keeps that order, so the first is the one that
  // costs the most. It is undefined if the agency ran none that week.
  const [lead] = adsOf(selected.ads)
  const launches = selected.ads.filter(({ isLaunch }) => isLaunch)
  const changeOf = (key: MetricKey) => changePct(metricOf(selected, key), metricOf(until.at(-2), key))
  // Advice, callouts and launches belong to the latest week; for an older one they are null or
  // empty. A count of launches is null there and not 0, which would read as a result.
  return {
    state: 'ready',
    clientId,
    clientName,
    weeks: known.map(({ start }) => ({ start })),
    weekRail: known
      .slice(-RAIL_WEEKS)
      .toReversed()
      .map(({ start, spend }) => ({ week: { start }, spend: spend / 100 })),
    selectedWeek: { start: selected.start },
    latestWeek: { start: latest.start },
    isLatestWeek,
    makerKnown: true,
    tiles: {
      spend: selected.spend / 100,
      spendWowPct: changeOf('spend'),
      roas: metricOf(selected, 'roas'),
      roasWowPct: changeOf('roas'),
      launchesWithTraction: isLatestWeek ? launches.filter(({ hasTraction }) => hasTraction).length : null,
      topThreeSharePct: percent(
        selected.ads.slice(0, 3).reduce((sum, { spend }) => sum + spend, 0),
        accountSpend,
      ),
      newWinners: metricOf(selected, 'newWinners'),
    },
    whatsWorking: {
      headline: isLatestWeek && best ? `“${best.angle}” brings the most for its money.` : null,
      callouts: isLatestWeek ? [best, second].flatMap((row) => (row ? [calloutOf(row)] : [])) : [],
      next: (isLatestWeek && lead?.iterate) || null,
      weekNote: null,
      leadSpender: lead ? { code: lead.code, headline: lead.headline, shareOfSpendPct: lead.shareOfSpendPct } : null,
    },
    launches: {
      available: isLatestWeek,
      zarnLastWeek: isLatestWeek ? adsOf(launches.filter(({ maker }) => maker === 'zarn')) : [],
      allNewWithTraction: isLatestWeek ? adsOf(launches.filter(({ hasTraction }) => hasTraction)) : [],
    },
    topAds: adsOf(selected.ads),
    winningAds: adsOf(
      selected.ads.filter(({ isWinner }) => isWinner).toSorted((a, b) => b.revenue / b.spend - a.revenue / a.spend),
    ),
    messaging,
    sprint: SPRINT_CONCEPTS.flatMap((conceptsPerWeek, index) => {
      // With three angles in the week, the fourth place finds none and adds nothing, so the sprint
      // has the rows 3, 2 and 2.
      const angle = messaging.toSorted((a, b) => (b.roas ?? 0) - (a.roas ?? 0))[index]?.angle
      return angle ? [{ angle, conceptsPerWeek, description: SPRINT_IDEAS[angle] ?? '' }] : []
    }),
    angleOrder: Object.keys(SPRINT_IDEAS),
    numbers: {
      series: known.map((week) => ({
        start: week.start,
        launched: metricOf(week, 'launched'),
        newWinners: metricOf(week, 'newWinners'),
        spend: metricOf(week, 'spend'),
        revenue: metricOf(week, 'revenue'),
        roas: metricOf(week, 'roas'),
      })),
      thisWeekVsLast: COMPARED.map((key) => ({
        key,
        lastWeek: metricOf(until.at(-2), key),
        thisWeek: metricOf(selected, key),
        wowPct: changeOf(key),
        worseWeeks: worseWeeksOf(until, key),
      })),
    },
  }
}

function calloutOf({ angle, adsLive, roas, shareOfSpendPct }: ReadyClientBoard['messaging'][number]) {
  const ads = adsLive === 1 ? 'One ad' : `${countText(adsLive)} ads`
  return { angle, text: `${ads} at ${formatRoas(roas)} ROAS, with ${formatPct(shareOfSpendPct)} of spend.` }
}

/** One row for each angle of the last week, the most expensive first. */
function messagingOf(until: readonly BrandWeek[], accountSpend: number): ReadyClientBoard['messaging'] {
  // Rows are made for angles that run now. One that ran only in the week before gets no row, and
  // one that is new has a null change.
  const [before, now] = [until.at(-2), until.at(-1)]
  const sumsOf = (week: BrandWeek | undefined, angle: string) =>
    sumOf((week?.ads ?? []).filter(({ concept }) => concept.angle === angle))
  const angles = [...new Set((now?.ads ?? []).map(({ concept }) => concept.angle))]
  return angles
    .map((angle) => {
      const ads = (now?.ads ?? []).filter(({ concept }) => concept.angle === angle)
      const roas = roasOf(sumOf(ads))
      const winners = ads.filter(({ isWinner }) => isWinner).length
      // Ads arrive sorted by spend, so the note comes from the most expensive winner of the angle.
      return {
        angle,
        adsLive: ads.length,
        winners,
        shareOfSpendPct: percent(sumOf(ads).spend, accountSpend),
        roas,
        roasWowPct: changePct(roas, roasOf(sumsOf(before, angle))),
        note: winners > 0 ? (ads.find(({ isWinner }) => isWinner)?.concept.iterate ?? null) : null,
      }
    })
    .toSorted((a, b) => (b.shareOfSpendPct ?? 0) - (a.shareOfSpendPct ?? 0))
}

type AdPlace = {
  /** The weeks up to the drawn one. */
  readonly until: readonly BrandWeek[]
  /**
   * In cents, and of the whole brand even if the weeks hold the agency's ads alone.
   */
  readonly accountSpend: number
  readonly rank: number
  readonly request: CreativeBoardRequest
}

function adRecordOf(ad: AdWeek, { until, accountSpend, rank, request }: AdPlace): Ad {
  const { concept, code } = ad
  // An ad keeps its code from week to week, which is how its earlier figures are found. A launch
  // has none, so its previous values and changes are null.
  const before = until.at(-2)?.ads.find((each) => each.code === code)
  const { start = '' } = until.at(-1) ?? {}
  const roas = roasOf(ad)
  const prevRoas = before ? roasOf(before) : null
  const isLead = until.at(-1)?.ads[0]?.code === code
  // The first tag that fits wins: a launch that is also a new winner is tagged as the winner, and
  // the top spender shows as such only if nothing better applies. The reason must stand after the
  // spread concept, or every ad would keep its own. Dates without a time are parsed as UTC, so
  // days come out whole: launched on the third day of the week gives -2 + 7 = 5.
  return {
    ...{ adId: `ad-${code.toLowerCase()}`, code, ...concept, format: ad.format, maker: ad.maker },
    why: ad.isWinner ? concept.why : null,
    thumbnailUrl: request.pending?.includes('pictures_pending') ? null : (request.pictureOf?.(ad) ?? null),
    tag: ad.isNewWinner
      ? 'new_winner'
      : ad.isWinner
        ? 'winner'
        : ad.isLaunch && ad.hasTraction
          ? 'traction'
          : isLead
            ? 'top_spender'
            : null,
    launchedOn: ad.launchedOn,
    // To the end of the week.
    daysLive: (Date.parse(start) - Date.parse(ad.launchedOn)) / 86_400_000 + 7,
    rank,
    spend: ad.spend / 100,
    prevSpend: before ? before.spend / 100 : null,
    spendWowPct: changePct(ad.spend, before?.spend ?? null),
    shareOfSpendPct: percent(ad.spend, accountSpend),
    revenue: ad.revenue / 100,
    roas,
    prevRoas,
    roasWowPct: changePct(roas, prevRoas),
    cpa: cpaOf(ad),
  }
}

function agencyRecordOf(brands: readonly Brand[], request: CreativeBoardRequest): AgencyRecord {
  const results = brands.map((brand) => ({ brand, weeks: brandWeeksOf(brand) }))
  // Dates written as year, month and day sort correctly as text. Brands without weeks add nothing,
  // and if none has any, the result is undefined.
  const latestStart = results
    .flatMap(({ weeks }) => weeks.at(-1)?.start ?? [])
    .sort()
    .at(-1)
  // Each brand contributes launches from its own latest week, if they have traction. The order by
  // revenue made here is what the ranks and the best launch of a client rely on.
  const launches = results
    .flatMap(({ brand: { clientId, clientName }, weeks }) => {
      const now = weeks.at(-1)
      const ads = (now?.ads ?? []).filter(({ isLaunch, hasTraction }) => isLaunch && hasTraction)
      return ads.map((ad): ClientAd => {
        const place = { until: weeks, accountSpend: now?.spend ?? 0, rank: 0, request }
        return { clientId, clientName, ...adRecordOf(ad, place) }
      })
    })
    .toSorted((a, b) => (b.revenue ?? 0) - (a.revenue ?? 0))
  // The rank can be given only now, after the launches of all brands have been sorted together;
  // until here it is 0.
  const ours = launches.filter(({ maker }) => maker === 'zarn').map((ad, index) => ({ ...ad, rank: index + 1 }))
  return {
    latestWeek: latestStart ? { start: latestStart } : null,
    clientHealth: results.map(({ brand, weeks }) => {
      const { clientId, clientName, monthlyFeeUsd, spend30 } = brand
      // A single worse week doesn't count. With streaks of 3 for ROAS, 2 for CPA and 1 for spend,
      // two figures remain: the risk is high and the shortest streak is 2.
      const worse = TRACKED.map((key) => ({ key, streak: worseWeeksOf(weeks, key) })).filter(({ streak }) => streak > 1)
      const changeOf = (key: MetricKey) => changePct(metricOf(weeks.at(-1), key), metricOf(weeks.at(-2), key))
      // The fee is in dollars and the spend in cents, hence the factor of 100. A fee of 9,800
      // beside 1,032,000 cents of spend is 980,000 of 2,012,000, or about 48.7 percent.
      return {
        ...{ clientId, clientName, monthlyFeeUsd, hasWeeks: weeks.length > 0 },
        spend: metricOf(weeks.at(-1), 'spend'),
        spendWowPct: changeOf('spend'),
        roas: metricOf(weeks.at(-1), 'roas'),
        roasWowPct: changeOf('roas'),
        newWinners: metricOf(weeks.at(-1), 'newWinners'),
        launchesWithTraction: launches.filter((ad) => ad.clientId === clientId).length,
        spend30: spend30 / 100,
        feeSharePct: percent(monthlyFeeUsd * 100, monthlyFeeUsd * 100 + spend30),
        trendRisk: weeks.length === 0 ? null : worse.length > 1 ? 'high' : worse.length > 0 ? 'medium' : 'low',
        droppingWow:
          worse.length > 0
            ? { metrics: worse.map(({ key }) => key), minStreak: Math.min(...worse.map(({ streak }) => streak)) }
            : null,
      }
    }),
    kpiTracker: results
      .filter(({ weeks }) => weeks.length > 0)
      .map(({ brand: { clientId, clientName }, weeks }) => ({
        ...{ clientId, clientName },
        rows: TRACKED.map((key) => ({
          key,
          worseWeeks: worseWeeksOf(weeks, key),
          cells: weeks.map((week, index) => {
            const value = metricOf(week, key)
            // The first week looks up index -1, finds undefined and so gets a null change.
            return { week: { start: week.start }, value, wowPct: changePct(value, metricOf(weeks[index - 1], key)) }
          }),
        })),
      })),
    launchLeaderboard: ours,
    shoutOut: shoutOutOf(ours, latestStart),
    clientLeaderboard: results
      .map(({ brand: { clientId, clientName }, weeks }) => {
        const own = launches.filter((ad) => ad.clientId === clientId)
        const best = own[0] ? { code: own[0].code, headline: own[0].headline } : null
        // A brand without weeks stays on this leaderboard with zeros, whereas the tracker above
        // leaves it out.
        return {
          ...{ clientId, clientName, bestLaunch: best, launchesWithTraction: own.length },
          newWinners: metricOf(weeks.at(-1), 'newWinners') ?? 0,
          attributedRevenue: metricOf(weeks.at(-1), 'revenue') ?? 0,
        }
      })
      .toSorted((a, b) => b.attributedRevenue - a.attributedRevenue),
    alsoGettingTraction: launches.filter(({ maker }) => maker !== 'zarn'),
  }
}

/**
 * Expects launches that already have their ranks, in that order. Without a week or a launch there
 * is no message.
 */
function shoutOutOf(launches: readonly ClientAd[], start: string | undefined): string | null {
  if (!start || launches.length === 0) return null
  const lines = launches.map(({ rank, clientName, code, headline, revenue, roas }) => {
    return `${rank}. *${clientName}*: ${code} “${headline}”\n    ${usd(revenue)} at ${formatRoas(roas)} ROAS`
  })
  return `:tada: *Launches of ${weekRangeLabel({ start })}*\n\n${lines.join('\n')}\n\nThank you, everybody who made them.`
}

/** What the agency's own advertisements cost and brought. */
function zarnPartOf({ start, ads }: BrandWeek): BrandWeek {
  // A week without such ads is kept with sums of zero, so that the weeks still line up with those
  // of the whole brand.
  const own = ads.filter(({ maker }) => maker === 'zarn')
  return { start, ads: own, ...sumOf(own) }
}

function sumOf(ads: readonly Sums[]): Sums {
  return ads.reduce(
    (sum, { spend, revenue, purchases }) => ({
      spend: sum.spend + spend,
      revenue: sum.revenue + revenue,
      purchases: sum.purchases + purchases,
    }),
    { spend: 0, revenue: 0, purchases: 0 },
  )
}

function metricOf(week: BrandWeek | undefined, key: MetricKey): number | null {
  // A missing week is null, but a week without launches or winners counts as 0. Spend and revenue
  // come back in dollars.
  if (!week) return null
  switch (key) {
    case 'spend':
    case 'revenue':
      return week[key] / 100
    case 'roas':
      return roasOf(week)
    case 'cpa':
      return cpaOf(week)
    case 'launched':
      return week.ads.filter(({ isLaunch }) => isLaunch).length
    case 'newWinners':
      return week.ads.filter(({ isNewWinner }) => isNewWinner).length
  }
}

/**
 * Cents over cents, so nothing is converted; CPA below turns its spend into dollars.
 */
const roasOf = ({ spend, revenue }: Sums) => (spend > 0 ? revenue / spend : null)
const cpaOf = ({ spend, purchases }: Sums) => (purchases > 0 ? spend / 100 / purchases : null)
const percent = (part: number, whole: number) => (whole > 0 ? (part / whole) * 100 : null)

function changePct(now: number | null, before: number | null): number | null {
  // A previous value of zero is treated like a missing one, as nothing can be divided by it. From
  // 100 to 120 is 20, and from 100 to 0 is -100.
  return now === null || !before ? null : (now / before - 1) * 100
}

/** For how many weeks in a row a figure has been getting worse, up to the last one. */
function worseWeeksOf(weeks: readonly BrandWeek[], key: MetricRow['key'] & MetricKey): number {
  const values = weeks.map((week) => metricOf(week, key))
  let count = 0
  // Walks back from the last week and stops at the first that didn't get worse; an equal or
  // unknown value stops it, too. For a figure that should rise, 3, 4, 3.5, 3.2 gives 2.
  for (let index = values.length - 1; index > 0; index -= 1) {
    const change = changePct(values[index] ?? null, values[index - 1] ?? null)
    if (change === null || (isCostMetric(key) ? change <= 0 : change >= 0)) break
    count += 1
  }
  return count
}
