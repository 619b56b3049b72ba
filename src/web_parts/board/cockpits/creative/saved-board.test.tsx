/*
 * Drives the gallery section as a reader would, by roles and visible text, and checks what the
 * board shows and how many requests it made. Time is faked, so waits of an hour pass at once, and
 * nothing arrives until a test lets time pass. Most tests begin with show, go on with choose or
 * press, and then read the count from the page.
 */
import { act, fireEvent, render, screen, within } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Section } from './saved-board.gallery'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  // Puts the faked visibility of the document back, or later tests would run in a hidden window.
  vi.restoreAllMocks()
  vi.useRealTimers()
})

/**
 * The async form lets promises settle between timers, and act applies the state changes that
 * follow.
 */
const passes = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
const requests = () => Number(screen.getByText(/^Requests: /).textContent?.slice('Requests: '.length))
/**
 * Takes the first of several buttons with that name. Unlike choose, it lets no time pass.
 */
const press = (name: string | RegExp) => fireEvent.click(screen.getAllByRole('button', { name })[0] ?? document)

async function choose(group: string, name: string | RegExp) {
  fireEvent.click(within(screen.getByRole('radiogroup', { name: group })).getByRole('radio', { name }))
  await passes(1_000)
}

async function show(start: string, server?: string) {
  render(<Section />)
  // The server's answer is set before the start, so the page that is then mounted meets it from
  // its first request. Complete is the gallery's own start and needs no choice.
  if (server) await choose('The server', server)
  if (start !== 'Complete') await choose('The page came', start)
}

test('each choice is asked for once, and what the page came with never', async () => {
  await show('Complete')
  await choose('Creatives', 'Top ads')
  expect(requests()).toBe(0)
  await choose('Week of the report', /^Feb 16–22/)
  screen.getByRole('heading', { name: 'Week of Feb 16–22' })
  await choose('Ads', 'Zarn ads')
  screen.getByText('Spend on Zarn ads')
  await choose('View', 'Client')
  await choose('View', 'Internal')
  // One request each for the week, the makers, the Client view and the Internal view.
  expect(requests()).toBe(4)
  await choose('View', 'Client')
  await choose('View', 'Leadership')
  await choose('Ads', 'All ads')
  await choose('Week of the report', /^Mar 2–8/)
  screen.getByRole('heading', { name: 'Week of Mar 2–8' })
  await choose('View', 'Internal')
  screen.getByRole('heading', { name: 'Launch leaderboard' })
  // Internal is now open with another week and other makers than before. The agency record depends
  // on neither, so no fifth request is expected.
  expect(requests()).toBe(4)
  await choose('View', 'Leadership')
  // Choices that are back at their defaults leave the address; the list is the one that still
  // differs.
  screen.getByText('/dashboards/gallery?list=top')
})

test('two quick presses of an arrow key go two weeks back', async () => {
  await show('Complete')
  const rail = screen.getByRole('radiogroup', { name: 'Week of the report' })
  act(() => within(rail).getByRole<HTMLElement>('radio', { checked: true }).focus())
  fireEvent.keyDown(document.activeElement ?? rail, { key: 'ArrowDown' })
  // Goes to whatever has the focus by now, before any time has passed. The second step has to
  // count from the first, although that week hasn't loaded yet.
  fireEvent.keyDown(document.activeElement ?? rail, { key: 'ArrowDown' })
  await passes(1_000)
  screen.getByRole('heading', { name: 'Week of Feb 16–22' })
})

test.each(['Fails', 'Refuses', 'Answers something else'])('"%s" leaves the board as it was', async (server) => {
  await show('Complete', server)
  await choose('View', 'Client')
  expect(screen.getAllByRole('alert')).toHaveLength(1)
  screen.getByRole('heading', { name: 'Agency' })
  // Another answer alone doesn't clear the alert; the board asks again when the button is pressed.
  await choose('The server', 'Answers, and fills the board')
  press('Try again')
  await passes(1_000)
  expect(screen.queryByRole('alert')).toBeNull()
  expect(screen.queryByRole('heading', { name: 'Agency' })).toBeNull()
})

test('a board fills up under an open card and an open ad, and is then left alone', async () => {
  await show('In part')
  press(/^Winning ads/)
  press(/^Review ad/)
  // Read before the first fill, to prove later that the open ad outlived all of them unchanged.
  const title = screen.getByRole('dialog').textContent
  for (const missing of ['earlier weeks and pictures', 'pictures']) {
    await passes(6_000)
    screen.getByText(`Still loading ${missing}.`)
  }
  await passes(3_600_000)
  expect(screen.queryByText(/^Still loading/)).toBeNull()
  expect(screen.getByRole('dialog').textContent).toBe(title)
  // Two fills that still lacked something and one that completed the board; the rest of the hour
  // adds none.
  expect(requests()).toBe(3)
  press('Close')
  expect(screen.getAllByRole('button', { name: /^Review ad/ })).not.toHaveLength(0)
})

test('a board that never completes is asked for only so often, and not while the window is hidden', async () => {
  await show('In part', 'Never completes it')
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  await passes(600_000)
  expect(requests()).toBe(0)
  visibility.mockReturnValue('visible')
  await passes(3_600_000)
  // The exact number is left open. What matters is that another hour adds nothing to it, and that
  // a press adds exactly one.
  const asked = requests()
  expect(asked).toBeGreaterThan(3)
  screen.getByText('Not everything is here: other clients and pictures are missing.')
  await passes(3_600_000)
  expect(requests()).toBe(asked)
  press('Try again')
  await passes(1_000)
  expect(requests()).toBe(asked + 1)
})

test('a fill that brings no board any more keeps the one on screen, with one message', async () => {
  await show('In part', 'Answers something else')
  await passes(60_000)
  screen.getByText(/^Not everything is here/)
  screen.getByRole('heading', { name: 'Weekly report' })
  expect(screen.queryByRole('alert')).toBeNull()
  // One unusable answer ends the asking, although a minute has passed.
  expect(requests()).toBe(1)
})

test('a board that isn’t there yet appears by itself, and one without figures when asked', async () => {
  await show('While the server warms up')
  screen.getByText('The board is being prepared')
  await passes(10_000)
  screen.getByRole('heading', { name: 'Weekly report' })
  await choose('The page came', 'Without figures')
  await passes(60_000)
  // Choosing the start has set the count back to zero, so this covers the board without figures
  // alone.
  expect(requests()).toBe(0)
  press('Try again')
  await passes(1_000)
  screen.getByRole('heading', { name: 'Weekly report' })
})
