/*
 * Pictures of the home page: the agenda in its several shapes, the tags and the score dashboards.
 * `withAgenda` sets the app up for the morning, adds one long meeting that comes up on the page,
 * and hands over to the row's own steps once the list of calls has loaded too. The builders are
 * called while `PICTURES` is filled, above their definitions, which works because function
 * declarations are hoisted; as `const` arrows they would throw.
 */
import type { Page } from 'playwright-core'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { inTheMorning } from '../../../tests/journeys/calls/in-the-morning'
import type { RunningApp } from '../../../tests/journeys/launch-app'
import { addMeeting, inMinutes } from '../../../tests/journeys/meetings/add-meeting'
import { signInAs } from '../../../tests/journeys/sign-in-as'
import type { Picture } from '../picture'
import { listLoaded } from './library'

const { maren, idris, lucia, samuel } = PEOPLE
const OVERLAPPING = {
  title: 'Ostrava Conservatory: rehearsal rooms, second round of measurements, and the spring budget',
  minutes: 75,
  platform: 'teams',
  team: [maren, idris, lucia],
}

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click()

export const PICTURES: readonly Picture[] = [
  withAgenda('agenda-upcoming', (page) => press(page, /^Upcoming/)),
  withAgenda('agenda-strip', (page) => press(page, 'Minimize the agenda')),
  withAgenda('agenda-day', (page) => press(page, 'Show the full day')),
  withAgenda('agenda-small-window', async (page, app) => {
    await app.press('resizeWindow', 960, 600)
    // The resize may reach the page a little later, and the picture must not come before it.
    await page.waitForFunction(() => innerWidth === 960)
  }),
  {
    name: 'agenda-without-calendar',
    signedOut: true,
    async show(page) {
      // Signs in here because the picture run would otherwise sign in as Maren.
      await signInAs(page, samuel)
      await page.getByText('Connect your calendar').waitFor()
      await listLoaded(page)
    },
  },
  withAgenda('send-notetaker', async (page) => {
    await press(page, 'Send notetaker')
    // The same link as that of the meeting added by `withAgenda`, which is how it is found in the
    // calendar.
    await page.getByRole('textbox', { name: 'Meeting link' }).fill('https://zoom.us/j/8123456789')
    await page.getByText('In your calendar').waitFor()
  }),
  { name: 'call-tags', show: showTags },
  {
    name: 'call-tags-form',
    async show(page) {
      await showTags(page)
      await press(page, 'New tag')
      await page.getByRole('textbox', { name: 'Name' }).fill('Rooms that are measured while the orchestra plays')
      await press(page, 'Create tag')
    },
  },
  dashboard('scores-board', /^Client calls/),
  dashboard('scores-week', /^Team standups/),
]

function withAgenda(name: string, show: (page: Page, app: RunningApp) => Promise<void>): Picture {
  return {
    name,
    ...inTheMorning(),
    async show(page, app, platform) {
      await page.getByRole('list', { name: 'Next meetings' }).waitFor()
      const meetingUrl = 'https://zoom.us/j/8123456789'
      // Counted from now, not from the module's load. At 75 minutes long, the meeting ends 175
      // minutes from now.
      await addMeeting(app, platform, { ...OVERLAPPING, meetingUrl, startsAt: inMinutes(100) })
      await page.getByText(OVERLAPPING.title).waitFor()
      await listLoaded(page)
      await show(page, app)
    },
  }
}

async function showTags(page: Page) {
  await page.getByRole('tab', { name: /^Tags/ }).click()
  await page.getByRole('region', { name: 'Older calls' }).waitFor()
  await page.getByRole('table', { name: 'Tags' }).waitFor()
}

function dashboard(name: string, view: RegExp): Picture {
  return {
    name,
    async show(page) {
      await press(page, view)
      await page.getByRole('list', { name: 'Figures' }).waitFor()
    },
  }
}
