/*
 * Checks the tick boxes through the real hook, provider and tile, and the hidden-node and coverage
 * functions directly. A small board is built from names, each giving a figure linked to a chart,
 * and a harness prints the hidden ids into an output element. The tests press boxes and compare
 * that text, so the order of the ids counts too.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import type { A2uiBound } from '../../contract/bound-answer'
import type { A2uiComponent, A2uiSurface } from '../../spec/catalogue/component-schema'
import { a2uiTileLinkGroups } from '../../spec/profile/tile-links'
import { A2uiLinkedTile } from './a2ui-linked-tile'
import { a2uiAllClientsCoverage, a2uiNotConnectedLine } from './client-coverage'
import { A2UI_TILE_TOGGLE_COPY, a2uiDrawnTileLinkGroups, a2uiHiddenNodes } from './linked-tiles'
import { A2uiTileToggleProvider } from './tile-toggles'
import { useA2uiTileLinks } from './use-a2ui-tile-links'

const row = (id: string, ...children: string[]): A2uiComponent => ({ id, component: 'Row', children })
/**
 * The shows field ties figure "a" to "a-chart", the id that the chart helper below makes from the
 * same name.
 */
const tile = (id: string, shown = false): A2uiComponent => {
  const data = { path: `/sources/${id}` }
  return { id, component: 'MetricCard', title: `Figure ${id}`, data, shows: `${id}-chart`, ...(shown && { shown }) }
}
const chart = (id: string): A2uiComponent => {
  const data = { path: `/sources/${id}-chart` }
  return { id: `${id}-chart`, component: 'TrendChart', title: `Chart ${id}`, data, metric: 'm', groupBy: 'day' }
}

/**
 * The first name starts with its chart shown. The row of figures must stay second among the
 * components, because the harness takes it by position.
 */
function board(...names: string[]): A2uiSurface {
  const charts = names.map(chart)
  const tiles = names.map((name, index) => tile(name, index === 0))
  const rows = [row('root', 'tiles', 'charts'), row('tiles', ...names), row('charts', ...charts.map(({ id }) => id))]
  return { components: [...rows, ...tiles, ...charts], dataModel: { sources: {} } }
}

/**
 * One shared object keeps the default's identity across renders. A new one on each render would
 * rebuild the groups and settle the ticks over and over.
 */
const NOTHING: A2uiBound = { sources: {} }

function Board({ spec, bound = NOTHING }: { readonly spec: A2uiSurface; readonly bound?: A2uiBound }) {
  const { view, toggles } = useA2uiTileLinks(spec, bound)
  // Skips the root row and takes the row of figures.
  const [, tiles] = spec.components
  return (
    <A2uiTileToggleProvider value={toggles}>
      {tiles?.component === 'Row' &&
        tiles.children.map((id) => (
          <A2uiLinkedTile key={id} tileId={id} title={id}>
            <p>{id}</p>
          </A2uiLinkedTile>
        ))}
      <output>{[...view.hidden].join(' ')}</output>
    </A2uiTileToggleProvider>
  )
}

const box = (name: string) => screen.getByRole('checkbox', { name })
/**
 * The tiles' status spans and the output element share the role "status", so the tag name tells
 * them apart.
 */
const hidden = () => screen.getAllByRole('status').find(({ tagName }) => tagName === 'OUTPUT')?.textContent

test('ticks put charts on screen, keep one and at most two there, and stay when the board is read again', async () => {
  const spec = board('a', 'b', 'c')
  const { rerender } = render(<Board spec={spec} />)
  expect(hidden()).toBe('b-chart c-chart')

  // The one ticked box can't be unticked: the press is answered with a reason and the charts stay
  // as they were.
  await userEvent.click(box('a'))
  screen.getByText(A2UI_TILE_TOGGLE_COPY.last, { selector: '[role=status]' })
  expect(hidden()).toBe('b-chart c-chart')

  await userEvent.click(box('b'))
  // With a and b ticked, c would be a third chart, so this press is refused.
  await userEvent.click(box('c'))
  screen.getByText(A2UI_TILE_TOGGLE_COPY.max, { selector: '[role=status]' })
  // Unticking a is allowed while b is still ticked, and leaves b-chart alone on screen.
  await userEvent.click(box('a'))
  expect(hidden()).toBe('a-chart c-chart')

  // New arrays and objects rebuild the groups, but the figures in them are the same, so the
  // reader's ticks stay.
  rerender(<Board spec={{ ...spec, components: [...spec.components] }} bound={{ sources: {} }} />)
  expect(hidden()).toBe('a-chart c-chart')
  // Without c the group has other figures, so it goes back to its default: a ticked, b-chart
  // hidden.
  rerender(<Board spec={board('a', 'b')} />)
  expect(hidden()).toBe('b-chart')
})

test('a chart that is withheld takes its tick box away, and another one starts on screen', () => {
  // With a-chart denied, the link from a is dropped. No remaining link starts shown, so the first
  // one, b, does, and c-chart is hidden.
  const denied = { ok: false, error: 'access_denied' } as const
  render(<Board spec={board('a', 'b', 'c')} bound={{ sources: { 'a-chart': denied } }} />)
  expect(screen.queryByRole('checkbox', { name: 'a' })).toBeNull()
  expect(hidden()).toBe('c-chart')
})

test('a container goes when all it holds is hidden or withheld, and the hidden one is among them', () => {
  const { components } = board('a', 'b')
  const groups = a2uiTileLinkGroups(components)
  const hiddenWith = (ticked: string[], ...withheld: string[]) => [
    ...a2uiHiddenNodes(components, groups, new Set(ticked), (id) => withheld.includes(id)),
  ]
  // One child is withheld and the other hidden by its tick, so their row goes as well.
  expect(hiddenWith(['a'], 'a-chart')).toEqual(['b-chart', 'charts'])
  // With both figures ticked, no tick box hides anything, and the result is empty even though both
  // charts are withheld.
  expect(hiddenWith(['a', 'b'], 'a-chart', 'b-chart')).toEqual([])
  expect(a2uiDrawnTileLinkGroups(groups, () => true)).toEqual([])
  // A group that loses no link is handed back as the same object.
  expect(a2uiDrawnTileLinkGroups(groups, () => false)[0]).toBe(groups[0])
})

test.each([
  [
    { covered: 2, total: 7, notConnected: ['A', 4, 'B', 'C', 'D', 'E'], partial: '' },
    'Not connected: A, B, C and 2 more',
  ],
  [{ covered: 2, total: 3, notConnected: [] }, null],
  [{ covered: 3, total: 3, notConnected: [] }, undefined],
  [{ covered: 1.5, total: 3, notConnected: [] }, undefined],
  [{ covered: 1, total: 3 }, undefined],
])('%j names who is left out', (allClientsCoverage, line) => {
  // Undefined stands for a payload that gives no coverage, null for a valid coverage without
  // names. The number 4 among the names is dropped, which leaves five: three shown and "2 more".
  const coverage = a2uiAllClientsCoverage({ allClientsCoverage })
  expect(coverage ? a2uiNotConnectedLine(coverage) : undefined).toBe(line)
})
