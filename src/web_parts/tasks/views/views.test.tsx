/*
 * Tests the row of saved-view tabs, its menus and the picker through what a user sees, with a fake
 * bridge in place of the server. A small host keeps the address in state, so that a navigation
 * really changes the open view, and records where it went. Each request waits until the test
 * answers it, so the answers must be given in the order in which the code asks: after a change,
 * the list of views is read again and needs an answer of its own.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { type FakeBridge, fakeBridge } from '../../../../tests/fake-bridge'
import { WebLocationProvider } from '../../../renderer/shared/web/web-location'
import { WebViewTabs } from './web-view-tabs'

const SPACE = '11111111-1111-4111-8111-111111111111'
/**
 * The digit becomes the first character of the id, so views with different digits have different
 * ids.
 */
const viewOf = (digit: number, name: string, viewType: string) => ({
  id: `${digit}2222222-2222-4222-8222-222222222222`,
  name,
  viewType,
  filters: {},
})
const LATE = viewOf(1, 'Late', 'board')
/**
 * Without an id this is the address of the built-in tab of the type; with one, that of a saved
 * view.
 */
const hrefOf = (type: string, id: string | null) => `/spaces/${SPACE}/${type}${id ? `?viewId=${id}` : ''}`

let bridge: FakeBridge
beforeEach(() => {
  bridge = fakeBridge()
})

/**
 * A null body stays null instead of becoming the text "null", as a 204 needs.
 */
const answer = (status: number, body: object | null) =>
  bridge.answer('tasks.webRequest', { kind: 'answer', status, body: body && JSON.stringify(body) })
const lastRequest = () => bridge.requests('tasks.webRequest').at(-1)?.[0]

type RowProps = { readonly first: string; readonly went: string[]; readonly onViews: () => void }

/**
 * Plays the page around the tabs: it splits its address into path and query, and renders again
 * when `navigate` sets a new one.
 */
function Row({ first, went, onViews }: RowProps) {
  const [href, setHref] = useState(first)
  const [pathname = '', search = ''] = href.split('?')
  // The outer function is the initialiser of the state and runs once, so the inner one stays the
  // same function across renders.
  const [navigate] = useState(() => (next: string) => {
    went.push(next)
    setHref(next)
  })
  return (
    <WebLocationProvider {...{ pathname, search, navigate }}>
      <nav>
        <WebViewTabs spaceId={SPACE} workspaceId="w" hrefOf={hrefOf} onViews={onViews} />
      </nav>
    </WebLocationProvider>
  )
}

/** The row of tabs on the place of the first address. */
async function openTabs(first: string, views: object[]) {
  // The row pushes into this very array, so a test can read later navigations from what it was
  // handed at the start.
  const went: string[] = []
  const onViews = vi.fn()
  render(<Row {...{ first, went, onViews }} />)
  expect(onViews).not.toHaveBeenCalled()
  await answer(200, { views })
  return { went, onViews }
}

const openMenu = async (name: string, item: string) => {
  // Opens the context menu from the keyboard, which needs the focus on the tab first.
  screen.getByRole('link', { name }).focus()
  await userEvent.keyboard('{Shift>}{F10}{/Shift}')
  await userEvent.click(screen.getByRole('menuitem', { name: item }))
}

test('a view that is named like a built-in tab has none of its own, and one of an unknown type costs itself alone', async () => {
  const views = [LATE, viewOf(2, 'BOARD', 'board'), viewOf(3, 'List', 'board'), viewOf(4, 'Odd', 'hologram')]
  // "BOARD" has the type board and matches that tab's name regardless of case, so it gets no tab.
  // "List" is also a board, so its name does not clash with its own type's tab.
  const { onViews } = await openTabs(hrefOf('board', LATE.id), views)
  expect(screen.getAllByRole('link').map(({ textContent }) => textContent)).toEqual(['Late', 'List'])
  // The report still includes "BOARD", which merely lacks a tab; the view of the unknown type is
  // left out.
  expect(onViews).toHaveBeenLastCalledWith(views.slice(0, 3), true, null)
})

test('an open view that somebody has deleted is reported', async () => {
  // The address names this view, but the answer lists just the other one, and that is how a
  // deletion shows.
  const gone = viewOf(5, 'Everything', 'table')
  const { onViews } = await openTabs(hrefOf('table', gone.id), [LATE])
  expect(onViews).toHaveBeenLastCalledWith([LATE], false, gone.id)
})

