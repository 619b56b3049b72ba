/*
 * Calls the tasks bridge from inside the page, without clicking through the interface. It checks
 * that a list arrives with its pictures embedded, and that a brief set aside before a quit comes
 * back after a relaunch but can't be read in its file.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { assert, expect, test } from 'vitest'
import type { KeepRequest } from '../../../src/bridge/tasks/kept-brief'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { placeNamed } from '../../../stand_in/platform/tasks/tasks-for'
import { signedInApp } from '../signed-in-app'

test('rows come with their pictures, and unsaved text outlives a quit, encrypted', async () => {
  const { page, app, platform, relaunch } = await signedInApp()
  const { id, scope } = placeNamed(platform, 'Main hall')
  const answer = await page.evaluate((place) => vemra.tasks.view({ view: 'list', ...place }), scope)
  // Narrows the type as well as checking it: `sections` can be read only from a successful list
  // answer.
  assert(answer.status === 'ok' && answer.data.view === 'list')
  const tasks = answer.data.sections.flatMap((section) => section.tasks)
  expect(tasks[0]?.picture).toMatch(/^data:image\/png/)
  expect(tasks.find(({ assignee }) => assignee?.agent)?.assignee?.agent?.picture).toMatch(/^data:image\/png/)

  const aside = [{ id: 'copy', content: 'The balcony is too deep' }]
  const workspace = platform.company.workspaces.tidewell.id
  const request: KeepRequest = {
    userId: PEOPLE.maren.id,
    brief: { kind: 'list', placeId: id, workspace, slug: null, title: 'Main hall', text: null, aside },
    event: 'set-aside',
  }
  expect(await page.evaluate((keep) => vemra.tasks.keepBrief(keep), request)).toEqual({ onDisk: true })
  await app.quit()
  // Latin-1 turns every byte into one character, so a binary file can be searched too. Text stored
  // plainly would show the word from `aside`.
  expect(readFileSync(join(app.userData, 'unsaved-briefs'), 'latin1')).not.toContain('balcony')
  const { page: restarted } = await relaunch()
  // The brief alone comes back, without the user or the event.
  expect(await restarted.evaluate(() => vemra.tasks.keptBriefs())).toEqual([request.brief])
})
