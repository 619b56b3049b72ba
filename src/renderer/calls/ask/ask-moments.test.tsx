/*
 * Checks where a click on a cited time lands, and which of the page's two handlers takes it.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { AskMinuteChip, askMomentsOf } from './ask-moments'

const ROWS = [10_000, 754_600, 3_700_000].map((startMs, index) => ({
  index,
  startMs,
  timestampLabel: null,
  speaker: null,
  text: '',
}))

// 12:34 is 754,000 ms, and the row at 754,600 starts within that second. 1:02:03 is 3,723,000 with
// no such row, so the one before it is used. 0:05 precedes them all and stays 5,000.
test.each([
  { label: '12:34', recordingSeekable: true, startMs: 754_600 },
  { label: '1:02:03', recordingSeekable: false, startMs: 3_700_000 },
  { label: '0:05', recordingSeekable: true, startMs: 5_000 },
])('the cited moment $label goes to $startMs', ({ label, recordingSeekable, startMs }) => {
  const page = { recordingSeekable, onJump: vi.fn(), onShowInTranscript: vi.fn() }
  render(<AskMinuteChip label={label} moments={askMomentsOf(page, ROWS) ?? page} />)
  fireEvent.click(screen.getByRole('button'))
  expect(recordingSeekable ? page.onJump : page.onShowInTranscript).toHaveBeenCalledExactlyOnceWith(startMs)
})
