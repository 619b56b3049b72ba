import { automationStore } from '../../../stand_in/platform/tasks/automations/automation-store'
import { button } from '../../../tests/journeys/controls'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { openAutomations } from '../../../tests/journeys/tasks/automations'
import { type Figure, median } from '../figure'
import { TYPE_LETTERS } from '../type-letters'

const RULE = 'Monday check'

/** A key press in the name of a rule with 40 actions, and of one with a single action. */
export async function measure(): Promise<Figure[]> {
  const baseline = { name: 'with one', value: await keyPressMs(1) }
  const value = await keyPressMs(40)
  return [{ name: 'A key press in a rule with 40 actions, painted', unit: 'ms', value, baseline }]
}

async function keyPressMs(actions: number): Promise<number> {
  const { page, platform, stop } = await launchWithPlatform()
  try {
    const rule = automationStore(platform).rules.find(({ name }) => name === RULE)
    const action = { key: 'add_comment', params: { comment: 'The hall is quiet.' } }
    // Swapped before the editor opens, so that it starts with the full number of actions. The
    // entries are all the same `action` object, so changing one would change all 40.
    if (rule)
      rule.recipe = { trigger: { key: 'comment_added' }, actions: Array.from({ length: actions }, () => action) }
    await signInAsMaren(page, platform)
    await openAutomations(page, 'Harbour Hall', 'Main hall')
    await button(page, `Edit automation ${RULE}`).click()
    await page.getByRole('textbox', { name: 'Name', exact: true }).focus()
    return median(await page.evaluate<number[]>(TYPE_LETTERS))
  } finally {
    await stop()
  }
}
