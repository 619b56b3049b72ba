/*
 * Turns the query string into a valid board choice and writes choices back to it. Parameters are
 * compared with what is permitted, and an unknown value falls back to a default, so a stale link
 * still opens a board. The permitted weeks come from a payload's ready client through `weeksOf`;
 * without such a client, a week in the address reads as the latest. A board that isn't saved keeps
 * its list in local state instead.
 */
import { useMemo, useState } from 'react'
import { useInstantSearchParams } from '../../../../runtime/navigation/use-instant-search-params'
import type { AdList } from '../copy'
import { type Audience, type MakerChoice, readyClientOf, type TalvrennBoardPayload } from '../records'

/** What is chosen on a saved board. It stands in the address, except for what is the default. */
export type BoardAddress = {
  readonly view: Audience
  readonly list: AdList
  /** `null` for the latest one. */
  readonly week: string | null
  readonly makers: MakerChoice
}

const TALVRENN_BOARD_PARAMS = { view: 'view', list: 'list', week: 'week', makers: 'makers' } as const

/**
 * Choosing one of these removes its parameter, so a missing parameter has to read as the same
 * value. For `view` that holds where 'exec' is permitted. With the audiences 'client' and
 * 'internal', a missing view reads as 'client', and choosing 'client' writes `view=client`.
 */
const DEFAULTS = { view: 'exec', list: 'launches', week: null, makers: 'overall' } as const satisfies BoardAddress

export function readTalvrennBoardAddress(
  params: URLSearchParams,
  audiences: readonly Audience[],
  weeks: readonly string[],
): BoardAddress {
  const { view, list, week, makers } = TALVRENN_BOARD_PARAMS
  return {
    view: audiences.find((audience) => audience === params.get(view)) ?? defaultAudience(audiences),
    list: params.get(list) === 'top' ? 'top' : DEFAULTS.list,
    week: weeks.find((start) => start === params.get(week)) ?? DEFAULTS.week,
    makers: params.get(makers) === 'zarn' ? 'zarn' : DEFAULTS.makers,
  }
}

function defaultAudience(audiences: readonly Audience[]): Audience {
  return audiences.includes(DEFAULTS.view) ? DEFAULTS.view : (audiences[0] ?? 'client')
}

type AddressOptions = {
  readonly audiences: readonly Audience[]
  readonly weeks: readonly string[]
  readonly latestWeek: string | null
  /** Without it, all advertisements are shown, whatever the address says. */
  readonly makerKnown?: boolean
}

export function useTalvrennBoardAddress({ audiences, weeks, latestWeek, makerKnown = true }: AddressOptions) {
  const { searchParams, updateSearchParams } = useInstantSearchParams()
  // Reading doesn't clean the address: a value refused here, or overruled by `makerKnown` below,
  // stays in the query string and counts again once it is permitted.
  const address = readTalvrennBoardAddress(searchParams, audiences, weeks)
  /** The default leaves the address. */
  function choose(key: keyof BoardAddress, value: string | null) {
    const name = TALVRENN_BOARD_PARAMS[key]
    updateSearchParams(
      (params) => (value === null || value === DEFAULTS[key] ? params.delete(name) : params.set(name, value)),
      { answeredOnScreen: true },
    )
  }
  return {
    ...address,
    makers: makerKnown ? address.makers : DEFAULTS.makers,
    chooseView: (view: Audience) => choose('view', view),
    chooseList: (list: AdList) => choose('list', list),
    // The latest week is stored as no week, so the address goes on meaning the latest one when a
    // newer week arrives.
    chooseWeek: (week: string | null) => choose('week', week === latestWeek ? null : week),
    chooseMakers: (makers: MakerChoice) => choose('makers', makers),
  }
}

/** For a board that isn't saved, and so has no address. */
export function useLocalTalvrennBoardList() {
  const [list, onList] = useState<AdList>(DEFAULTS.list)
  return useMemo(() => ({ list, onList }), [list])
}

/** The weeks that a payload offers. */
export function weeksOf(payload: TalvrennBoardPayload) {
  const client = readyClientOf(payload)
  return {
    weeks: client?.weekRail.map(({ week }) => week.start) ?? [],
    latest: client?.latestWeek.start ?? null,
    makerKnown: client?.makerKnown ?? false,
  }
}
