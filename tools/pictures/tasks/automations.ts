/*
 * Brings the app to the states of its automations pages that are to be pictured, one entry per
 * picture. Each entry opens the automations of the same list first, and all but the plain list go
 * on to a tab, a move menu or a dialog. Those end by waiting for an element of the wanted state,
 * because a click resolves before the app has to have drawn its answer.
 */
import type { Page } from 'playwright-core'
import { button } from '../../../tests/journeys/controls'
import { openAutomations } from '../../../tests/journeys/tasks/automations'
import type { Picture } from '../picture'

const openRule = async (page: Page, name: string) => {
  await openAutomations(page, 'Harbour Hall', 'Main hall')
  await button(page, `Edit automation ${name}`).click()
  // The dialog is titled by place, not by rule, so only the button's name above decides which rule
  // is shown.
  await page.getByRole('dialog', { name: 'Edit automation in Main hall' }).waitFor()
}

export const PICTURES: readonly Picture[] = [
  { name: 'automations-list', show: (page) => openAutomations(page, 'Harbour Hall', 'Main hall') },
  {
    name: 'automations-activity',
    async show(page) {
      await openAutomations(page, 'Harbour Hall', 'Main hall')
      await page.getByRole('tab', { name: 'Activity' }).click()
      await page.getByText('The latest runs').waitFor()
    },
  },
  {
    name: 'automations-move',
    async show(page) {
      await openAutomations(page, 'Harbour Hall', 'Main hall')
      await button(page, 'Change location for Monday check').click()
      await page.getByRole('radiogroup', { name: 'Move destination' }).waitFor()
    },
  },
  { name: 'automations-rule', show: (page) => openRule(page, 'Echo reports') },
  { name: 'automations-schedule', show: (page) => openRule(page, 'Monday check') },
  {
    name: 'automations-new-narrow',
    async show(page) {
      // Set before the page opens, so that everything is laid out at the narrow size from the
      // start.
      await page.setViewportSize({ width: 960, height: 640 })
      await openAutomations(page, 'Harbour Hall', 'Main hall')
      await button(page, 'New automation').click()
      await button(page, 'Trigger').click()
      await page.getByRole('dialog', { name: 'Trigger options' }).waitFor()
    },
  },
]
