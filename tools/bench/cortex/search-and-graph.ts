/*
 * Starts the app once with 150 documents and once with 5,000, and times the same two actions in
 * both: typing in the search field and moving the pointer onto a node of the graph. The work in
 * the page is done by script strings, with WORK_OF pasted into their text because code in the page
 * cannot reach this module's imports. Within a launch the order matters: the search field is
 * measured before the graph is shown.
 */
import { openCortex, showGraph } from '../../../tests/journeys/cortex/open-cortex'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, median } from '../figure'
import { WORK_OF } from '../work-of'

const MANY = 5_000
const FEW = 150

/** A keystroke in the search field and a hover in the graph, in a large knowledge base against the usual one. */
export async function measure(): Promise<Figure[]> {
  const few = await measureWith(FEW)
  const many = await measureWith(MANY)
  // The same key is read from both results, so a figure sets like against like.
  const figure = (name: string, of: keyof typeof few): Figure => ({
    name: `${name}, ${MANY} documents`,
    unit: 'ms',
    value: many[of],
    baseline: { name: `${FEW} documents`, value: few[of] },
  })
  return [figure('A keystroke in the search', 'keystrokeMs'), figure('A hover in the graph', 'hoverMs')]
}

async function measureWith(documents: number) {
  const { page, platform, stop } = await launchWithPlatform({ platform: { documents }, app: { reducedMotion: true } })
  try {
    await signInAsMaren(page, platform)
    await openCortex(page)
    // Ten rounds of the nine prefixes of "noise log" give 90 times. Emptying the field between
    // rounds is not timed.
    const keystrokes: number[] = await page.evaluate(TYPE_IN_SEARCH)
    await showGraph(page)
    // A move counts only if the canvas has the pointer cursor afterwards. The leave event then
    // puts the pointer back on the background, so the next hit is again an entry. Step 1 lands at
    // 61.8% of the width and 61.4% of the height; the sweep ends at 60 hits or 600 steps.
    const hovers: number[] = await page.evaluate(HOVER_OVER_GRAPH)
    return { keystrokeMs: median(keystrokes), hoverMs: median(hovers) }
  } finally {
    await stop()
  }
}

/** Types two words that match nearly all of the added documents, over and over. */
const TYPE_IN_SEARCH = `(async () => {
  const workOf = ${WORK_OF}
  const field = document.querySelector('input[type=search]')
  const setValue = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value').set
  const type = (text) => {
    setValue.call(field, text)
    field.dispatchEvent(new Event('input', { bubbles: true }))
  }
  const times = []
  for (let round = 0; round < 10; round++) {
    for (let length = 1; length <= 9; length++) times.push(await workOf(() => type('noise log'.slice(0, length))))
    type('')
  }
  return times
})()`

/** Sweeps the canvas, and counts each move from the background onto a node. */
const HOVER_OVER_GRAPH = `(async () => {
  const workOf = ${WORK_OF}
  const canvas = document.querySelector('canvas + canvas')
  const { left, top, width, height } = canvas.getBoundingClientRect()
  const send = (type, at) => canvas.dispatchEvent(new PointerEvent(type, { ...at, isPrimary: true }))
  const times = []
  for (let step = 0; step < 600 && times.length < 60; step++) {
    const at = { clientX: left + ((step * 0.618) % 1) * width, clientY: top + (0.2 + ((step * 0.414) % 0.6)) * height }
    const ms = await workOf(() => send('pointermove', at))
    if (!canvas.classList.contains('cursor-pointer')) continue
    times.push(ms)
    await workOf(() => send('pointerleave'))
  }
  return times
})()`
