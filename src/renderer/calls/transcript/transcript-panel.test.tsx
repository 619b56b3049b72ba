/*
 * Runs the transcript panel together with its state hook on five fixed lines, with a mock in place
 * of the media player. Buttons in the test page act for the rest of the call page, and a variable
 * outside it lets the tests set the playback position. Each test begins with open(), then clicks
 * and reads what the lines show or how they are marked.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import type { CallDetail } from '../../../bridge/calls/call-record'
import { TranscriptPanel } from './transcript-panel'
import { useCallTranscript } from './use-call-transcript'

// jsdom has no layout, so nothing ever resizes.
const nothing = () => {}
beforeEach(() =>
  vi.stubGlobal(
    'ResizeObserver',
    vi.fn(function watcher() {
      // An object returned from a constructor replaces the new instance. The mock wraps a plain
      // function because an arrow function can't be called with `new`.
      return { observe: nothing, unobserve: nothing, disconnect: nothing }
    }),
  ),
)

/**
 * Two lines share 5,000 ms, so a time alone can't tell them apart. The row is spread after the
 * default speaker, so the null of the last line wins.
 */
const ROWS = [
  { startMs: 0, text: 'Good morning' },
  { startMs: 5_000, text: 'The balcony' },
  { startMs: 5_000, text: 'The balcony, again' },
  { startMs: 9_000, text: 'Agreed' },
  { startMs: 9_900, text: 'No', speaker: null },
].map((row, index) => ({ speaker: 'Mara', ...row, index, timestampLabel: `0:0${row.startMs / 1000}` }))

const RECORD = {
  transcriptRows: ROWS,
  mediaState: 'stored',
  // The transcript reads no other field of the call.
} as unknown as CallDetail

const playFrom = vi.fn()
let playTo = (_positionMs: number) => {}

function Page({ canPlay }: { canPlay: boolean }) {
  const { mediaRef, onPlayableChange, transcript, moments } = useCallTranscript(RECORD, true)
  const [playbackMs, setPlaybackMs] = useState<number | null>(0)
  playTo = setPlaybackMs
  // Set during render, so the handle is in place before any click. Both of its methods report to
  // the one mock.
  mediaRef.current = canPlay ? { playFrom, seekTo: playFrom } : null
  return (
    <>
      <button type="button" onClick={() => onPlayableChange(canPlay)}>
        Loaded
      </button>
      <button type="button" onClick={() => moments.onJump(6_000)}>
        Minute
      </button>
      <TranscriptPanel {...{ transcript, playbackMs }} truncated={false} followResumeKey={0} />
    </>
  )
}
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }))
const lineOf = (text: string) => screen.getByText(text).closest('li')

function open(canPlay = true) {
  // The mock outlives a test, and the tests count its calls exactly.
  playFrom.mockReset()
  render(<Page canPlay={canPlay} />)
  // The hook starts out as not playable, so without this press no click would reach the player.
  press('Loaded')
}

test('a line is played by its time alone, and is the current one until the recording moves off it', () => {
  open()
  fireEvent.click(screen.getByText('The balcony'))
  expect(playFrom).not.toHaveBeenCalled()
  act(() => lineOf('The balcony')?.querySelector('button')?.click())
  expect(playFrom).toHaveBeenCalledExactlyOnceWith(5_000)
  expect(lineOf('The balcony')?.ariaCurrent).toBe('time')
  // The next later start is 9,000, so 8,000 is still within the clicked line. 9,500 is past it,
  // which releases the click.
  act(() => playTo(8_000))
  expect(lineOf('The balcony')?.ariaCurrent).toBe('time')
  act(() => playTo(9_500))
  expect(lineOf('Agreed')?.ariaCurrent).toBe('time')
  act(() => playTo(6_000)) // Back by hand: the click is forgotten.
  expect(lineOf('The balcony, again')?.ariaCurrent).toBe('time')
})

test('without a recording to play, the clicked line is marked', () => {
  open(false)
  // A string name has to match in full, so the line labelled 0:09.9 isn't found as well.
  press('Mark the line at 0:09')
  expect(playFrom).not.toHaveBeenCalled()
  expect(lineOf('Agreed')?.ariaCurrent).toBe('true')
})

test('a minute that is pressed during a search ends the search and shows its line among the others', () => {
  open()
  press('Search the transcript')
  const field = screen.getByRole('searchbox')
  fireEvent.change(field, { target: { value: ' MORNING ' } })
  expect(screen.getAllByRole('listitem')).toHaveLength(1)
  expect(screen.getByText('morning').tagName).toBe('MARK')
  press('Minute')
  expect(playFrom).toHaveBeenCalledExactlyOnceWith(6_000)
  // No line starts at 6,000, so the last one that starts before it is marked: the second of the
  // two at 5,000.
  expect(lineOf('The balcony, again')?.ariaCurrent).toBe('true')
  expect(screen.getByText('Good morning')).toBeDefined()
})

test('the words of an unknown speaker don’t stand under the name of the person before', () => {
  open()
  expect(lineOf('No')?.textContent).toMatch(/^Unknown speaker/)
  expect(lineOf('No')?.querySelector('svg')).not.toBe(null)
  expect(lineOf('Agreed')?.querySelector('svg')).toBe(null)
})
