/*
 * Tests the whole knowledge base page against a fake bridge, through what somebody sees and
 * presses. Each test mounts the page with a tree of its choice and answers the bridge's requests
 * by hand, so it decides what has arrived at any moment. The column is drawn into an element
 * outside `main`, which keeps its rows apart from the buttons of the open view.
 */
import { act, fireEvent, render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import { cortexDocumentSchema } from '../../bridge/cortex/cortex-document'
import type { CortexTreeNode } from '../../bridge/cortex/cortex-tree'
import { AreaColumnProvider } from '../shared/layout/area-column'
import { KeptPagesProvider } from '../shared/reads/kept-pages'
import { webRefresh } from '../shared/web/web-signals'
import { CORTEX_COPY } from './cortex-copy'
import { CortexPage } from './cortex-page'
import { folder, leaf, SAMPLE_TREE, scope } from './tree/sample-tree'

/**
 * Waits for the button to appear, and looks in `main` unless told otherwise. The default is worked
 * out at each call, so it holds after a remount too.
 */
const click = async (name: string | RegExp, area = screen.getByRole('main')) =>
  userEvent.click(await within(area).findByRole('button', { name }))
const title = () => screen.getByRole('heading', { level: 1 }).textContent
const crumbs = () => screen.getByRole('navigation', { name: 'Breadcrumb' }).textContent

/** For somebody with one workspace, who never chooses. */
async function showPage(nodes = SAMPLE_TREE, truncated = false) {
  const bridge = fakeBridge()
  // Testing Library only removes what it rendered itself, so this element has to be taken away by
  // hand or the next test would find a second column.
  const column = document.body.appendChild(document.createElement('aside'))
  onTestFinished(() => column.remove())
  // The providers stay mounted while the page comes and goes, so what the page keeps for its next
  // visit survives.
  const visit = (isHere: boolean) => (
    <KeptPagesProvider userId="maren">
      <AreaColumnProvider value={{ place: 'column', element: column, top: null }}>
        <main>{isHere && <CortexPage user={{ id: 'maren' }} />}</main>
      </AreaColumnProvider>
    </KeptPagesProvider>
  )
  const { rerender } = render(visit(true))
  async function lookAtAnotherArea() {
    rerender(visit(false))
    // The page puts its scroll position back in a microtask, which the async `act` lets run before
    // the test goes on.
    await act(async () => rerender(visit(true)))
  }
  const answerTree = (next: readonly CortexTreeNode[]) =>
    bridge.answer('cortex.tree', {
      status: 'ok',
      tree: { nodes: next, truncated },
      webLink: null,
      workspaceId: '',
      canManageMemory: false,
    })
  await bridge.answer('workspace.getState', { status: 'ready', chosen: null, options: [] })
  await answerTree(nodes)
  return { bridge, column, answerTree, lookAtAnotherArea }
}

test("a client's crumbs lead through Clients, and the focus follows to each new title", async () => {
  await showPage()
  await click(/^Projects/)
  screen.getByRole('region', { name: 'Clients' })
  await click(/^Harbour Hall/)
  expect(crumbs()).toBe('Cortex/Clients/Harbour Hall')
  expect(document.activeElement).toBe(screen.getByRole('heading', { level: 1 }))
  // A client isn't a folder, so there is nothing to rename or delete.
  expect(screen.queryByRole('button', { name: 'Folder actions' })).toBeNull()
})

test('a search covers the open place until the field is cleared', async () => {
  await showPage()
  await click(/^Company/)
  // A space alone is no search yet, so the open place stays in view.
  await userEvent.type(screen.getByRole('searchbox'), ' ')
  expect(title()).toBe('Company')
  await userEvent.keyboard('plan')
  // A result that lives on the web is a link rather than a button.
  expect(screen.getByRole('link', { name: /Drive plan/ })).toHaveProperty('href', 'https://example.com/plan')
  // One that takes back a composed word clears nothing, neither here nor by the browser.
  expect(fireEvent.keyDown(screen.getByRole('searchbox'), { key: 'Escape', isComposing: true })).toBe(false)
  expect(title()).not.toBe('Company')
  // This Escape belongs to no composition, so it clears the field and the place from before the
  // search is back.
  await userEvent.keyboard('{Escape}')
  expect(title()).toBe('Company')
})

test('the words of a search stay beside a document, and a press into them shows again what they have found', async () => {
  const { column } = await showPage()
  const field = screen.getByRole<HTMLInputElement>('searchbox')
  await userEvent.type(field, 'stages')
  await click(/^Stages/)
  expect([title(), field.value]).toEqual(['Stages', 'stages'])
  // The press selects the old words as well as showing their results. That is why typing next
  // gives "menu" and not "stagesmenu".
  await userEvent.click(field)
  await within(screen.getByRole('main')).findByRole('button', { name: /^Stages/ })
  await userEvent.keyboard('menu')
  expect(field.value).toBe('menu')
  // Opening a place from the column ends the search and empties the field.
  await click(/^Projects/, column)
  expect([title(), field.value]).toEqual(['Projects', ''])
})

test('back from another area or a document, one is where one was, and a folder that is opened anew begins at its top', async () => {
  const { lookAtAnotherArea } = await showPage()
  // Looked up afresh each time, because every opened view has an element of its own.
  const scroller = () => screen.getByRole('main').querySelector('.overflow-y-auto') ?? document.body
  await click(/^Company/)
  await click(/^Handbook/)
  scroller().scrollTop = 300
  await click(/^Plan/)
  expect(scroller().scrollTop).toBe(0)
  scroller().scrollTop = 500
  // Two positions have to survive this: 500 for the open document, and 300 for the folder it was
  // opened from.
  await lookAtAnotherArea()
  expect(scroller().scrollTop).toBe(500)
  await click('Handbook')
  expect(scroller().scrollTop).toBe(300)
  await click(/^Plan/)
  // Home and Company are opened in between, so Handbook is no longer the last list and its 300 is
  // forgotten.
  await click('Cortex')
  await click(/^Company/)
  await click(/^Handbook/)
  expect(scroller().scrollTop).toBe(0)
})

test('a star set on a document shows in the column', async () => {
  const { column } = await showPage()
  await click(/^Projects/)
  await click('Stages')
  await click('Star')
  await click('Choose what to show', column)
  await userEvent.click(screen.getByRole('menuitemradio', { name: /Starred/ }))
  // The document is still open, so its row is marked as the current page.
  within(column).getByRole('button', { name: 'Stages', current: 'page' })
})

test('an unchanged name is not sent, and a deleted folder gives way to its parent', async () => {
  const { bridge } = await showPage([scope('company', 'Company', [folder('Old')])])
  await click(/^Company/)
  await click(/^Old/)
  await click('Folder actions')
  await userEvent.click(screen.getByRole('menuitem', { name: 'Rename' }))
  // Types a space after the name, so "Old " is handed in. Trimmed, it is the old name again: the
  // dialog closes and no request goes out.
  await userEvent.keyboard('{End} {Enter}')
  expect([screen.queryByRole('dialog'), bridge.requests('cortex.renameFolder')]).toEqual([null, []])

  await click('Folder actions')
  await userEvent.click(screen.getByRole('menuitem', { name: 'Delete' }))
  await click('Delete')
  // No new tree is answered after this. The folder disappears because the page removes it from the
  // tree it already has.
  await bridge.answer('cortex.deleteFolder', { status: 'ok' })
  expect(title()).toBe('Company')
  screen.getByText(CORTEX_COPY.emptyFolder) // Before the tree has been read again.
})

test('crumbs and recent documents stay where they are until the hand rests', async () => {
  // Only these are faked. Promises still settle by themselves, which the bridge's answers rely on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  onTestFinished(() => void vi.useRealTimers())
  // By date Plan comes before Menu. The later tree gives Menu a newer date, which turns the order
  // round.
  const plan = leaf('Plan', { updatedAt: '2026-01-02' })
  const menu = leaf('Menu', { updatedAt: '2026-01-01' })
  const { bridge, column, answerTree } = await showPage([
    scope('company', 'Company', [folder('To sort', [plan, menu]), folder('Done')]),
  ])
  // Presses at once with `fireEvent`, since `userEvent` waits on timers between its steps and
  // those stand still here.
  const press = (name: string | RegExp, area = screen.getByRole('main')) =>
    fireEvent.click(within(area).getByRole('button', { name }))
  press(/^Company/)
  press(/^To sort/)
  press(/^Plan/)
  const text = { viewerKind: 'text', body: { kind: 'markdown', markdown: '' } }
  const document = cortexDocumentSchema.parse({
    slug: 'plan',
    documentId: 'd1',
    title: 'Plan',
    updatedAt: 'v1',
    ...text,
  })
  await act(async () => {}) // Main is asked a moment after the press.
  await bridge.answer('cortex.document', { status: 'ok', document, webLink: null })
  press('Choose what to show', column)
  fireEvent.click(screen.getByRole('menuitemradio', { name: /Recent/ }))
  const shown = () => [crumbs(), within(column).getByRole('list', { name: 'Recent' }).textContent]

  // Counts as a hand on the move, so what arrives now may not shift anything under it.
  fireEvent.pointerMove(column, { clientX: 100 })
  act(webRefresh)
  const newer = leaf('Menu', { updatedAt: '2026-01-03' })
  // Two things change together: Plan moves from one folder to another, and Menu becomes the most
  // recent.
  await answerTree([scope('company', 'Company', [folder('To sort', [newer]), folder('Done', [plan])])])
  expect(shown()).toEqual(['Cortex/Company/To sort/Plan', 'PlanMenu'])
  // Nothing moves during this time, so the hand counts as resting, and both crumbs and list catch
  // up.
  await act(() => vi.advanceTimersByTimeAsync(2_000))
  expect(shown()).toEqual(['Cortex/Company/Done/Plan', 'MenuPlan'])
})

test('a tree that was cut short says so, and somebody who can add nothing gets no add button', async () => {
  // The count says 7 while no child is listed and the tree is marked as cut short, so the page can
  // tell that seven are missing.
  const { column } = await showPage([{ ...scope('company', 'Company', []), count: 7, canAdd: false }], true)
  await click(/^Company/)
  screen.getByText(CORTEX_COPY.notListed(7))
  await userEvent.type(screen.getByRole('searchbox'), 'echo')
  // In a tree that was cut short, a search without results only speaks for what was loaded.
  screen.getByText(CORTEX_COPY.searchNothingLoaded('echo'))
  expect(within(column).queryByRole('button', { name: 'Add' })).toBeNull()
})

test('another workspace shows nothing of the last one', async () => {
  const { bridge, answerTree } = await showPage()
  await click(/^Company/)
  await bridge.emit('workspace.onStateChanged', { status: 'ready', chosen: { id: 'w2', name: 'Other' }, options: [] })
  // Checked before the new tree is answered: the old one may not stay on screen while the next is
  // on its way.
  expect(screen.queryByText('Company')).toBeNull()
  await answerTree(SAMPLE_TREE)
  // The place that was open is forgotten too, and the new workspace begins at home.
  expect(title()).toBe('Cortex')
})
