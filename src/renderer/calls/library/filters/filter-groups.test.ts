/*
 * Checks which groups and labels filterPanelGroups offers for a given team flag and search. The
 * result is reduced to labels by group key, so a group that is left out appears as a missing key.
 */
import { expect, test } from 'vitest'
import { NO_FILTERS } from './calls-filters'
import { filterPanelGroups } from './filter-groups'

const SOURCE = {
  captureOptions: ['notetaker'],
  monthOptions: ['2026-03', '2026-02'],
  tagOptions: [{ id: 'sales', name: 'Sales' }],
  clientOptions: [{ id: 'hall', name: 'Harbour Hall' }],
  clientOptionsOmitted: 2,
}
/**
 * SOURCE lists neither value. The month still gets its full label, while the tag's name can't be
 * found and becomes 'Tag'.
 */
const KEPT = [{ ...NO_FILTERS, month: '2025-01', tag: 'gone' }]

test.each([
  {
    name: 'filters that hold stay on offer, before the others',
    team: false,
    search: '',
    offered: {
      month: ['Any', 'January 2025', 'March 2026', 'February 2026'],
      tag: ['Any', 'Tag', 'Sales', 'No tag'],
      capture: ['Any', 'Notetaker'],
    },
  },
  {
    name: 'a search finds words in any case',
    team: true,
    search: ' HARB',
    offered: { client: ['Any', 'Harbour Hall'] },
  },
  { name: 'clients belong to the team', team: false, search: 'harbour', offered: {} },
])('$name', ({ team, search, offered }) => {
  const groups = filterPanelGroups(SOURCE, team, KEPT, search)
  // toEqual ignores the order of object keys, so only the order of the labels within a group is
  // checked.
  expect(Object.fromEntries(groups.map(({ key, choices }) => [key, choices.map(({ label }) => label)]))).toEqual(
    offered,
  )
})
