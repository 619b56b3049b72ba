/*
 * Takes briefs through their whole life: writing, renaming, a colleague's edit in between, a
 * restored version, and a first text that outlives failed saves and a restart. The tests type in
 * the editor and then read the platform's stored brief, polling where a save runs in the
 * background. In the first test each step builds on the text left by the one before, so the
 * expected strings grow with it.
 */
import { expect, test } from 'vitest'
import { runCommand } from '../../../stand_in/platform/commands'
import { textOf } from '../../../stand_in/platform/tasks/briefs/brief-store'
import { lookAtSearch } from '../controls'
import { expectAccessible } from '../expect-accessible'
import { signedInApp } from '../signed-in-app'
import { briefEditor, openBrief, openVersion, showTab, storedBrief, typeAtEnd } from './open-brief'

const PRIYAS_LINE = 'Priya checked this and added a line.'

// `markCount` is how many `.agent-maintained` elements the editor must show after the restore, so
// a restore that flattens them to plain text fails for Projects.
test.each([
  { name: 'Projects', path: ['Projects'], markCount: 3 },
  { name: 'Main hall', path: ['Harbour Hall', 'Main hall'], markCount: 0 },
])('the brief of $name is written, renamed, met by a colleague, and restored', async ({ name, path, markCount }) => {
  const { page, platform } = await signedInApp()
  const stored = storedBrief(platform, name)
  const seeded = textOf(stored)
  const editor = briefEditor(page)
  const button = (label: string) => page.getByRole('button', { name: label, exact: true })
  await openBrief(page, ...path)
  await expectAccessible(page)

  await typeAtEnd(page, ' Alpha.')
  // Leaving the tab at once, without waiting for the save, shows that fresh text isn't lost when
  // the editor goes away.
  await showTab(page, 'List')
  await showTab(page, 'Brief')
  await editor.getByText('Alpha.').waitFor()
  await expect.poll(() => textOf(stored)).toBe(`${seeded} Alpha.`)

  // The title's new version includes the colleague's line, and must not become the base of the next save.
  runCommand(`colleague-edits-brief ${name}`, platform)
  await button(stored.title ?? '').click()
  // The title is typed in two halves around `lookAtSearch`, and the second half goes in without a
  // click, so the field must still have its text, focus and caret.
  await page.getByRole('textbox', { name: 'Brief title' }).fill('Why we ')
  await lookAtSearch(page)
  await page.keyboard.type('are here')
  await page.keyboard.press('Enter')
  await button('Why we are here').and(page.locator(':focus')).waitFor()
  await typeAtEnd(page, ' Beta.')
  await page.getByText('Your changes aren’t being saved').waitFor()
  // The unsaved " Beta." must not have overwritten the colleague's line, which stays stored until
  // the person decides.
  expect(textOf(stored)).toContain(PRIYAS_LINE)
  expect(await page.getByTestId('brief-conflict-banner').isVisible()).toBe(false)
  await button('Keep mine').click()
  await page.getByText(/^Edited (just now|\d+[sm] ago)/).waitFor()
  // Keeping one's own version replaces the whole text, so the colleague's line is gone from the
  // current brief and remains in the history alone.
  expect(textOf(stored)).toBe(`${seeded} Alpha. Beta.`)

  // Index 1 is the second entry in the list: the version with the colleague's line, which "Keep
  // mine" has just displaced.
  const drawer = await openVersion(page, 1)
  await button('Compare with current').click()
  await drawer
    .getByRole('listitem')
    .filter({ hasText: `Added: ${PRIYAS_LINE}` })
    .waitFor()
  await expectAccessible(page)
  await button('Restore this version').click()
  await button('Restore').click()
  await page.getByText('Version restored.').waitFor()
  await drawer.getByRole('button', { name: 'Close' }).click()
  await drawer.waitFor({ state: 'hidden' })
  expect(await editor.locator('.agent-maintained').count()).toBe(markCount)

  await typeAtEnd(page, ' Gamma.')
  // The restored text ends with the colleague's line, so " Gamma." follows that, and " Beta." is
  // gone with the version that held it.
  await expect.poll(() => textOf(stored)).toBe(`${seeded} Alpha.\n\n${PRIYAS_LINE} Gamma.`)
  expect(stored.title).toBe('Why we are here')
})

test('a first text survives a refusal, a lost connection and a killed app', async () => {
  const { page, platform, relaunch } = await signedInApp()
  const stored = storedBrief(platform, 'Tenders')
  // Spread into both faults, this limits them to saving; the brief can still be loaded.
  const save = { method: 'PUT', path: '/api/desktop/tasks' } as const
  await openBrief(page, 'Tenders')
  await page.getByText('Not saved yet').waitFor()

  platform.faults.add({ kind: 'refuse', status: 500, code: 'broken', ...save })
  await typeAtEnd(page, 'Bid only where we can win.')
  await page.getByText("Couldn't save the brief. Vemra had a problem on its side.").first().waitFor()
  platform.faults.clear()
  // A refusal is a clear no, whereas a dropped connection leaves open whether the save arrived,
  // hence the different message.
  platform.faults.add({ kind: 'drop', ...save })
  await page.getByRole('button', { name: 'Try again' }).click()
  await page.getByText('Your changes may or may not have been saved.').first().waitFor()
  const keptText = () => page.evaluate(async () => (await vemra.tasks.keptBriefs())[0]?.text?.content)
  // The relaunch has to wait for this: ended any earlier, the app might not have put the text
  // aside yet.
  await expect.poll(keptText).toBe('Bid only where we can win.')

  const restarted = (await relaunch()).page
  await openBrief(restarted, 'Tenders')
  await briefEditor(restarted).getByText('Bid only where we can win.').waitFor()
  // Cleared only after the text has shown up again, so it must have come from the app's own copy
  // and not from a save that got through.
  platform.faults.clear()
  await typeAtEnd(restarted, ' Then win.')
  await expect.poll(() => textOf(stored)).toBe('Bid only where we can win. Then win.')
})