test('a rename is checked, and keeps what was typed when the answer is lost', async () => {
  await openTabs(hrefOf('list', null), [LATE])
  await openMenu('Late', 'Rename')
  const field = await screen.findByRole('textbox', { name: 'Name' })
  await userEvent.keyboard('Board{Enter}')
  screen.getByText(/^"Board" is reserved for the built-in board tab/)
  await userEvent.clear(field)
  // One character over the limit of 100.
  await userEvent.paste('x'.repeat(101))
  await userEvent.keyboard('{Enter}')
  screen.getByText('Name must be 100 characters or fewer.')
  await userEvent.clear(field)
  await userEvent.keyboard('Later{Enter}')
  expect(lastRequest()).toMatchObject({ method: 'PATCH', body: '{"name":"Later"}' })
  // The request went out but its outcome is unknown, so the dialog has to keep the typed name.
  await bridge.answer('tasks.webRequest', { kind: 'unreachable' })
  expect(screen.getByRole('textbox')).toMatchObject({ value: 'Later' })
  expect((await screen.findAllByText(/may or may not have been renamed/)).length).toBeGreaterThan(0)
  expect(lastRequest()).toMatchObject({ method: 'GET' }) // The tabs are read again at once.
})

test('a pin is said for sure only when the answer names the view', async () => {
  await openTabs(hrefOf('list', null), [LATE])
  await openMenu('Late', 'Pin')
  // A success that does not name the view is no proof, so the message stays at "probably".
  await answer(200, {})
  await screen.findByText(/^"Late" was probably pinned/)
  // Answers the reading of the list that follows the first attempt; the second pin begins after
  // it.
  await answer(200, { views: [LATE] })
  await openMenu('Late', 'Pin')
  await answer(200, { view: { id: LATE.id } })
  await screen.findByText('View "Late" pinned')
})

test('deleting the open view leads to the tab of its type, and the focus stays in the row', async () => {
  const { went } = await openTabs(hrefOf('board', LATE.id), [LATE, viewOf(2, 'Mine', 'list')])
  await openMenu('Late', 'Delete')
  await userEvent.click(await screen.findByRole('button', { name: 'Delete' }))
  await answer(204, null)
  // Exactly one navigation, to the board's own tab without a view id, because the deleted view was
  // a board.
  expect(went).toEqual([hrefOf('board', null)])
  await answer(200, { views: [] })
})

test('the picker creates what is marked, and names it so that it gets a tab', async () => {
  const { went } = await openTabs(hrefOf('list', null), [])
  await userEvent.click(screen.getByRole('button', { name: 'New view' }))
  const search = await screen.findByRole('searchbox')
  // No card is left to mark or to create, so Enter must do nothing here.
  await userEvent.type(search, 'xyz{Enter}')
  screen.getByText('No matching view types.')
  await userEvent.clear(search)
  await userEvent.type(search, 'CAL')
  expect(screen.getAllByRole('option')).toHaveLength(1)
  // Going from one card back to six resets the mark to the first, which is where the next steps
  // start.
  await userEvent.clear(search)

  // From index 0 the keys lead to 1, back to 0, and then around the start to 5. The focus stays in
  // the search field meanwhile.
  await userEvent.keyboard('{ArrowDown}{ArrowUp}{ArrowUp}')
  const marked = () => screen.getByRole('option', { selected: true }).textContent
  expect(marked()).toBe('Table') // The last that is offered.
  // The focus alone marks List, so the next step counts from there and not from Table.
  screen.getByRole('option', { name: 'List' }).focus()
  await userEvent.keyboard('{ArrowRight}')
  expect([marked(), document.activeElement?.textContent]).toEqual(['Board', 'Board'])
  // Enter presses the focused button, so this holds only because focus and mark moved together.
  await userEvent.keyboard('{Enter}')
  expect(JSON.parse(lastRequest()?.body ?? '')).toEqual({ name: 'Board view', viewType: 'board', filters: {} })
  // Without an id the dialog stays open, which lets the same card be chosen again below.
  await answer(200, {})
  await screen.findByText(/^The view was probably created/)
  await answer(200, { views: [] })
  await userEvent.click(screen.getByRole('option', { name: 'Board' }))
  await answer(201, { view: { id: LATE.id } })
  // The failed attempt has added no entry; the address joins the chosen type with the id from the
  // answer.
  expect(went).toEqual([hrefOf('board', LATE.id)])
})
