/*
 * Renders a message with one link against a fake bridge and a fake clock, to check when a card
 * asks for its title and when it gives up. `renderCard` hands back the clock, the count of
 * requests and the unmount.
 */
import { act, render, screen } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { MessageLinks } from './message-links'

async function renderCard(titles: readonly (string | null)[]) {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  let asks = 0
  // Each request takes the next title. Past the end of the list the answer is null, so `[]` stands
  // for a site that never gives one.
  fakeBridge({ chat: { linkPreview: async () => ({ title: titles[asks++] ?? null, icon: null }) } })
  const { unmount } = render(<MessageLinks markdown="See https://www.a.example/guide?v=2" />)
  const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
  // Lets the first answer arrive before the test goes on.
  await wait(0)
  return { unmount, wait, asks: () => asks }
}

test('a card shows the site until a later request brings the title', async () => {
  const { wait } = await renderCard([null, 'Guide'])
  await wait(60_000)
  expect(screen.getByRole('link').textContent).toBe('a.example /guide?v=2')
  await wait(1_000)
  screen.getByRole('link', { name: 'Guide, a.example, opens in your browser' })
})

test.each([
  { isRemoved: false, total: 4 },
  { isRemoved: true, total: 1 },
])('a card without a title asks $total times (removed: $isRemoved)', async ({ isRemoved, total }) => {
  const { wait, unmount, asks } = await renderCard([])
  if (isRemoved) unmount()
  // An hour outlasts all the waits: one request at mount and three more make 4. Once removed, the
  // card stays at 1.
  await wait(3_600_000)
  expect(asks()).toBe(total)
})
