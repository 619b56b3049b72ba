/*
 * Times verifying facts and typing into one, with 30 pending facts and with 1,000. Each length
 * gets its own app, since the count is handed to the platform at launch. Within a run the
 * verifications come first, and then one of the remaining facts is opened for editing. The two
 * page scripts return lists of times, which measureWith reduces to medians.
 */
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { openPane } from '../../../tests/journeys/panes/open-pane'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { type Figure, median } from '../figure'
import { WORK_OF } from '../work-of'

const MANY = 1_000
const FEW = 30

/** Reviewing and typing in the agents' memory, with a long queue of facts against a short one. */
export async function measure(): Promise<Figure[]> {
  const few = await measureWith(FEW)
  const many = await measureWith(MANY)
  // Accepts just the names measureWith returns, so a misspelt one fails to compile.
  const figure = (name: string, of: keyof typeof few): Figure => ({
    name: `${name}, ${MANY} pending`,
    unit: 'ms',
    value: many[of],
    baseline: { name: `${FEW} pending`, value: few[of] },
  })
  return [figure('Verifying a fact', 'verifyMs'), figure('A keystroke in a fact', 'keystrokeMs')]
}

async function measureWith(learnings: number) {
  const { page, platform, stop } = await launchWithPlatform({ platform: { learnings }, app: { reducedMotion: true } })
  try {
    await signInAsMaren(page, platform)
    await openPane(page, 'Agent memory')
    await page.getByText('Harbour Hall’s board meets').waitFor()
    // Clicks the first button in the list 15 times, looking it up anew in each round. The shorter
    // queue has to be long enough for that and still leave a fact to edit: 30 facts leave at least
    // 15.
    const verifications: number[] = await page.evaluate(VERIFY_FACTS)
    await page.getByRole('button', { name: 'Edit', exact: true }).first().press('Enter')
    // The script that follows inserts its letters wherever the focus is, so the box has to be
    // there first.
    await page.getByRole('textbox', { name: 'Fact', exact: true }).waitFor()
    const keystrokes: number[] = await page.evaluate(TYPE_IN_FACT)
    return { verifyMs: median(verifications), keystrokeMs: median(keystrokes) }
  } finally {
    await stop()
  }
}

/** Verifies the first fact, over and over. The pause lets each answer arrive outside the next measurement. */
const VERIFY_FACTS = `(async () => {
  const workOf = ${WORK_OF}
  const times = []
  for (let round = 0; round < 15; round++) {
    const verify = document.querySelector('[data-testid=cortex-memory-pane] li button')
    times.push(await workOf(() => verify.click()))
    await new Promise((resolve) => setTimeout(resolve, 150))
  }
  return times
})()`

const TYPE_IN_FACT = `(async () => {
  const workOf = ${WORK_OF}
  const times = []
  for (const letter of ' Ask the caretaker for the key first.') {
    times.push(await workOf(() => document.execCommand('insertText', false, letter)))
  }
  return times
})()`
