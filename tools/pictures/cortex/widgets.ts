/*
 * Pictures widgets inside a document: being used, being made and with their code open. The second
 * picture also steers the platform through runCommand, so that making a widget ends at the link to
 * billing.
 */
import { runCommand } from '../../../stand_in/platform/commands'
import { editDocument } from '../../../tests/journeys/editor/edit-document'
import {
  chooseFromWidgetMenu,
  openSurveyWeek,
  SURVEY_WEEK,
  widgetTitled,
} from '../../../tests/journeys/widgets/survey-week'
import type { Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
  {
    name: 'widgets-read',
    async show(page) {
      await page.setViewportSize({ width: 1400, height: 1000 })
      await openSurveyWeek(page)
      await widgetTitled(page, 'Packing list').getByText('2 of 5').click()
      await widgetTitled(page, 'Agent activity').locator('#total').click()
    },
  },
  {
    name: 'widgets-making',
    async show(page, _app, platform) {
      await page.setViewportSize({ width: 1400, height: 1400 })
      // Must come before Generate is pressed, or the request would be answered in the ordinary way
      // and the link to billing wouldn't appear.
      runCommand('answers no-credits', platform)
      await editDocument(page, { ...SURVEY_WEEK, title: 'Sabine calculator' })
      // Each line break is typed as Enter: the first leaves the current line, the second confirms
      // the command.
      await page.keyboard.type('\n/output\n')
      await page.getByRole('radio').first().click()
      await page.getByText('It overestimates').click()
      // The click put the caret somewhere within the text. From the end of the line, the next
      // Enter can't split it.
      await page.keyboard.press('End')
      await page.keyboard.type('\n/widget\n')
      // The field is found by its focus alone, so nothing may take the focus between the command
      // and this line.
      await page.locator('textarea:focus').fill('A chart of what the agents did this week')
      await page.getByRole('button', { name: 'Generate' }).click()
      await page.getByRole('link', { name: 'Open Billing' }).waitFor()
      await page.getByRole('button', { name: 'Widget options' }).click()
    },
  },
  {
    name: 'widgets-code',
    async show(page) {
      await editDocument(page, SURVEY_WEEK)
      await chooseFromWidgetMenu(page, 'Open code')
      await page.getByRole('tab', { name: 'JavaScript' }).click()
    },
  },
]
