/*
 * Turns the options of a loaded page into the groups of the filter panel, and gives filter values
 * their labels. filterPanelGroups goes through the fixed group order, joins the kept values with
 * those from listedValues, labels them with filterValueLabel and then searches the labels. The
 * chips use the same label function, so a filter has one name in both places.
 */
import type { CallListPage } from '../../../../bridge/calls/call-list'
import { matches, searchKey } from '../../../shared/search-text'
import { callCaptureBadgeLabel } from '../../call-capture'
import { monthLabel } from '../list/call-groups'
import { type CallsFilterKey, type CallsFilters, FILTER_GROUP_ORDER, TAG_FILTER_NONE } from './calls-filters'

/** The available filter values come from the loaded page. */
export type FilterSource = Pick<
  CallListPage['result'],
  'captureOptions' | 'monthOptions' | 'tagOptions' | 'clientOptions' | 'clientOptionsOmitted'
>
/**
 * A null value is the choice that leaves the filter unset.
 */
type FilterChoice = { readonly value: string | null; readonly label: string }
export type FilterGroup = {
  readonly key: CallsFilterKey
  readonly title: string
  readonly choices: readonly FilterChoice[]
  readonly note: string | null
}

const GROUP_TITLES: Readonly<Record<CallsFilterKey, string>> = {
  client: 'Client',
  month: 'Month',
  tag: 'Tag',
  capture: 'Recorded by',
}
export const CALLS_FILTER_COPY = {
  layoutLabel: 'Layout',
  any: 'Any',
  noTag: 'No tag',
  tag: 'Tag',
  client: 'Client',
  omittedClients: (count: number) =>
    count === 1 ? '1 more client is only in the web app.' : `${count} more clients are only in the web app.`,
}

/** The label of a filter value. A value that the page no longer offers falls back to the filter's name. */
export function filterValueLabel(key: CallsFilterKey, value: string, source: FilterSource): string {
  // Accepts undefined, because the page may come without tagOptions.
  const nameIn = (options: FilterSource['clientOptions'] | undefined) => options?.find(({ id }) => id === value)?.name
  switch (key) {
    case 'tag':
      // The pseudo tag is tested first: it isn't one of the tagOptions, so the lookup would label
      // it 'Tag'.
      return value === TAG_FILTER_NONE ? CALLS_FILTER_COPY.noTag : (nameIn(source.tagOptions) ?? CALLS_FILTER_COPY.tag)
    case 'client':
      return nameIn(source.clientOptions) ?? CALLS_FILTER_COPY.client
    case 'capture':
      // Captures and months are labelled from the value alone, so they need no fallback when the
      // page stops offering them.
      return callCaptureBadgeLabel(value)
    case 'month':
      return monthLabel(value)
  }
}

/** The groups with an option that matches the search. `kept` filters stay available whatever the page offers. */
export function filterPanelGroups(
  source: FilterSource,
  team: boolean,
  kept: readonly CallsFilters[],
  search: string,
): readonly FilterGroup[] {
  const wanted = searchKey(search)
  // Without `team` the client group is dropped even if a kept filter holds a client.
  return FILTER_GROUP_ORDER.filter((key) => key !== 'client' || team).flatMap((key) => {
    const listed = listedValues(key, source)
    // The empty array drops filters that aren't set. With '2025-01' kept and '2026-03' and
    // '2026-02' listed, `gone` is ['2025-01'].
    const gone = kept.flatMap((filters) => filters[key] ?? []).filter((value) => !listed.includes(value))
    // Values that are gone come first. The Set removes repeats, which occur when the applied
    // filters and the draft hold the same value.
    const choices = [...new Set([...gone, ...listed])]
      .map((value) => ({ value, label: filterValueLabel(key, value, source) }))
      .filter(({ label }) => matches(wanted, label))
    // 'Any' is added only after this test, so a search without a match removes the whole group
    // instead of leaving 'Any' alone in it.
    if (choices.length === 0) return []
    // The page counts omitted options for clients only, so the other groups have no note.
    const omitted = key === 'client' ? source.clientOptionsOmitted : 0
    return {
      key,
      title: GROUP_TITLES[key],
      choices: [{ value: null, label: CALLS_FILTER_COPY.any }, ...choices],
      note: omitted > 0 ? CALLS_FILTER_COPY.omittedClients(omitted) : null,
    }
  })
}

function listedValues(key: CallsFilterKey, source: FilterSource): readonly string[] {
  switch (key) {
    case 'tag':
      // The choice for untagged calls comes last and doesn't depend on tagOptions, so the group
      // has a value to offer even without tags.
      return [...(source.tagOptions ?? []).map(({ id }) => id), TAG_FILTER_NONE]
    case 'client':
      return source.clientOptions.map(({ id }) => id)
    case 'capture':
      return source.captureOptions
    case 'month':
      return source.monthOptions
  }
}
