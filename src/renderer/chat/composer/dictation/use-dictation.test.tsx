/*
 * Checks that a recording always ends with the microphone released, and that its text arrives once
 * or not at all. The browser's recorder and microphone are replaced by fakes that share the
 * `microphone` record, and transcription answers come from the fake bridge by hand. A test toggles
 * the hook, ends the recording in some way, waits for the request if one is due, and then answers
 * it. Leaving or closing the window still sends what was said, while dropping it, switching it off
 * or recording nothing sends none.
 */
import { act, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type FakeBridge, fakeBridge } from '../../../../../tests/fake-bridge'
import { MAX_DICTATION_MS } from '../../../../bridge/chat/dictation-limits'
import { DICTATION_COPY } from './dictation-copy'
import { useDictation } from './use-dictation'

let bridge: FakeBridge
/**
 * `open` counts the streams that were granted and not yet stopped, so 0 means that the microphone
 * is free. The other two steer what the fake recorder does.
 */
let microphone: { open: number; recorded: string; startError: Error | null }

class FakeRecorder {
  static isTypeSupported = () => true
  state = 'inactive'
  ondataavailable = (_event: { data: Blob }) => {}
  onstop = () => {}
  start() {
    if (microphone.startError) throw microphone.startError
    this.state = 'recording'
  }
  /**
   * Gives the data before `onstop`, in the order a real recorder keeps, but without any delay.
   */
  stop() {
    this.state = 'inactive'
    this.ondataavailable({ data: new Blob([microphone.recorded]) })
    this.onstop()
  }
}

beforeEach(() => {
  // Only these two are faked, so a test can jump to the time limit while promises settle as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  bridge = fakeBridge()
  microphone = { open: 0, recorded: 'sound', startError: null }
  const getUserMedia = async () => {
    microphone.open += 1
    // The single track lowers the count when it is stopped; stopping it twice would show as -1.
    return { getTracks: () => [{ stop: () => microphone.open-- }] }
  }
  vi.stubGlobal('MediaRecorder', FakeRecorder)
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/**
 * `rerender(true)` switches dictation off. `toggle` looks up the hook's current result at each
 * call, as an earlier one may belong to an old render, and its async `act` lets the granted stream
 * settle.
 */
function dictation() {
  const onText = vi.fn()
  const hook = renderHook((off: boolean) => useDictation(onText, { off }), { initialProps: false })
  return { ...hook, onText, toggle: () => act(async () => hook.result.current.toggle()) }
}
/**
 * Waits for exactly one request. While timers are faked, `waitFor` moves them forward itself
 * between its tries.
 */
const transcriptionAsked = () =>
  act(() => vi.waitFor(() => expect(bridge.requests('chat.transcribe')).toHaveLength(1), 10_000))

test('the time limit ends a recording, frees the microphone and gives its text', async () => {
  const { result, toggle, onText } = dictation()
  await toggle()
  expect(microphone.open).toBe(1)
  // Nobody presses stop here; the timer alone has to end the recording.
  await act(() => vi.advanceTimersByTimeAsync(MAX_DICTATION_MS))
  await transcriptionAsked()
  await toggle() // Does nothing while it transcribes.
  expect(microphone.open).toBe(0)
  await bridge.answer('chat.transcribe', { status: 'ok', text: 'Hello' })
  expect(onText).toHaveBeenCalledExactlyOnceWith('Hello')
  expect(result.current.state).toEqual({ status: 'idle', note: null })
})

// The expected states are partial, since `toMatchObject` compares just the fields given. Text of
// blanks counts as nothing heard.
test.each([
  [{ status: 'ok', text: ' ' }, { note: DICTATION_COPY.nothingHeard }],
  [{ status: 'out-of-credits', message: '' }, { note: DICTATION_COPY.outOfCredits }],
  [{ status: 'unsupported' }, { status: 'off' }],
] as const)('the answer %o leaves the draft alone', async (answer, state) => {
  const { result, toggle, onText } = dictation()
  await toggle()
  // The second press stops the recording, which sends it.
  await toggle()
  await transcriptionAsked()
  await bridge.answer('chat.transcribe', answer)
  expect(result.current.state).toMatchObject(state)
  expect(onText).not.toHaveBeenCalled()
})

test.each<[string, (hook: ReturnType<typeof dictation>) => Promise<unknown>]>([
  [
    'dictation is switched off',
    async ({ toggle, rerender }) => {
      await toggle()
      rerender(true)
    },
  ],
  [
    'the chat closes',
    async ({ toggle, result, unmount }) => {
      await toggle()
      // `drop` comes before the unmount. The unmount alone would send the recording, as a later
      // test shows.
      result.current.drop()
      unmount()
    },
  ],
  [
    'the chat closes before the microphone is granted',
    async ({ result, unmount }) => {
      // Not awaited, so the hook is gone before the promise of a stream resolves. The stream that
      // then arrives must be stopped all the same.
      act(result.current.toggle)
      unmount()
    },
  ],
  [
    'the window closes before the microphone is granted',
    async ({ result }) => {
      act(result.current.toggle)
      // Stands for the window closing. The hook stays mounted, unlike in the case above.
      await bridge.emit('app.onSaveAsked')
      expect(result.current.state.status).toBe('idle') // Or the button stays disabled in a window that is reopened.
    },
  ],
  [
    'the recorder can’t start',
    ({ toggle }) => {
      // The stream is still granted; it is `start()` that throws, so the stream has to be released
      // on that path too.
      microphone.startError = new Error('Not supported')
      return toggle()
    },
  ],
  [
    'nothing was recorded',
    async ({ toggle }) => {
      // Makes a blob of size 0.
      microphone.recorded = ''
      await toggle()
      await toggle()
    },
  ],
])('the microphone is free, and nothing is sent, when %s', async (_end, run) => {
  await run(dictation())
  // Lets waiting promises and short timers run first, or a late request would go unnoticed.
  await act(() => vi.advanceTimersByTimeAsync(1))
  expect(microphone.open).toBe(0)
  expect(bridge.requests('chat.transcribe')).toEqual([])
})

// The counterpart of the cases above: with no `drop`, ending early keeps what was recorded.
test.each<[string, (hook: ReturnType<typeof dictation>) => unknown]>([
  ['chat was left', ({ unmount }) => unmount()],
  ['window was closed', () => bridge.emit('app.onSaveAsked')],
])('what was said before the %s still comes', async (_end, leave) => {
  const hook = dictation()
  const { toggle, onText } = hook
  await toggle()
  await leave(hook)
  await transcriptionAsked()
  expect(microphone.open).toBe(0)
  await bridge.answer('chat.transcribe', { status: 'ok', text: 'Hello' })
  // The callback is still reached after the unmount, so it must not depend on the hook being
  // mounted.
  expect(onText).toHaveBeenCalledExactlyOnceWith('Hello')
})

test('a failure is told after the chat was left, too', async () => {
  const { toggle, unmount } = dictation()
  await toggle()
  unmount()
  await transcriptionAsked()
  await bridge.answer('chat.transcribe', { status: 'unavailable', retryAfterMs: null })
  // The hook's own state can't show a note any more, so the message is looked for in the page
  // itself.
  expect(document.body.textContent).toContain(DICTATION_COPY.unavailable)
})
