/*
 * Tests the row of buttons under an answer together with the two pure helpers behind reading
 * aloud. The first test runs the real hook against a fake speech service, whose `speaking` and
 * `spoken` are set afresh or changed as utterances start and are cancelled. Because that service
 * lists no voices, each reading waits out the full second of `voicesOf`, so `press` has to advance
 * the fake clock before anything is spoken. The tables at the end call `spokenText` and
 * `pickVoice` directly.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { CHAT_COPY } from '../chat-copy'
import { MessageActions } from './message-actions'
import { pickVoice } from './pick-voice'
import { spokenText } from './spoken-text'

type Utterance = { text: string; onerror?: (event: { error: string }) => void }

let spoken: Utterance[]
let speaking: Utterance | undefined

// A speech service whose voices never come.
beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  fakeBridge()
  spoken = []
  const speech = Object.assign(new EventTarget(), {
    getVoices: () => [],
    speak(utterance: Utterance) {
      spoken.push(utterance)
      speaking = utterance
    },
    // Cancelling reports "interrupted" as an error, so the test can tell a stop from a real
    // failure.
    cancel() {
      speaking?.onerror?.({ error: 'interrupted' })
      speaking = undefined
    },
  })
  vi.stubGlobal('speechSynthesis', speech)
  // A plain function, since the hook calls it with `new`, which an arrow function doesn't allow.
  vi.stubGlobal('SpeechSynthesisUtterance', function (this: Utterance, text: string) {
    this.text = text
  })
})
afterEach(() => vi.useRealTimers())

const aloudButtons = () => screen.getAllByRole('button', { name: /Read aloud|Stop reading/ })
const pressed = () => aloudButtons().map((button) => button.getAttribute('aria-pressed'))

async function press(...indexes: number[]) {
  // The buttons are looked up before the first click, and the clock moves only after the last one.
  // So `press(0, 0)` starts and stops a reading while it still waits for its voice.
  for (const button of indexes.flatMap((index) => aloudButtons()[index] ?? [])) fireEvent.click(button)
  await act(() => vi.advanceTimersByTimeAsync(1_000))
}

test('one answer reads at a time, a stop is no failure, and leaving ends the speech', async () => {
  const { unmount } = render(['**One**', 'Two'].map((text) => <MessageActions key={text} text={text} />))
  await press(0, 0)
  expect(spoken).toEqual([])

  await press(0)
  await press(1)
  expect(spoken.map(({ text }) => text)).toEqual(['One', 'Two'])
  expect(pressed()).toEqual(['false', 'true'])
  expect(screen.queryAllByText(CHAT_COPY.readAloudFailed)).toEqual([])

  // No stop was asked for here, so this code reaches the reader as a notice, in the second
  // answer's status only.
  act(() => speaking?.onerror?.({ error: 'synthesis-failed' }))
  expect(pressed()).toEqual(['false', 'false'])
  expect(screen.getAllByRole('status')[1]?.textContent).toBe(CHAT_COPY.readAloudFailed)

  await press(0)
  unmount()
  expect(speaking).toBeUndefined()
})

test('the buttons are one Tab stop, and the arrow keys move through them', () => {
  render(<MessageActions text="One" />)
  // Copy is the first button, so going left wraps round to the last one.
  fireEvent.keyDown(screen.getByRole('button', { name: 'Copy' }), { key: 'ArrowLeft' })
  const slack = screen.getByRole('button', { name: 'Send to Slack' })
  expect(document.activeElement).toBe(slack)
  expect(screen.getAllByRole('button').filter(({ tabIndex }) => tabIndex === 0)).toEqual([slack])
})

test.each([
  ['# Title\n> Quote\n- One\n2) Two', 'Title\nQuote\nOne\nTwo'],
  ['```ts\nlet snake_case\n```', 'let snake_case'],
  ['**Bold**, _slanted_, ~~gone~~ `code` ![a](b) [c](d)', 'Bold, slanted, gone code a c'],
  ['| A | B |\n| --- | :---: |\n| 1 | 2 |', 'A B \n\n 1 2'],
  ['One\n\n---\n\nTwo', 'One\n\nTwo'],
])('the spoken form of %j', (markdown, text) => {
  expect(spokenText(markdown)).toBe(text)
})

// By score, Samantha gets 10, Zira about 10.7, an unknown name 20 and Fred 30, and the lowest
// wins. "Zoe (Premium)" gets 0 for its mark.
test.each([
  [['Fred', 'Unknown', 'Microsoft Zira - English (United States)', 'Zoe (Premium)'], 'Zoe (Premium)'],
  [['Fred', 'Unknown', 'Microsoft Zira - English (United States)', 'Samantha'], 'Samantha'],
  [['Fred', 'Unknown'], 'Unknown'],
  [['Bad News'], undefined],
])('of the voices %j the best is %s', (names, best) => {
  // The German voice is premium too, but it must lose even when no English voice can be used.
  const voices = [{ name: 'Anna (Premium)', lang: 'de-DE' }, ...names.map((name) => ({ name, lang: 'en-US' }))]
  expect(pickVoice(voices)?.name).toBe(best)
})
