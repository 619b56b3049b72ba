/*
 * Times two things a reader does with a recorded call: clicking a transcript line to play from it,
 * and typing in the transcript search. `measureRecording` starts a platform with a long
 * transcript, opens the call in the app and evaluates two scripts in the page, PLAYS and then
 * LETTERS. Each script times the app and a bare equivalent in the same loop, so both meet the same
 * conditions. The medians of the two become a figure and its baseline.
 */
import { startPlatform } from '../../stand_in/platform/start-platform'
import { openCall } from '../../tests/journeys/calls/open-call'
import { launchApp } from '../../tests/journeys/launch-app'
import { signInAsMaren } from '../../tests/journeys/sign-in-as'
import { type Figure, median } from './figure'

const CALL = 'Measurement review'
/**
 * Sets the length of the transcript and also divides the search times, so the figure per 1,000
 * lines stays right when this changes.
 */
const LINES = 5_000
/**
 * LETTERS searches for each beginning of this text, from "t" up to the whole, which gives twelve
 * measurements.
 */
const TYPED = 'the blankets'

/** Reading along with a call: a search in a long transcript, and a click on one of its lines. */
export async function measureRecording(): Promise<Figure[]> {
  const platform = await startPlatform({ transcriptLines: LINES })
  const app = await launchApp({ env: platform.env })
  try {
    const { page } = app
    await signInAsMaren(page, platform)
    await openCall(page, CALL)
    // PLAYS copies the address of this video into its bare element, so the source has to be there
    // before the script runs.
    await page.locator('video[src]').waitFor()
    // Gives ten pairs, for the places 2 to 11. The bare element seeks to a second after the line's
    // start, so a line at 30,000 ms sends it to 31 s. It therefore doesn't begin where the click
    // did.
    const plays = await page.evaluate<{ line: number; bare: number }[]>(PLAYS)
    await page.getByRole('button', { name: 'Search the transcript' }).click()
    // The search field must be open by now, as the script looks it up once. It sets the value
    // through the prototype's setter, because React would otherwise take the input event for no
    // change. Reading the body's rectangle forces the layout, so that is part of the time.
    const letters = await page.evaluate<{ shown: number; bare: number }[]>(LETTERS)
    // A median of 10 ms over 5,000 lines becomes 2 ms per 1,000.
    const perThousand = (times: readonly number[]) => (median(times) * 1_000) / LINES
    return [
      {
        name: 'Click on a line to playing',
        unit: 'ms',
        measured: median(plays.map(({ line }) => line)),
        baseline: { name: 'the bare media element', measured: median(plays.map(({ bare }) => bare)) },
      },
      {
        name: 'A letter, per 1,000 lines',
        unit: 'ms',
        measured: perThousand(letters.map(({ shown }) => shown)),
        baseline: { name: 'the bare text search', measured: perThousand(letters.map(({ bare }) => bare)) },
      },
    ]
  } finally {
    // The app goes first, since it runs against the platform's environment and would otherwise
    // lose its server while still open.
    await app.stop()
    await platform.stop()
  }
}

/** Both elements play the same link, in turns and never twice from the same place. */
const PLAYS = `(async () => {
  const shown = document.querySelector('video[src]')
  const bare = Object.assign(document.createElement('video'), { src: shown.src, preload: 'metadata' })
  const until = (element, event) => new Promise((resolve) => element.addEventListener(event, resolve, { once: true }))
  const timeOf = async (element, start) => {
    const startedAt = performance.now()
    const playing = until(element, 'playing')
    start()
    await playing
    const time = performance.now() - startedAt
    element.pause()
    await new Promise((resolve) => setTimeout(resolve, 100))
    return time
  }
  document.body.append(bare)
  await until(bare, 'loadedmetadata')
  const times = []
  for (let place = 2; place < 12; place += 1) {
    const line = document.querySelector('li[data-position="' + place + '"]')
    times.push({
      line: await timeOf(shown, () => line.click()),
      bare: await timeOf(bare, () => {
        bare.currentTime = line.dataset.startMs / 1000 + 1
        bare.play()
      }),
    })
  }
  bare.remove()
  return times
})()`

/** From the letter to the lines in their places, against looking through the same texts. */
const LETTERS = `(async () => {
  const { page } = await vemra.calls.list()
  const { id } = page.result.items.find(({ title }) => title === '${CALL}')
  const { call } = await vemra.calls.get(id)
  const field = document.querySelector('input[type=search]')
  const { set } = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')
  const times = []
  for (let length = 1; length <= ${TYPED.length}; length += 1) {
    const typed = '${TYPED}'.slice(0, length)
    const bareAt = performance.now()
    call.dto.transcriptRows.filter(({ text }) => text.toLowerCase().includes(typed))
    const shownAt = performance.now()
    set.call(field, typed)
    field.dispatchEvent(new Event('input', { bubbles: true }))
    await null
    document.body.getBoundingClientRect()
    times.push({ bare: shownAt - bareAt, shown: performance.now() - shownAt })
    await new Promise(requestAnimationFrame)
  }
  return times
})()`
