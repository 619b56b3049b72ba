/*
 * Walks one meeting card through a failed join, a stale dismissal and the change to its "now"
 * look, with a fake bridge answering the requests.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import { CARD_COPY, type ShownCard } from '../../bridge/meetings/meeting-card'
import { MeetingCardApp } from './meeting-card-app'

const TIME = '2026-03-10T10:00:00Z'
const CARD: ShownCard = {
  status: 'shown',
  key: 'review',
  meeting: { id: 'review', title: null, startsAt: TIME, endsAt: TIME, platform: 'meet', attendees: [] },
  look: 'soon',
  records: false,
  place: 'card',
}

test('a failed or stale press says so until the card changes, and Escape dismisses', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const bridge = fakeBridge()
  render(<MeetingCardApp />)
  await bridge.answer('meetingCard.getState', CARD)
  await userEvent.click(screen.getByRole('button', { name: CARD_COPY.join }))
  // The first join is still unanswered and its button still has the focus, so this second press
  // must not send another request.
  await userEvent.keyboard('{Enter}')
  expect(bridge.requests('meetingCard.join')).toHaveLength(1)
  await bridge.fail('meetingCard.join')
  expect(screen.getByRole('alert').textContent).toContain("Couldn't open")

  await userEvent.keyboard('{Escape}')
  // Escape sends the card's key, the same as a press on the close button would.
  expect(bridge.requests('meetingCard.dismiss')).toEqual([['review']])
  await bridge.answer('meetingCard.dismiss', { status: 'stale' })
  expect(screen.getByRole('alert').textContent).toBe(CARD_COPY.stale)

  // The key stays "review" but the look changes, so the card is mounted anew: the old message
  // goes, and so does the remind button.
  await bridge.emit('meetingCard.onStateChanged', { ...CARD, look: 'now' })
  expect(screen.queryByRole('alert')).toBeNull()
  expect(screen.queryByRole('button', { name: /Remind/ })).toBeNull()
})
