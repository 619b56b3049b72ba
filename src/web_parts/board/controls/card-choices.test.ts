/*
 * Checks what a board's choices mean for its cards: the note about a choice that doesn't reach a
 * card, the comparison behind its figures, the notice of a view without clients, and the parts
 * that a source choice hides. `board` turns one data entry and a set of drawn controls into the
 * arguments spec, bound answer and pointer, ready to be spread into a call. The last two tests
 * need no board and pass their nodes and controls directly.
 */
import { expect, test } from 'vitest'
import type { A2uiBound } from '../contract/bound-answer'
import type { ResolvedControlOf, ResolvedControls } from '../contract/resolved-controls'
import type { A2uiSourceDescriptor, A2uiSurfaceSpec } from '../contract/surface-spec'
import { a2uiFileCompareSwitch, a2uiLeafBenchmark } from './card-choices'
import { a2uiBoardChoiceNoteFor } from './choice-notes'
import { a2uiSourceHiddenNodeIds, a2uiViewBoardNoticeOf } from './view-choices'

const CONTROLS: NonNullable<A2uiSurfaceSpec['controls']> = {
  channel: { kind: 'filter', dimension: 'sessionDefaultChannelGroup', choices: ['Email'] },
  device: { kind: 'filter', dimension: 'deviceCategory', choices: ['mobile'] },
  store: { kind: 'store' },
  site: { kind: 'account', connectorType: 'google_analytics', accounts: [{ value: 'p', label: 'Main site' }] },
  vs: { kind: 'compare' },
}
const channel = { kind: 'filter', dimension: 'sessionDefaultChannelGroup', value: 'Email' } as const
const device = { kind: 'filter', dimension: 'deviceCategory', value: 'mobile' } as const
const store = { kind: 'store', store: 'a.example', choices: ['a.example'] } as const
/**
 * No account is picked, the one state in which an account note can arise. Each case adds the
 * `choices` it needs.
 */
const site = { kind: 'account', connectorType: 'google_analytics', account: null } as const

/**
 * The spec declares the whole of `CONTROLS` in each case, and only what was drawn varies.
 * `controls` is typed loosely so that a case can give just the fields it is about.
 */
function board(entry: A2uiSourceDescriptor, controls: object): [A2uiSurfaceSpec, A2uiBound, string] {
  const spec = { components: [], dataModel: { sources: { it: entry } }, controls: CONTROLS }
  return [spec, { sources: {}, controls: controls as ResolvedControls }, '/sources/it']
}

/**
 * Called without keys, these build an entry that follows none of the controls.
 */
const visits = (...dependsOnControls: string[]) => ({ source: 'ga4.report', dependsOnControls })
const orders = (...dependsOnControls: string[]) => ({ source: 'shopify.orders', dependsOnControls })
/**
 * A derived entry, for checking that a note depends on all the leaves below it and not on the
 * first alone.
 */
const sum = (...of: ReturnType<typeof orders>[]) => ({ derive: { op: 'add', of } }) as const
const accounts = [{ value: 'p', label: 'Main site' }]

// Entry, drawn controls, and part of the expected note or `null` for none. Notes are matched with
// `toContain`, so an expected text may stop in the middle of a word.
test.each<[A2uiSourceDescriptor, object, string | null]>([
  [visits('channel'), { channel }, null],
  [visits(), { channel }, 'The filter does not apply here.'],
  [visits(), { channel: { ...channel, value: null } }, null],
  [visits('channel'), { channel, device }, 'The Device filter does not apply here.'],
  [orders('channel'), { channel, device }, 'The Channel and Device filters do not apply here.'],
  [sum(orders('store'), orders('store')), { store }, null],
  [sum(orders('store'), orders()), { store, channel }, 'The filter does not apply here. The store choice does not app'],
  [visits('site'), { site: { ...site, choices: accounts } }, 'so it shows Main site.'],
  [visits('site'), { site: { ...site, choices: [] } }, null],
  [orders('site'), { site: { ...site, choices: accounts } }, null],
])('%o under %o says %s', (entry, controls, note) => {
  const found = a2uiBoardChoiceNoteFor(...board(entry, controls))
  if (note === null) expect(found).toBeNull()
  else expect(found).toContain(note)
})

test('an entry is compared as the switch that it follows says', () => {
  const off = { vs: { kind: 'compare', on: false } }
  expect(a2uiLeafBenchmark(...board(orders('vs'), off))).toBeNull()
  // The switch is off, but this entry doesn't follow it and keeps the usual comparison.
  expect(a2uiLeafBenchmark(...board(orders(), off))).toEqual({ kind: 'previous_period' })
  const file = { source: 'dataset.user', dependsOnControls: ['vs'] }
  // A declared switch that the board wasn't drawn with counts as off. `null` is kept for entries
  // that have no say here, such as the orders below.
  expect(a2uiFileCompareSwitch(...board(file, {}))).toBe('off')
  expect(a2uiFileCompareSwitch(...board(file, { vs: { kind: 'compare', on: true } }))).toBe('on')
  expect(a2uiFileCompareSwitch(...board(orders('vs'), {}))).toBeNull()
})

test('a view without clients says so, unless stores have cards of their own', () => {
  const tagged = { id: 'a', component: 'Section', view: 'cro' }
  // An empty list means that no client qualifies, which can be said at once. `null` means there is
  // no list, which counts as a failure only after the board was answered.
  const notice = (clients: [] | null, answered: boolean, ...more: { id: string; component: string }[]) =>
    a2uiViewBoardNoticeOf([tagged, ...more], { view: { kind: 'view', view: 'dual', clients } }, answered)
  expect(notice([], false)).toBe('No client has both a store and Klaviyo connected yet.')
  expect(notice(null, false)).toBeNull()
  expect(notice(null, true)).toBe("Couldn't load data for this block.")
  expect(notice([], true, { id: 'b', component: 'StoreCards' })).toBeNull()
})

test('a withheld source picker shows the parts of the default source', () => {
  const parts = ['shopify', 'klaviyo'].map((source) => ({ id: source, component: 'Section', source }))
  const drawn: ResolvedControlOf<'source'> = { kind: 'source', source: 'klaviyo', choices: [] }
  // Klaviyo is picked, so the Shopify part is hidden. Once the picker is withheld, the same drawn
  // value no longer counts and the Klaviyo part is hidden instead.
  expect([...a2uiSourceHiddenNodeIds(parts, drawn)]).toEqual(['shopify'])
  expect([...a2uiSourceHiddenNodeIds(parts, { ...drawn, withheld: true })]).toEqual(['klaviyo'])
})
