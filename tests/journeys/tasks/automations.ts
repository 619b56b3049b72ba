import type { Page } from 'playwright-core'
import { button } from '../controls'
import { openTasks } from './spaces-tree'

/** Opens the automations of the last of these places, and waits for its rules. */
export async function openAutomations(page: Page, ...places: string[]) {
  await openTasks(page, ...places)
  await button(page, 'Automate').click()
  await page.locator('[data-rule-row]').first().waitFor()
}
