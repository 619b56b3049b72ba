/*
 * Drives the player through media events to check link renewal, seeking and the reported position.
 * Each test opens a recording over a faked bridge, then fires the events a browser would send, in
 * the browser's order. `getMediaUrl` counts the links asked for, and `played` holds the elements
 * that were told to play.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { createRef } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { RecordingMedia } from './recording-media'
import type { SeekHandle } from './use-media-seek'

/**
 * Media error codes. Only 3 is taken as a broken file; 4 and 2 lead to a new link as long as the
 * guard allows one.
 */
const LINK_EXPIRED = 4
const READ_FAILED = 2
const NOT_DECODABLE = 3

// jsdom has media elements, but plays nothing.
const played = new Set<HTMLMediaElement>()
// Collects elements rather than calls, so playing the same element twice still counts once.
HTMLMediaElement.prototype.play = async function play() {
  played.add(this)
}
// A plain writable value, so that a position set by the component or a test can be read back.
Object.defineProperty(HTMLMediaElement.prototype, 'currentTime', { writable: true, value: 0 })

const getMediaUrl = vi.fn()
beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  played.clear()
  getMediaUrl.mockReset()
  // The reset above removes the implementation, so it is set again for each test. The number in
  // the address is the count of calls so far: the first link ends in 1, the first renewed one in
  // 2.
  getMediaUrl.mockImplementation(async () => ({
    status: 'ok',
    url: `https://storage/${getMediaUrl.mock.calls.length}`,
  }))
  fakeBridge({ calls: { getMediaUrl } })
})

async function openRecording() {
  const ref = createRef<SeekHandle>()
  const onTimeUpdate = vi.fn()
  const reports = { onPlayOrSeek() {}, onDuration() {}, onPlayingChange() {}, onPlayableChange: vi.fn(), onTimeUpdate }
  const recording = () => (
    <RecordingMedia kind="video" ref={ref} callId="call" title="Balcony" posterUrl={null} {...reports} />
  )
  // The awaited `act` lets the mocked link arrive, so most tests start with the media element
  // already there.
  const { rerender } = await act(async () => render(recording()))
  return { seek: ref.current as SeekHandle, renderAgain: () => rerender(recording()), ...reports }
}
const video = () => screen.getByLabelText<HTMLVideoElement>('Recording of Balcony')

/**
 * The code has to be on the element before the event fires, because the error handler reads it
 * from there.
 */
async function fail(code: number) {
  Object.defineProperty(video(), 'error', { value: { code } })
  await act(async () => fireEvent.error(video()))
}
function playTo(seconds: number) {
  video().currentTime = seconds
  fireEvent.timeUpdate(video())
}

// Position and play state must both survive the change of element: 600 s is reported as 600,000
// ms, then restored once the metadata has loaded.
test('renews a link that expires at minute ten, and plays on from there', async () => {
  const { onTimeUpdate } = await openRecording()
  fireEvent.loadedMetadata(video())
  playTo(0)
  expect(onTimeUpdate).not.toHaveBeenCalled() // Nobody has touched it yet.
  fireEvent.play(video())
  playTo(600)
  await fail(LINK_EXPIRED)

  expect(video().src).toBe('https://storage/2')
  playTo(0) // The new element starts at zero, which must not be reported as a position.
  expect(onTimeUpdate).toHaveBeenLastCalledWith(600_000)
  fireEvent.loadedMetadata(video())
  expect(video().currentTime).toBe(600)
  expect(played).toContain(video())
})

test('reports the time that it was sent to, also when the browser lands a hair before it', async () => {
  const { seek, onTimeUpdate } = await openRecording()
  fireEvent.loadedMetadata(video())
  seek.seekTo(9_000)
  // 8.999999 s would be 8,999.999 ms, just short of the 9,000 that was asked for.
  playTo(8.999_999)
  expect(onTimeUpdate).toHaveBeenLastCalledWith(9_000)
})

