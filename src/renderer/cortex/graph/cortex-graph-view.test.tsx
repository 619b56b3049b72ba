/*
 * Drives the graph view through its search box, its filter buttons and its details panel, with the
 * sample tree as data and spies as callbacks. The outcome is read from the panel's heading and
 * from which buttons are pressed, not from the canvas.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { SAMPLE_TREE } from '../tree/sample-tree'
import { CLIENTS_KEY } from '../tree/tree-nodes'
import { CortexGraphView } from './cortex-graph-view'

const click = (name: string | RegExp) => userEvent.click(screen.getByRole('button', { name }))
const chosen = () => screen.getByRole('heading', { level: 2 })
/**
 * Gives an empty list when no kind is shown, and the texts include the counts, as in "Folders and
 * clients 3".
 */
const shownKinds = () => screen.queryAllByRole('button', { pressed: true }).map(({ textContent }) => textContent)

function showGraph() {
  // A bare `EventTarget` accepts listeners and has no `matches`, so every media query reads as not
  // met.
  vi.stubGlobal('matchMedia', () => new EventTarget())
  const props = { workspace: 'Tidewell', onOpenLibrary: vi.fn(), onOpenKey: vi.fn(), onOpenNode: vi.fn() }
  const { rerender } = render(<CortexGraphView nodes={SAMPLE_TREE} {...props} />)
  // Rerenders the mounted view instead of making a new one, so the choice is still in its state
  // when the nodes go.
  return { ...props, showEmptyTree: () => rerender(<CortexGraphView nodes={[]} {...props} />) }
}

test('a find brings back the kinds that hide its result', async () => {
  showGraph()
  await click(/^Folders and clients/)
  await click(/^Documents/)
  // Escape has to empty the box after the search without a result, or "handb" would be added to
  // "nothing".
  await userEvent.type(screen.getByRole('searchbox'), 'nothing{Enter}{Escape}handb')
  // While an input method is composing, these keys belong to it: Escape must not clear the text
  // and Enter must not pick.
  for (const key of ['Escape', 'Enter']) fireEvent.keyDown(screen.getByRole('searchbox'), { key, isComposing: true })
  await userEvent.keyboard('{Enter}')
  // Handbook is a group, so `reveal` brings back groups and leaves documents hidden. Brief is a
  // document, which brings back both.
  expect([chosen().textContent, shownKinds()]).toEqual(['Handbook', ['Folders and clients 3']])
  await userEvent.keyboard('brief{Enter}')
  expect(shownKinds()).toHaveLength(2)
})

test('choosing a node scrolls its details into view', async () => {
  const scrollIntoView = vi.fn()
  Object.assign(Element.prototype, { scrollIntoView })
  showGraph()
  await userEvent.type(screen.getByRole('searchbox'), 'handb{Enter}')
  // `contexts` holds the `this` of each call: one scroll, made on the heading's parent.
  expect(scrollIntoView.mock.contexts).toEqual([chosen().parentElement])
})

test('the panel walks the graph by keyboard, opens what is chosen, and forgets a node that has gone', async () => {
  const { onOpenKey, onOpenNode, showEmptyTree } = showGraph()
  await click(/^Clients/)
  expect(document.activeElement).toBe(chosen())
  await click('Open in Library')
  await click(/^Harbour Hall/)
  await click('Brief')
  await click('Open document')
  // Clients is opened by its key, while Brief is a document with a row and is passed on whole.
  expect(onOpenKey).toHaveBeenCalledWith(CLIENTS_KEY)
  expect(onOpenNode).toHaveBeenCalledWith(expect.objectContaining({ slug: 'brief' }))
  // The chosen id is still in state, but the new index doesn't have it, so the panel has nothing
  // to close.
  showEmptyTree()
  expect(screen.queryByRole('button', { name: 'Close details' })).toBeNull()
})
