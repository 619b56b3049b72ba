/*
 * Measures two things in a call with 5,000 transcript lines: how soon the video plays after a
 * click on a line's time, and how long a key press in the search takes until its matches are laid
 * out. Both run as scripts inside the page, and each is timed beside a bare counterpart: a second
 * video element with the same source, and a plain filter over the same texts. Medians of both
 * sides make the figures.
 */
import { openCall } from '../../../tests/journeys/calls/open-call'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, median } from '../figure'

/**
 * The key press script looks the call up by this title as well. It is pasted between single quotes
 * there, so it must not contain one.
 */
const CALL = 'Measurement review'
const LINES = 5_000
/**
 * Entered one character longer each time, from `t` to the whole phrase, so its 12 characters give
 * 12 samples. The bare search compares it with lower-cased text, so it must be lower case itself.
 */
const TYPED = 'the blankets'

/** Searching a long transcript, and playing from one of its lines. */
export async function measure(): Promise<Figure[]> {
  const { page, platform, stop } = await launchWithPlatform({ platform: { transcriptLines: LINES } })
  try {
    await signInAsMaren(page, platform)
    await openCall(page, CALL)
    // The bare element copies this `src`, so a video without one isn't enough.
    await page.locator('video[src]').waitFor()
    // Ten pairs, from the lines at positions 2 to 11. For a line that starts at 12,000 ms, the
    // bare element starts at 13 s. A time ends with the `playing` event, and the element then
    // pauses and rests for 100 ms.
    const plays = await page.evaluate<{ line: number; bare: number }[]>(PLAYS)
    await page.getByRole('button', { name: 'Search the transcript' }).click()
    // Needs the search field that the click above opens. The script sets the value with the
    // prototype's own setter and then sends an `input` event, since React overlooks a value set on
    // the element directly. Reading the body's rectangle forces the layout, so that it falls
    // within the time.
    const keyPresses = await page.evaluate<{ shown: number; bare: number }[]>(KEY_PRESSES)
    // Scales to 1,000 lines: a median of 10 ms over 5,000 lines becomes 2 ms.
    const perThousand = (times: readonly number[]) => (median(times) * 1_000) / LINES
    return [
      {
        name: "Click on a line's time to playing",
        unit: 'ms',
        value: median(plays.map(({ line }) => line)),
        baseline: { name: 'the bare media element', value: median(plays.map(({ bare }) => bare)) },
      },
      {
        name: 'A key press, per 1,000 lines',
        unit: 'ms',
        value: perThousand(keyPresses.map(({ shown }) => shown)),
        baseline: { name: 'the bare text search', value: perThousand(keyPresses.map(({ bare }) => bare)) },
      },
    ]
  } finally {
    await stop()
  }
}

/** Both elements play the same link, alternately and never twice from the same position. */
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
      line: await timeOf(shown, () => line.querySelector('button').click()),
      bare: await timeOf(bare, () => {
        bare.currentTime = line.dataset.startMs / 1000 + 1
        bare.play()
      }),
    })
  }
  bare.remove()
  return times
})()`

/** From a key press to the laid-out matches, against a plain search of the same texts. */
const KEY_PRESSES = `(async () => {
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
