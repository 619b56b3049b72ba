/*
 * Checks that taking a colleague's newer version keeps the caret in the line where the person was
 * writing, once for a brief and once for a document. In both tests the colleague's edit reaches
 * the platform while the editor holds the older text, so the typing that follows runs into a
 * conflict, which `takeNewer` resolves.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { runCommand } from '../../../stand_in/platform/commands'
import { editBrief, textOf } from '../../../stand_in/platform/tasks/briefs/brief-store'
import { button, press } from '../controls'
import { storedDocument } from '../documents/open-document'
import { editDocument, HANDBOOK } from '../editor/edit-document'
import { signedInApp } from '../signed-in-app'
import { openBrief, storedBrief, typeAtEnd } from './open-brief'

const SLOW = { kind: 'slow', ms: 500 } as const

async function takeNewer(page: Page) {
  await button(page, 'Use the newer one').click()
  await button(page, 'Delete my version').click()
  await page.keyboard.type(' Then')
  await press(page, 'Control+s')
  // Eighteen characters at 50 ms each take about 900 ms, longer than the 500 ms delay of `SLOW`,
  // so the save's answer arrives in mid-sentence and must not disturb the typing.
  await page.keyboard.type(' the client signs.', { delay: 50 })
}

test('whoever takes the newer version of a brief writes on in the line where they were', async () => {
  const { page, platform } = await signedInApp()
  const brief = storedBrief(platform, 'Main hall')
  const before = textOf(brief)
  await openBrief(page, 'Harbour Hall', 'Main hall')
  editBrief(platform, brief, 'Priya', `Hers.\n\n${before}\n\nHers, too.`)
  await typeAtEnd(page, ' Mine.')
  platform.faults.add(SLOW)
  await takeNewer(page)
  // " Mine." is gone, and the new words follow the old text although "Hers." has pushed that line
  // down. A caret restored by its old offset would land too early.
  await expect.poll(() => textOf(brief)).toBe(`Hers.\n\n${before} Then the client signs.\n\nHers, too.`)
})

test('whoever takes the newer version of a document does so, too', async () => {
  const { page, platform } = await signedInApp()
  const document = storedDocument(platform, HANDBOOK.slug)
  const before = document.markdown
  await editDocument(page)
  runCommand(`colleague-edits ${HANDBOOK.slug}`, platform)
  // The command adds its text at the end, so everything beyond the old length is the colleague's.
  const hers = document.markdown.slice(before.length)
  await page.keyboard.type(' Mine.')
  platform.faults.add(SLOW)
  await takeNewer(page)
  await expect.poll(() => document.markdown).toBe(`${before} Then the client signs.${hers}`)
})
