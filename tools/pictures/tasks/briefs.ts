/*
 * Pictures a brief with an agent's marks, in comparison with a version, and in conflict with a
 * colleague's edit, plus two gallery pages.
 */
import { runCommand } from '../../../stand_in/platform/commands'
import { briefEditor, openBrief, openVersion, typeAtEnd } from '../../../tests/journeys/briefs/open-brief'
import { galleryPicture, type Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
  {
    name: 'brief-marks',
    async show(page) {
      await openBrief(page, 'Projects')
      // The tooltip belongs to the hover, so the pointer has to stay on the mark until the picture
      // is taken.
      await briefEditor(page).locator('.agent-maintained').first().hover()
      await page.getByRole('tooltip', { name: /^Agent edit by/ }).waitFor()
    },
  },
  {
    name: 'brief-compare',
    async show(page) {
      await openBrief(page, 'Projects')
      const drawer = await openVersion(page, 5)
      await drawer.getByRole('button', { name: 'Compare with current' }).click()
      await drawer.getByRole('list').waitFor()
    },
  },
  {
    name: 'brief-conflict',
    async show(page, _app, platform) {
      await openBrief(page, 'Harbour Hall', 'Main hall')
      // The colleague's edit comes after the brief is open and before the typing. Run earlier, it
      // would already be in the text that opens, and nothing would conflict.
      runCommand('colleague-edits-brief Main hall', platform)
      await typeAtEnd(page, ' The organ builder agrees.')
      await page.getByRole('button', { name: 'Keep mine' }).waitFor()
    },
  },
  galleryPicture('gallery-briefs', 'briefs', [], 'Check again', { width: 1280, height: 1300 }),
  galleryPicture('gallery-runs', 'runs', [], 'Check again', { width: 1280, height: 1300 }),
]
