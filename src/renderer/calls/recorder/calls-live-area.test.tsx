/*
 * Checks the live area against a fake bridge, rendered anew before each test with a recording
 * already running. Each test first settles the `recorder.getLive` request, by an answer or a
 * failure. After that it either pushes transcript lines as events or presses the recording
 * controls.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { type FakeBridge, fakeBridge } from '../../../../tests/fake-bridge'
import { RECORDING as ANY_RECORDING } from '../../../../tests/recorder-states'
import type { RecordingState } from '../../../bridge/recorder/recorder-state'
import { CallsLiveArea } from './calls-live-area'

const RECORDING: RecordingState = { ...ANY_RECORDING, meeting: { id: 'a', title: 'Review', app: 'meet' } }
const line = (id: number, text: string, final = true) => ({ id: `${id}`, startedAt: 0, speaker: 'Maren', text, final })
const button = (name: string) => screen.getByRole('button', { name })

let bridge: FakeBridge
beforeEach(() => {
  bridge = fakeBridge()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  )
  render(<CallsLiveArea recorder={RECORDING} onBack={() => {}} />)
})

test('a line is corrected where it stands, however many came after it', async () => {
  const later = Array.from({ length: 120 }, (_, index) => line(index + 1, 'Later'))
  await bridge.answer('recorder.getLive', {
    meetingId: 'a',
    transcript: [line(0, 'Good', false), ...later],
    raised: null,
  })
  screen.getByText('Speaking')
  await bridge.emit('recorder.onLiveChanged', { type: 'line', line: line(0, 'Good morning') })
  expect(screen.getAllByText(/^(Good|Later)/).map(({ textContent }) => textContent)).toEqual([
    'Good morning',
    ...later.map(({ text }) => text),
  ])
  expect(screen.queryByText('Speaking')).toBeNull()
})

test('follows the end until the reader scrolls away, and again after the jump', async () => {
  await bridge.answer('recorder.getLive', { meetingId: 'a', transcript: [], raised: [] })
  const log = screen.getByRole('log')
  // The test DOM does no layout, so the sizes are set by hand: 1,000 of content in a window of
  // 200. At a `scrollTop` of 300 the lower edge is at 500, well short of the end.
  Object.defineProperties(log, { scrollHeight: { value: 1_000 }, clientHeight: { value: 200 } })
  await bridge.emit('recorder.onLiveChanged', { type: 'line', line: line(1, 'One') })
  expect(log.scrollTop).toBe(1_000)

  fireEvent.scroll(log, { target: { scrollTop: 300 } })
  await bridge.emit('recorder.onLiveChanged', { type: 'line', line: line(2, 'Two') })
  expect(log.scrollTop).toBe(300)
  await userEvent.click(button('Jump to latest'))
  expect([log.scrollTop, document.activeElement]).toEqual([1_000, log])
})

test('says what failed, and takes no pause while a stop is out', async () => {
  await bridge.fail('recorder.getLive')
  await userEvent.click(button('Stop recording'))
  await userEvent.click(button('Pause'))
  expect(bridge.requests('recorder.pause')).toEqual([])
  await bridge.fail('recorder.stop')
  await userEvent.click(button('Pause'))
  await bridge.fail('recorder.pause')
  // The alerts are compared in page order, not in the order of failure: the transcript failed
  // first but comes last.
  expect(screen.getAllByRole('alert').map(({ textContent }) => textContent?.split('.')[0])).toEqual([
    "Couldn't stop the recording",
    "Couldn't pause the recording",
    "Couldn't load the live transcript",
  ])
})
