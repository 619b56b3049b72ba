/*
 * Runs the photo provider against a fake bridge, where the test chooses the workspace, answers the
 * reads by their index and sets the clock. A small consumer prints what the photo hooks return,
 * which shows whose photo wins and which answers are ignored.
 */
import { fireEvent, render } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { type FakeBridge, fakeBridge } from '../../../../tests/fake-bridge'
import type { PeopleFaces } from '../../../bridge/account/account-settings'
import { PEOPLE_PHOTOS_STALE_MS, PeoplePhotosProvider } from './people-photos-provider'
import { useOwnPhoto, usePersonPhoto } from './person-photo'

let bridge: FakeBridge
beforeEach(() => {
  bridge = fakeBridge()
})

const reads = () => bridge.requests('account.faces')
const answer = (read: number, faces: PeopleFaces) => bridge.answer('account.faces', { status: 'ok', faces }, read)
const choose = (id: string) =>
  bridge.emit('workspace.onStateChanged', { status: 'ready', chosen: { id, name: id }, options: [] })

function Photos() {
  // "JEAN" is found under the key `jean`, so the case of an id doesn't matter.
  return `own ${useOwnPhoto()}, Jean ${usePersonPhoto('JEAN')}, nobody ${usePersonPhoto(null)}`
}
const showPhotos = () =>
  render(
    <PeoplePhotosProvider userId="Ann">
      <Photos />
    </PeoplePhotosProvider>,
  ).container

test('the profile photo wins, and the team photo is the fallback', async () => {
  const shown = showPhotos()
  // Until the choice of workspace is known, nothing is requested.
  expect(reads()).toHaveLength(0)
  await choose('harbour')
  await answer(0, { own: 'profile', people: { ann: 'team', jean: 'jean' } })
  expect(shown.textContent).toBe('own profile, Jean jean, nobody null')
  await choose('lighthouse')
  // Without a profile photo nothing overwrites the team's entry for `ann`, which is the
  // lower-cased user id.
  await answer(1, { own: null, people: { ann: 'team' } })
  expect(shown.textContent).toBe('own team, Jean null, nobody null')
})

test('photos stay until the new workspace has answered, and late answers are dropped', async () => {
  const shown = showPhotos()
  await choose('harbour')
  await answer(0, { own: 'first', people: {} })
  // Quay's read is still open when lighthouse is chosen, so its answer, number 1, comes too late
  // to count.
  await choose('quay')
  await choose('lighthouse')
  await answer(1, { own: 'late', people: {} })
  expect(shown.textContent).toContain('own first')
  await answer(2, { own: 'new', people: {} })
  expect(shown.textContent).toContain('own new')
})

test('focusing the window reloads the photos only when they are stale', async () => {
  // The clock has to be fixed before the first read, which then notes 0 as its time.
  const now = vi.spyOn(Date, 'now').mockReturnValue(0)
  showPhotos()
  await choose('harbour')
  now.mockReturnValue(PEOPLE_PHOTOS_STALE_MS - 1)
  fireEvent.focus(window)
  expect(reads()).toHaveLength(1)
  now.mockReturnValue(PEOPLE_PHOTOS_STALE_MS)
  fireEvent.focus(window)
  // The first focus has already noted the new time, before any answer, so the second one finds
  // photos of age 0 and requests nothing.
  fireEvent.focus(window)
  expect(reads()).toHaveLength(2)
})
