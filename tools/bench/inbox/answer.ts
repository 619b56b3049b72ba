/*
 * Times typing into the inbox's answer box twice in the same app: first with the rows the list
 * opens with, then after loading the rest. The order matters, because the loaded rows stay in the
 * list. keystrokeMs opens the box and leaves it with Escape, so it can run again on the longer
 * list.
 */
import { openerOf, openInbox, QUESTION } from '../../../tests/journeys/inbox/open-inbox'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, median } from '../figure'
import { WORK_OF } from '../work-of'

const MANY = 500

/** A keystroke in the answer box with a long list behind it, against the list's first page. */
export async function measure(): Promise<Figure[]> {
  const { page, platform, stop } = await launchWithPlatform({
    platform: { inboxItems: MANY },
    app: { reducedMotion: true },
  })
  // A locator looks up its elements at each use, so this one can be made before sign-in and still
  // count the rows loaded later.
  const rows = page.getByRole('list', { name: 'Needs you' }).locator('> li')

  async function keystrokeMs() {
    await openerOf(page, QUESTION).click()
    await page.locator('textarea:focus').waitFor()
    const times: number[] = await page.evaluate(TYPE_AN_ANSWER)
    await page.keyboard.press('Escape')
    return median(times)
  }

  try {
    await signInAsMaren(page, platform)
    await openInbox(page)
    const baseline = { name: `${await rows.count()} rows`, value: await keystrokeMs() }
    for (let loaded = await rows.count(); loaded < MANY; loaded = await rows.count()) {
      await page.locator('[data-load-more]').click()
      // Places count from zero, so with 50 rows loaded this waits for the 51st, the first new one.
      // Without the wait, the next count could miss the rows on their way.
      await rows.nth(loaded).waitFor()
    }
    return [{ name: `A keystroke in the answer box, ${MANY} rows`, unit: 'ms', value: await keystrokeMs(), baseline }]
  } finally {
    await stop()
  }
}

/**
 * Calls the prototype's own setter, since a framework such as React puts one on the element and
 * would take the input event for no change. The text grows by one character each time: "B", "Bi",
 * "Bid".
 */
const TYPE_AN_ANSWER = `(async () => {
  const workOf = ${WORK_OF}
  const box = document.activeElement
  const setValue = Object.getOwnPropertyDescriptor(HTMLTextAreaElement.prototype, 'value').set
  const text = 'Bid for both lots, if Idris has time for the auditorium before the end of the month.'
  const times = []
  for (let length = 1; length <= text.length; length++) {
    times.push(await workOf(() => {
      setValue.call(box, text.slice(0, length))
      box.dispatchEvent(new Event('input', { bubbles: true }))
    }))
  }
  return times
})()`
