import type { CallListPage, CallListQuery, CallsTab } from '../../../../bridge/calls/call-list'

/** Null means any value. A client is asked for in the team's calls only. */
export type CallsFilters = Readonly<Pick<CallListPage, 'capture' | 'month' | 'tag' | 'client'>>
export type CallsFilterKey = keyof CallsFilters

export const NO_FILTERS: CallsFilters = { capture: null, month: null, tag: null, client: null }

/** The pseudo tag that filters for untagged calls. */
export const TAG_FILTER_NONE = 'none'

/** In the panel and among the chips. */
export const FILTER_GROUP_ORDER = ['client', 'month', 'tag', 'capture'] as const satisfies readonly CallsFilterKey[]

export const hasActiveFilter = (filters: CallsFilters) => FILTER_GROUP_ORDER.some((key) => filters[key] !== null)

export const sameFilters = (one: CallsFilters, other: CallsFilters) =>
  FILTER_GROUP_ORDER.every((key) => one[key] === other[key])

/** The filters that apply on a tab. */
export const filtersFor = (tab: CallsTab, filters: CallsFilters): CallsFilters =>
  tab === 'team' ? filters : { ...filters, client: null }

export function queryOf(tab: CallsTab, filters: CallsFilters, cursor: string | null): CallListQuery {
  const { capture, month, tag, client } = filtersFor(tab, filters)
  return { tab, capture, month, tag, client, cursor }
}
