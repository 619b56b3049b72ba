/*
 * Takes a person out of a workspace while the app is closed, then starts it twice: once to see the
 * notice and choose another workspace, once to see that the choice was kept.
 */
import { expect, test } from 'vitest'
import { goToArea } from '../chat/chat-screen'
import { signedInApp } from '../signed-in-app'

test('somebody removed from their workspace is told, and nothing of another one shows until they choose it', async () => {
  const { app, platform, relaunch } = await signedInApp()
  await app.quit()
  const { company } = platform
  const { membershipsOf, workspaces } = company
  // `membershipsOf` was taken out of `company` beforehand, so this calls the original even after
  // `Object.assign` has put the filtered version in its place.
  const remaining: typeof membershipsOf = (person) =>
    membershipsOf(person).filter(({ workspace }) => workspace.id !== workspaces.tidewell.id)
  Object.assign(company, { membershipsOf: remaining })

  const { page } = await relaunch()
  await page.getByText('“Tidewell Acoustics” was closed').first().waitFor()
  await goToArea(page, 'Tasks')
  await page.getByRole('button', { name: 'Quiet Schools' }).filter({ visible: true }).click()
  await page.getByRole('button', { name: 'Choose a workspace' }).waitFor({ state: 'detached' })
  const { page: later } = await relaunch()
  await later.getByText('Quiet Schools').first().waitFor()
  expect(await later.getByText('Tidewell Acoustics').count()).toBe(0)
})
