/*
 * Runs the whole leadership board against a sample server in memory and checks it as a reader
 * would use it: typing, keys, focus, conflicts, other months and comparisons. `openBoard` ties the
 * pieces together: one server makes the first payload and answers the later requests, and a spy
 * between them counts the saves. Many tests therefore check two things side by side, what the
 * field shows and how many saves went out. The boards that can't be changed are rendered without a
 * server around them.
 */
import { fireEvent, render, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useCallback, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { WebLocationProvider } from '../../../../renderer/shared/web/web-location'
import { WorkspaceQueryProvider } from '../../../runtime/query/workspace-query-provider'
import { A2uiBoardProvider } from '../../contract/board-context'
import { type BoardFetch, BoardFetchProvider } from '../../contract/board-fetch'
import { A2uiLeadershipBoardEditsProvider, type LeadershipBoardEdits } from '../board-edits-context'
import {
  createSavedBoardServer,
  SAMPLE_DASHBOARD_ID,
  SAMPLE_SOURCE,
  SAMPLE_SPEC_BODY,
} from '../gallery/saved-board-server'
import { TypedValue } from './cells/marked-value'
import { A2uiLeadershipBoard } from './page/a2ui-leadership-board'
import { GivenLeadershipBoard } from './page/leadership-boards'

const MONTH = '2026-03'
/**
 * Names the one value that the conflict test changes on the server; the value itself is added
 * there.
 */
const RETAINER = { entity: 'client', key: 'harbour', field: 'retainerPerMonth' } as const

const BOARD = { dashboardId: SAMPLE_DASHBOARD_ID, canEdit: true, selectedWeekStart: '2026-03-09' }
/**
 * Stands in for the surroundings that coordinate edits. It holds nothing back and never reports
 * that the sheet is being read again.
 */
const EDITS: LeadershipBoardEdits = {
  monthReads: { specBody: SAMPLE_SPEC_BODY, controls: null },
  hold: () => () => {},
  readsSheetAgain: () => false,
}

type SavedBoardHostProps = {
  readonly title: string
  /** The payload that came with the page. */
  readonly data: unknown
  readonly send: BoardFetch
}

/** What the web app puts around a saved leadership board. */
function SavedBoardHost({ title, data, send }: SavedBoardHostProps) {
  // The search part of the address is kept in state, so that a navigation renders the board again
  // as a real change of address would.
  const [search, setSearch] = useState('')
  // Keeps only what follows the "?", and an address without one clears the search. The callback
  // stays the same between renders.
  const navigate = useCallback((href: string) => setSearch(href.split('?')[1] ?? ''), [])
  return (
    <WebLocationProvider pathname="/board" search={search} navigate={navigate}>
      <WorkspaceQueryProvider workspaceId="gallery">
        <BoardFetchProvider value={send}>
          <A2uiBoardProvider value={BOARD}>
            <A2uiLeadershipBoardEditsProvider value={EDITS}>
              <A2uiLeadershipBoard title={title} tag="Sample" data={data} source={SAMPLE_SOURCE} />
            </A2uiLeadershipBoardEditsProvider>
          </A2uiBoardProvider>
        </BoardFetchProvider>
      </WorkspaceQueryProvider>
    </WebLocationProvider>
  )
}

/**
 * Opens a board that can be edited, for March 2026, and returns the ways to look at it. The
 * lookups are functions because the board replaces its elements, and a stored one could be stale.
 */
function openBoard({ cockpit = false } = {}) {
  const server = createSavedBoardServer({ now: Date.now, cockpit })
  // Taken from the server that also answers the requests, so the page and the server start from
  // the same figures.
  const data = server.payloadOf(MONTH)
  // Requests are answered in the name of Maren; a change by another person has to be made on the
  // server directly. Being a spy, it can also be told to fail once.
  const send = vi.fn<BoardFetch>(async (address, init) =>
    server.answer('Maren', address, JSON.parse(String(init?.body))),
  )
  const { container } = render(<SavedBoardHost title="Leadership" data={data} send={send} />)
  const client = (id: string) => {
    const row = container.querySelector<HTMLElement>(`[data-client="${id}"]`)
    // A missing row stops the test with its id, which says more than a failed lookup inside
    // nothing.
    if (!row) throw new Error(`No client ${id}`)
    return within(row)
  }
  // Counts requests to the overrides address, whether or not they succeed. Reads of another month
  // don't count.
  const saves = () => send.mock.calls.filter(([address]) => address.includes('overrides')).length
  const tile = (key: string) => container.querySelector(`[data-kpi="${key}"]`)?.textContent
  return { server, send, container, client, saves, tile, user: userEvent.setup() }
}

// Goes through the three ways to end an edit in one field, and the count of saves carries over
// from one to the next: none, then one, then two.
test('a typed value is saved by Enter and by leaving the field, and dropped by Escape', async () => {
  const { client, saves, user } = openBoard()
  const field = () => client('harbour').getByLabelText<HTMLInputElement>('Retainer per month')
  field().focus()
  const saved = field().value

  await user.clear(field())
  await user.type(field(), '12,000{Escape}')
  // Both halves matter: Escape restores the earlier text, and it does so without a request.
  expect([field().value, saves()]).toEqual([saved, 0])

  await user.clear(field())
  await user.type(field(), '12,000{Enter}')
  await waitFor(() => expect(saves()).toBe(1))
  // The comma that was typed is gone from the field after the save.
  expect(field().value).toBe('12000')

  await user.clear(field())
  await user.type(field(), '13000')
  // Leaving the field is what saves here, as no Enter was typed.
  await user.tab()
  await waitFor(() => expect(saves()).toBe(2))
})

// The comma decides here: "1,5" is refused, whereas "12,000" is accepted in the test above.
test('a refused value stays with its reason, and holds the month until it is dropped', async () => {
  const { client, saves, user } = openBoard()
  const field = client('harbour').getByLabelText<HTMLInputElement>('Retainer per month')
  // Looked up each time, because the month pill renders a different button while it is disabled.
  const pill = () => screen.getByRole('button', { name: 'March 2026' })
  await user.clear(field)
  await user.type(field, '1,5{Enter}')
  expect(field.value).toBe('1,5')
  expect(field.getAttribute('aria-invalid')).toBe('true')
  // Follows the field's description to its element, which proves that the reason is tied to the
  // field and not just visible somewhere.
  expect(document.getElementById(field.getAttribute('aria-describedby') ?? '')?.textContent).toMatch(/number/)
  // The month can't be left while a refused value stands, as the value would be lost with it.
  expect(pill().getAttribute('aria-disabled')).toBe('true')
  await user.keyboard('{Escape}')
  // Once the value is dropped, the attribute is gone altogether, and not merely set to false.
  expect(pill().getAttribute('aria-disabled')).toBeNull()
  expect(saves()).toBe(0)
})

// In a closed select, some browsers change the value with each arrow key. Saving at each step
// would send values that were only passed on the way.
test('the arrow keys of a closed select save nothing until Enter', async () => {
  const { client, saves } = openBoard()
  const mix = client('harbour').getByLabelText<HTMLSelectElement>('Service mix')
  mix.focus()
  // As the browser does it: the change comes during the key press.
  const walkTo = (value: string) => {
    // The key comes first, because the change handler has to know already that a key caused it.
    fireEvent.keyDown(mix, { key: 'ArrowDown' })
    fireEvent.change(mix, { target: { value } })
  }
  walkTo('cro')
  // The select shows the walked option although nothing has been sent.
  expect([mix.value, saves()]).toEqual(['cro', 0])
  fireEvent.keyDown(mix, { key: 'Escape' })
  // "both" is the saved mix, so Escape goes back to it and not to an empty choice.
  expect(mix.value).toBe('both')
  walkTo('retention')
  fireEvent.keyDown(mix, { key: 'Enter' })
  await waitFor(() => expect(saves()).toBe(1))
})

// Covers the preview and the save separately: figures follow the slider at once, while only a
// settled move reaches the server.
test('the board follows the slider, and Escape brings its figures back', async () => {
  const { saves, container } = openBoard()
  const slider = screen.getByRole('slider')
  // Reads a line in another part of the board, to show that the preview reaches beyond the slider.
  const required = () => container.querySelector('[data-line="required_monthly_revenue"]')?.textContent
  const before = required()
  slider.focus()
  fireEvent.keyDown(slider, { key: 'End' })
  expect(required()).not.toBe(before)
  fireEvent.keyDown(slider, { key: 'Escape' })
  // The figure is back to its first text, and neither the move to the end nor the way back was
  // saved.
  expect([required(), saves()]).toEqual([before, 0])
  fireEvent.keyDown(slider, { key: 'ArrowRight' })
  // The press is followed by its release, as with a real key, and the pair is expected to give one
  // save.
  fireEvent.keyUp(slider, { key: 'ArrowRight' })
  await waitFor(() => expect(saves()).toBe(1))
  // The step counts from the value that Escape restored, not from the end where the slider had
  // been.
  expect(slider.getAttribute('aria-valuetext')).toBe('21%')
})

// Elements that vanish or appear would otherwise leave the focus on the body, and a keyboard user
// would have to start from the top. Each step names the field that has to have it afterwards.
test('adding, removing and restoring a client never lose the focus', async () => {
  const { container, user } = openBoard()
  const focused = () => document.activeElement
  await user.click(screen.getByRole('button', { name: 'Add client' }))
  await waitFor(() => expect(focused()).toHaveProperty('value', 'New client'))
  // The id is made on adding, so it is read from the row around the focused field instead of being
  // given.
  const added = focused()?.closest<HTMLElement>('[data-client]')?.dataset.client
  expect(added).toMatch(/^added-/)

  await user.click(screen.getByRole('button', { name: 'Remove: Alameda School' }))
  // The first click only asks; this one confirms the removal.
  await user.click(screen.getByRole('button', { name: 'Remove client' }))
  // The removed row can't keep the focus, so the name field of another client gets it.
  await waitFor(() => expect(focused()).toHaveProperty('value', 'Kiyose Library'))
  expect(container.querySelector('[data-client="alameda"]')).toBeNull()

  await user.click(screen.getByRole('button', { name: 'Restore Alameda School' }))
  await waitFor(() => expect(focused()).toHaveProperty('value', 'Alameda School'))
})

// Both answers start from the same conflict: 7000 was saved by Noor, and 8000 is being typed by
// Maren.
test.each([
  { choice: 'Keep theirs', value: '7000' },
  { choice: 'Use mine', value: '8000' },
])('$choice answers a conflict, and gives the focus back to the cell', async ({ choice, value }) => {
  const { server, client, user } = openBoard()
  const field = () => client('harbour').getByLabelText<HTMLInputElement>('Retainer per month')
  // Changed on the server after the board was opened, so the page still works from the older
  // retainer and its save meets a newer value.
  server.change('Noor', MONTH, { ...RETAINER, value: 7000 })
  await user.clear(field())
  await user.type(field(), '8000{Enter}')
  const prompt = await screen.findByRole('group', { name: 'Changed by somebody else' })
  expect(prompt.textContent).toContain('Noor changed this to $7,000')
  // The mark in the cell leads into the prompt, which is how it is reached without a pointer.
  await user.click(client('harbour').getByRole('button', { name: 'Changed by somebody else' }))
  expect(prompt.contains(document.activeElement)).toBe(true)
  await user.click(within(prompt).getByRole('button', { name: choice }))
  await waitFor(() => expect(field().value).toBe(value))
  // Looked up again after the answer, so this is the field that is in the page now.
  expect(document.activeElement).toBe(field())
})

// The choice replaces the button in place, and cancelling it has to bring the button back with the
// focus on it.
test('a co-strategist is chosen in place, and takes the focus', async () => {
  const { server, client, user } = openBoard()
  // The button isn't offered for this client, so its absence is checked before the client that has
  // it.
  expect(client('kiyose').queryByRole('button', { name: /co-strategist/ })).toBeNull()
  await user.click(client('harbour').getByRole('button', { name: 'Add a co-strategist to CRO strategist' }))
  const picker = client('harbour').getByLabelText<HTMLSelectElement>('Co-CRO strategist')
  expect(document.activeElement).toBe(picker)
  // One person is left out of the options, which shows that the picker doesn't simply list
  // everybody.
  expect([...picker.options].map(({ text }) => text)).not.toContain('Idris Cole')
  await user.keyboard('{Escape}')
  expect(document.activeElement?.textContent).toBe('+ Co')
  // Opening and dropping the picker left no override on the server for this month.
  expect(server.rowsOf(MONTH)).toEqual([])
})

// Goes through a month that loads, one that fails, and the way back from the failure.
test('another month shows when it has come, and one that can’t be read leaves the header', async () => {
  const { send, user, container } = openBoard()
  // The pill is found by the month it shows, so `from` also checks which month the board is on
  // before the next one is picked.
  const choose = async (from: string, to: string) => {
    await user.click(screen.getByRole('button', { name: from }))
    await user.click(screen.getByRole('menuitemradio', { name: to }))
  }
  await choose('March 2026', 'January 2026')
  await screen.findByRole('button', { name: 'January 2026' })
  // Only the next request fails; those after it go to the sample server again.
  send.mockResolvedValueOnce(new Response(null, { status: 500 }))
  await choose('January 2026', 'June 2025')
  await screen.findByText('Couldn’t read June 2025')
  // The clients of January are gone too, so no figures of one month stand under the name of
  // another.
  expect(container.querySelector('[data-client]')).toBeNull()
  // The pill shows the month that couldn't be read and still works, which is the way out of the
  // failure.
  await choose('June 2025', 'March 2026')
  await screen.findByRole('button', { name: 'March 2026' })
  expect(container.querySelector('[data-client]')).not.toBeNull()
})

// The tiles and the waterfall each have a comparison of their own, so a choice in one must not
// move the other.
test('a comparison with last year changes the tiles alone', async () => {
  const { user, tile, container } = openBoard()
  const waterfall = () => container.querySelector('[data-waterfall="revenue"]')?.textContent
  const before = waterfall()
  await user.selectOptions(screen.getByLabelText('Compare the figures of the month with'), 'Same month last year')
  // The tile is read after a wait, because the figures of the other month may have to be fetched
  // first.
  await waitFor(() => expect(tile('mrr')).toContain('Mar 2025'))
  expect(waterfall()).toBe(before)
})

test('the cockpit’s waterfall compares with the months that are chosen', async () => {
  const { user, container } = openBoard({ cockpit: true })
  // The comparison is the last cell of its row, so a column added after it would break this
  // lookup.
  const comparison = () =>
    container.querySelector('[data-waterfall-line="total_revenue"]')?.lastElementChild?.textContent
  const before = comparison()
  await user.selectOptions(screen.getByLabelText('Compare the waterfall with'), 'Same month last year')
  // The header names the month as soon as it is chosen, while the amounts can come later. That is
  // why the amounts get a wait of their own.
  await screen.findByRole('columnheader', { name: 'vs Mar 2025' })
  // Expects a gain in dollars, a text that begins with "+$".
  await waitFor(() => expect(comparison()).toMatch(/^\+\$/))
  expect(comparison()).not.toBe(before)
})

// `GivenLeadershipBoard` gets its data directly, with no edits and no requests around it, so its
// controls have to explain themselves.
test('a board that can’t be changed says why on every control', () => {
  const { board } = createSavedBoardServer({ now: Date.now }).payloadOf(MONTH)
  const { container } = render(<GivenLeadershipBoard title="Leadership" tag={null} data={{ board }} />)
  expect(screen.getByRole('heading', { level: 1 }).textContent).toBe('Leadership')
  const headings = screen.getAllByRole('heading', { level: 2 }).map(({ textContent }) => textContent)
  // The whole list is compared, so a section that is added, dropped or moved fails here as well.
  expect(headings).toEqual([
    ...['Clients', 'Team roster', 'From revenue to profit', 'Revenue target'],
    ...['Production hours', 'Builds', 'Role demand', 'Fixed costs'],
  ])
  expect(container.querySelector('[data-editable], [data-conflict-for]')).toBeNull()
  // Gathers what could still be operated. A control counts as held with either the native
  // attribute or `aria-disabled`, and radios are left out of the check.
  const usable = [...container.querySelectorAll<HTMLElement>('input, button, [role="slider"]')].filter(
    (control) => !control.matches(':disabled, [aria-disabled="true"], [role="radio"]'),
  )
  // Compared with an empty list instead of a count, so a failure shows which control was left
  // usable.
  expect(usable).toEqual([])
})

test('services that can’t be changed say why', () => {
  const { board } = createSavedBoardServer({ now: Date.now, cockpit: true }).payloadOf(MONTH)
  render(<GivenLeadershipBoard title="Leadership" tag={null} data={{ board }} />)
  // The lookup throws when it finds no group, so the loop can't pass by having nothing to check.
  for (const group of screen.getAllByRole('group', { name: /^Services for/ })) expect(group.dataset.tip).toBeTruthy()
})

test('a figure that can’t be changed has the "$" that tells dollars from hours', () => {
  const target = { entity: 'assumption', key: 'targetPerHour', field: 'value' } as const
  // A null editor is what makes the value read-only, and the tip is the reason given for it.
  const ctx = { marks: {}, editor: null, tip: 'Only its owner can change it.' }
  render(<TypedValue ctx={ctx} target={target} source="model" text="$150" label="Target" numeric />)
  // The sign is part of the field's text here, unlike in a field that is being edited.
  expect(screen.getByLabelText<HTMLInputElement>('Target').value).toBe('$150')
})

// Changes a verdict first, so that the sort has something to move.
test('the cockpit sorts by verdict, and a toggled service is saved', async () => {
  const { client, container, saves, user } = openBoard({ cockpit: true })
  expect(screen.getByRole('heading', { level: 1 }).textContent).toBe('Leadership cockpit')
  await user.selectOptions(client('kiyose').getByLabelText('2027 verdict for Kiyose Library'), 'Let go')
  await user.click(screen.getByRole('button', { name: 'Sort by verdict' }))
  const order = () => [...container.querySelectorAll<HTMLElement>('[data-client]')].map(({ dataset }) => dataset.client)
  // The client that was let go comes first, and the other two follow.
  expect(order()).toEqual(['kiyose', 'harbour', 'alameda'])
  await user.click(client('harbour').getByRole('button', { name: 'SMS' }))
  // Two saves, one for the verdict and one for the service; sorting adds none.
  await waitFor(() => expect(saves()).toBe(2))
  // The service was on before, so the click turned it off.
  expect(client('harbour').getByRole('button', { name: 'SMS' }).getAttribute('aria-pressed')).toBe('false')
})

test('the cockpit marks the assumptions that aren’t set, and no others', () => {
  const { board } = createSavedBoardServer({ now: Date.now, cockpit: true }).payloadOf(MONTH)
  // Sets the flag on each assumption, true for the second and false for the others, so that the
  // sample's own flags don't matter.
  const assumptions = board.cockpitView?.assumptions.map((each, place) => ({ ...each, notSet: place === 1 }))
  const data = { board: { ...board, cockpitView: { ...board.cockpitView, assumptions } } }
  const { container } = render(<GivenLeadershipBoard title="Leadership" tag={null} data={data} />)
  const marks = [...container.querySelectorAll<HTMLElement>('[data-not-set]')]
  // Compares the full list of marks, which fails for a missing mark as well as for an extra one.
  expect(marks.map((mark) => mark.dataset.notSet)).toEqual([assumptions?.[1]?.key])
})

test('an amount has no commas while it is edited, so that it can get a digit more', async () => {
  const { client, saves, user } = openBoard()
  const field = client('harbour').getByLabelText<HTMLInputElement>('Retainer per month')
  const shown = field.value
  expect(shown).toContain(',')
  // Entering and leaving without typing has to change nothing, although the commas go and come
  // back in between.
  await user.click(field)
  await user.tab()
  expect([field.value, saves()]).toEqual([shown, 0])
  await user.click(field)
  // The digit goes to the end of the bare number: "9,500" would be edited as "9500" and become
  // "95000".
  await user.keyboard('{End}0')
  await user.tab()
  await waitFor(() => expect(saves()).toBe(1))
  // Commas are taken out of both sides, because the grouping shifts with the extra digit.
  expect(field.value.replaceAll(',', '')).toBe(`${shown.replaceAll(',', '')}0`)
})

// A new client has few figures yet, and these gaps must not make the margin of the whole board
// unknown.
test('a client that is added leaves the margins known', async () => {
  const { tile, container, user } = openBoard()
  const before = tile('operating_margin')
  const clients = () => container.querySelectorAll('[data-client]').length
  const count = clients()
  await user.click(screen.getByRole('button', { name: 'Add client' }))
  // Both are read together right after the click: there is one row more, and the margin's text is
  // the same as before.
  expect([clients(), tile('operating_margin')]).toEqual([count + 1, before])
})
