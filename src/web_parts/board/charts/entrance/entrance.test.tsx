/*
 * Checks how cards enter a board and how a link to a card is followed. The order and delay tests
 * call plain functions on small component maps, while the link test renders a tiny board and
 * rerenders it with other links.
 */
import { render, screen } from '@testing-library/react'
import { useRef } from 'react'
import { expect, test, vi } from 'vitest'
import type { A2uiNode } from '../../contract/surface-spec'
import { A2UI_MAX_DEPTH } from '../../spec/parsing/surface-schema'
import { a2uiCardArrivalOrder, a2uiContainerArrivalOrder } from './arrival-order'
import { cardMountDelaySeconds } from './card-mount'
import { CARD_ANCHOR_ATTRIBUTE, useCardDeepLink } from './use-card-deep-link'

/**
 * Each key becomes the id of its node, so the maps below need not repeat it.
 */
const surface = (nodes: Readonly<Record<string, Omit<A2uiNode, 'id'>>>) =>
  new Map(Object.entries(nodes).map(([id, node]) => [id, { id, ...node }]))
/**
 * A source that failed, which leaves the card bound to it with nothing to show.
 */
const bound = { sources: { secret: { ok: false, error: 'access_denied' } } } as const

test('cards enter as they are read, and a container with the first of its cards', () => {
  // The walk meets 'shared' inside 'row' first, so its second listing under the root adds nothing.
  // No component is called 'gone', and it is skipped.
  const nodes = surface({
    root: { component: 'Column', children: ['hidden', 'row', 'shared', 'gone'] },
    hidden: { component: 'Row', children: ['secret'] },
    secret: { component: 'MetricCard', data: { path: '/sources/secret' } },
    row: { component: 'Row', children: ['shared', 'text'] },
    shared: { component: 'Text' },
    text: { component: 'Text' },
  })
  expect([...a2uiCardArrivalOrder(nodes, bound)]).toEqual([
    ['shared', 0],
    ['text', 1],
  ])
  // 'hidden' is absent because its only card draws nothing.
  expect(Object.fromEntries(a2uiContainerArrivalOrder(nodes, bound))).toEqual({ root: 0, row: 0 })
  expect(a2uiCardArrivalOrder(new Map(), bound).size).toBe(0)
})

test('nothing enters from below the deepest level', () => {
  // Containers fill every allowed level, from the root at depth 1, so the text lies one level too
  // deep.
  const levels = Array.from({ length: A2UI_MAX_DEPTH }, (_, level) => [
    level === 0 ? 'root' : `level-${level}`,
    { component: 'Column', children: [`level-${level + 1}`] },
  ])
  const nodes = surface({ ...Object.fromEntries(levels), [`level-${A2UI_MAX_DEPTH}`]: { component: 'Text' } })
  expect(a2uiCardArrivalOrder(nodes, bound).size).toBe(0)
})

test('the last card of a long board starts within half a second', () => {
  expect(cardMountDelaySeconds(0)).toBe(0)
  expect(cardMountDelaySeconds(4)).toBeGreaterThan(cardMountDelaySeconds(3))
  // At 1000 the delay is 0.45 * 1000 / 1008, about 0.446 seconds: the curve nears 0.45 without
  // reaching it.
  expect(cardMountDelaySeconds(1000)).toBeLessThan(0.5)
})

/**
 * Prints the highlighted id as the card's own text, so finding 'sales' proves the highlight as
 * well as the focus.
 */
function Board({ link, onUsed }: { readonly link: string; readonly onUsed: () => void }) {
  const root = useRef<HTMLDivElement>(null)
  const highlighted = useCardDeepLink(root, link, onUsed)
  return (
    <div ref={root}>
      <div {...{ [CARD_ANCHOR_ATTRIBUTE]: 'sales' }} tabIndex={-1}>
        {highlighted ?? 'none'}
      </div>
    </div>
  )
}

test('a link to a card is used once', () => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }))
  Element.prototype.scrollIntoView = vi.fn()
  const onUsed = vi.fn()
  const { rerender } = render(<Board link="sales" onUsed={onUsed} />)
  expect(document.activeElement).toBe(screen.getByText('sales'))
  rerender(<Board link="sales" onUsed={onUsed} />)
  expect(onUsed).toHaveBeenCalledTimes(1)
  rerender(<Board link="gone" onUsed={onUsed} />)
  // A link without a card is reported too, because the hook reports before it searches.
  expect(onUsed).toHaveBeenCalledTimes(2)
})
