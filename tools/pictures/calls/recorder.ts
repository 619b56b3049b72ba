/*
 * Pictures the recorder's offers, panel, live call and check-in, against simulated calls. The
 * settings spread into an entry decide which call the recorder meets; show then clicks its way to
 * the state and waits for a sign that it is there. Where the list of calls is in view, listLoaded
 * keeps a half-filled list out of the picture.
 */
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { button } from '../../../tests/journeys/controls'
import { NO_CALL, simulatedCalls } from '../../../tests/journeys/recorder/simulated-calls'
import { signInAs } from '../../../tests/journeys/sign-in-as'
import type { Picture } from '../picture'
import { listLoaded } from './library'

/**
 * Shared by the two offer pictures, which differ in that the second has the recordings path
 * refused with a 404.
 */
const OFFERED = simulatedCalls({ UNSCHEDULED: '1' })

export const PICTURES: readonly Picture[] = [
  {
    name: 'recorder-notices',
    signedOut: true,
    async show(page) {
      // Replacing the address neither loads anything nor fires a hashchange event, so the reload
      // is needed to start the app at the gallery.
      await page.evaluate(() => history.replaceState(null, '', '#gallery/recorder'))
      await page.reload()
      await page.getByRole('heading', { name: 'The recorder' }).waitFor()
    },
  },
  {
    name: 'recorder-offer',
    ...OFFERED,
    async show(page) {
      await button(page, 'Not now').waitFor()
      await listLoaded(page)
    },
  },
  {
    name: 'recorder-by-hand-offer',
    ...OFFERED,
    prepare: ({ faults }) =>
      faults.add({ kind: 'refuse', status: 404, code: 'not_found', path: '/api/desktop/recordings' }),
    async show(page) {
      await button(page, 'Record').click()
      // The page has such a button, too.
      await page.getByRole('region', { name: 'Call recording' }).getByRole('button', { name: 'Record by hand' }).click()
      await listLoaded(page)
    },
  },
  {
    name: 'recorder-workspaces',
    signedOut: true,
    ...simulatedCalls(),
    async show(page) {
      // The entry starts signed out, so that signing in as maren, and the choice of workspace it
      // leads to, happen within the picture's own steps.
      await signInAs(page, PEOPLE.maren)
      await page.getByRole('region', { name: 'Call recording' }).getByRole('button', { name: 'Tidewell' }).waitFor()
    },
  },
  {
    name: 'recorder-panel',
    ...simulatedCalls(NO_CALL),
    async show(page) {
      // The list is awaited before the click, so it is complete behind the panel.
      await listLoaded(page)
      await button(page, 'Record by hand').click()
    },
  },
  {
    name: 'recorder-live-line',
    ...simulatedCalls(),
    async show(page) {
      await page.getByRole('article').filter({ hasText: 'reflector review' }).waitFor()
      await listLoaded(page)
    },
  },
  {
    name: 'recorder-live',
    ...simulatedCalls(),
    async show(page) {
      await button(page, /^Open live call/).click()
      await page.getByRole('log').getByText('The hall is empty').waitFor()
    },
  },
  {
    name: 'recorder-check-in',
    ...simulatedCalls({ ...NO_CALL, CHECK_IN_SECONDS: '8' }),
    async show(page, app) {
      // The small window is set before recording starts, so the later steps are laid out in it
      // from the beginning.
      await app.press('resizeWindow', 960, 600)
      await button(page, 'Record by hand').click()
      await button(page, 'Start').click()
      await button(page, /^Open live call/).click()
      // CHECK_IN_SECONDS is 8 here, so the question comes up soon after the start, and this wait
      // has to outlast those seconds.
      await button(page, 'Keep recording').waitFor()
    },
  },
]
