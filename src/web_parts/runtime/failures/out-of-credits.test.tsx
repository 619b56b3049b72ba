import { fireEvent, render, screen } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { isOutOfCreditsResponse, OUT_OF_CREDITS_CHAT_COPY, OutOfCreditsAwareMessage } from './out-of-credits'

test.each([
  [402, { error: 'out_of_credits' }, true],
  [402, { error: 'card_declined' }, false],
  [402, 'out_of_credits', false],
  [403, { error: 'out_of_credits' }, false],
])('%i with %j is out of credits: %s', (status, body, isOut) => {
  expect(isOutOfCreditsResponse(status, body)).toBe(isOut)
})

test('only the message about credits offers the billing page, which opens in the browser', async () => {
  const bridge = fakeBridge()
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  onTestFinished(() => open.mockRestore())
  render(<OutOfCreditsAwareMessage message={`${OUT_OF_CREDITS_CHAT_COPY} `} />)
  expect(screen.queryByRole('link')).toBeNull()

  render(<OutOfCreditsAwareMessage message={OUT_OF_CREDITS_CHAT_COPY} />)
  fireEvent.click(screen.getByRole('link', { name: 'Open Billing' }))
  await bridge.answer('app.getInfo', { version: '1', logsFolder: '', system: 'plain', webOrigin: 'https://app.test' })
  expect(open.mock.calls[0]?.[0]).toBe('https://app.test/settings/billing')
})
