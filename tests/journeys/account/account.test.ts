/*
 * Walks one account through sign-in, workspace choice and sign-out by calling `vemra` inside the
 * page instead of clicking, and compares the answers with what lies in the user data folder.
 */
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { LOCAL_PASSWORD, PEOPLE } from '../../../stand_in/platform/company/people'
import { signedOutApp } from '../signed-in-app'

test('somebody with two workspaces chooses one, sees their team, and leaves nothing behind', async () => {
  const { page, platform, app } = await signedOutApp()
  const { userData } = app
  const { tidewell, quietSchools } = platform.company.workspaces
  const credentials = { email: PEOPLE.maren.email, password: LOCAL_PASSWORD }
  const choiceFile = join(userData, 'workspace.json')

  expect(await page.evaluate(() => vemra.account.profile())).toEqual({ status: 'signed-out' })
  expect(await page.evaluate((typed) => vemra.auth.signInWithPassword(typed), credentials)).toEqual({ status: 'ok' })
  // A correct password is not enough: until a workspace is chosen, the team's faces are withheld
  // with a status of their own.
  expect(await page.evaluate(() => vemra.account.faces())).toMatchObject({ status: 'needs-workspace' })
  expect(await page.evaluate(() => vemra.workspace.getState())).toEqual({
    status: 'ready',
    chosen: null,
    options: [tidewell, quietSchools].map(({ id, name }) => ({ id, name })),
  })

  // The id travels as an argument because the callback runs in the page, where the test's
  // variables don't exist.
  await page.evaluate((id) => vemra.workspace.choose(id), tidewell.id)
  expect(await page.evaluate(() => vemra.account.faces())).toMatchObject({
    status: 'ok',
    faces: { own: expect.stringMatching(/^data:image\/png/), people: { [PEOPLE.aiko.id]: expect.any(String) } },
  })
  // Without this check, the file's absence after sign-out would prove nothing, since it might
  // never have been written.
  expect(existsSync(choiceFile)).toBe(true)

  await page.evaluate(() => vemra.auth.signOut())
  expect(await page.evaluate(() => vemra.workspace.getState())).toMatchObject({ chosen: null, options: [] })
  expect(existsSync(choiceFile)).toBe(false)
  expect(readFileSync(join(userData, 'logs', 'vemra.log'), 'utf8')).not.toMatch(/@example|eyJ|quiet-room/)
})
