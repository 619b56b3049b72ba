/*
 * Checks the clock's rounding and hour format, then which of position and length the card's text
 * holds.
 */
import { expect, test } from 'vitest'
import { clockReadout, formatPlaybackClock } from './playback-clock'

// Part seconds are dropped, so 999 ms is still 0:00, and a negative time reads as zero.
test.each([
  [-1, '0:00'],
  [999, '0:00'],
  [65_000, '1:05'],
  [3_600_000, '1:00:00'],
  [3_725_000, '1:02:05'],
])('%i ms are %s', (ms, clock) => {
  expect(formatPlaybackClock(ms)).toBe(clock)
})

test.each([
  { playbackMs: 0, durationMs: 65_000, text: '0:00 / 1:05' },
  { playbackMs: 5_000, durationMs: null, text: '0:05' },
  { playbackMs: null, durationMs: 65_000, text: '1:05' },
  { playbackMs: null, durationMs: null, text: undefined },
])('at $playbackMs of $durationMs the card says $text', ({ playbackMs, durationMs, text }) => {
  expect(clockReadout(playbackMs, durationMs)?.text).toBe(text)
})
