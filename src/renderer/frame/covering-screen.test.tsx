/*
 * Plays a video before, under and after a cover, and counts the calls to `pause`.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { CoveringScreen } from './covering-screen'

test('media stays paused while the frame is covered, and can play afterwards', () => {
  // The stub does nothing, so the counts come from the cover's own calls.
  const pause = vi.spyOn(HTMLMediaElement.prototype, 'pause').mockImplementation(() => {})
  render(<video muted data-testid="recording" />)
  const play = () => fireEvent.play(screen.getByTestId('recording'))

  const cover = render(<CoveringScreen label="Offline">Offline</CoveringScreen>)
  expect(pause).toHaveBeenCalledTimes(1)
  play()
  expect(pause).toHaveBeenCalledTimes(2)
  // Unmounting must remove the play listener, so the count stays at 2.
  cover.unmount()
  play()
  expect(pause).toHaveBeenCalledTimes(2)
})