test('a renewed link keeps the speed and the volume, which can then be changed', async () => {
  const { renderAgain } = await openRecording()
  Object.assign(video(), { playbackRate: 1.5, volume: 0.5 })
  await fail(LINK_EXPIRED)
  expect(video()).toMatchObject({ playbackRate: 1.5, volume: 0.5 })

  Object.assign(video(), { playbackRate: 2, volume: 0.1 })
  // A render without a new link must not put the older speed and volume back.
  renderAgain()
  expect(video()).toMatchObject({ playbackRate: 2, volume: 0.1 })
})

// Each new link gets one chance: a second failure straight after a renewal ends in the alert,
// without a third link.
test.each([
  { name: 'an expired link', errors: [LINK_EXPIRED], links: 2, fails: false },
  { name: 'a lost connection', errors: [READ_FAILED], links: 2, fails: false },
  { name: 'a file that is broken', errors: [NOT_DECODABLE], links: 1, fails: true },
  { name: 'a new link that is no better', errors: [LINK_EXPIRED, LINK_EXPIRED], links: 2, fails: true },
])('$name: $links links asked for', async ({ errors, links, fails }) => {
  const { onPlayableChange } = await openRecording()
  for (const code of errors) await fail(code)
  expect(getMediaUrl).toHaveBeenCalledTimes(links)
  expect(screen.queryAllByRole('alert')).toHaveLength(fails ? 1 : 0)
  expect(onPlayableChange).toHaveBeenLastCalledWith(!fails)
})

// Only a ready state above 0 and below 3 counts as waiting, so 2 renews the link while 0 and 4
// leave it alone.
test.each([
  { name: 'waits for what comes next', readyState: 2, links: 2 },
  { name: 'has enough to play on', readyState: 4, links: 1 },
  { name: 'has only begun to load', readyState: 0, links: 1 },
])('the download stalls while the recording $name: $links links', async ({ readyState, links }) => {
  await openRecording()
  Object.defineProperty(video(), 'readyState', { value: readyState })
  await act(async () => fireEvent.stalled(video()))
  expect(getMediaUrl).toHaveBeenCalledTimes(links)
})

test('a new link counts as good after it has played for a while', async () => {
  await openRecording()
  await fail(LINK_EXPIRED)
  fireEvent.loadedMetadata(video())
  // Reaching five seconds earns the link another renewal, hence three links: the first and two
  // renewed.
  playTo(5)
  await fail(LINK_EXPIRED)
  expect(getMediaUrl).toHaveBeenCalledTimes(3)
})

// Playback was running when it failed, but the failure drops the held play and keeps the held
// position.
test('a manual retry returns to the same position, paused', async () => {
  await openRecording()
  fireEvent.play(video())
  playTo(600)
  await fail(NOT_DECODABLE)
  await act(async () => screen.getByRole('button', { name: 'Try again' }).click())
  fireEvent.loadedMetadata(video())
  expect(video().currentTime).toBe(600)
  expect(played.size).toBe(0)
})

test('applies only the last seek that was requested while the recording was loading', async () => {
  let arrive = (_answer: unknown) => {}
  // Keeps the link pending, so that both seeks arrive before there is a media element to apply
  // them to.
  getMediaUrl.mockReturnValue(
    new Promise((resolve) => {
      arrive = resolve
    }),
  )
  const { seek } = await openRecording()
  seek.seekTo(-5)
  seek.playFrom(90_000)
  await act(async () => arrive({ status: 'ok', url: 'https://storage/late' }))
  fireEvent.loadedMetadata(video())
  expect(video().currentTime).toBe(90)
  expect(played).toContain(video())
})

test('a position after the end doesn’t play the recording from its beginning', async () => {
  const { seek } = await openRecording()
  fireEvent.loadedMetadata(video())
  // Seeks are in milliseconds and the duration in seconds: 90,000 lies past the 60 s end and is
  // not played, 30,000 lies within it.
  Object.defineProperty(video(), 'duration', { value: 60 })
  seek.playFrom(90_000)
  expect(played.size).toBe(0)
  seek.playFrom(30_000)
  expect(played.size).toBe(1)
})
