/*
 * Checks which Slack photos a page can get, how a missing route is answered and which addresses
 * count as photos. The first test follows one person's id through a listing, a sign-out and a
 * change of workspace, with a fetch that returns a fixed picture.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { type Platform, startPlatform } from '../../../../stand_in/platform/start-platform'
import { chatFor } from '../../../../tests/chat-for'
import { slackPhotoUrl } from './create-slack-photos'

const PHOTO_ORIGIN = 'https://avatars.slack-edge.com'

let platform: Platform
beforeAll(async () => {
  platform = await startPlatform({ plain: true })
})
afterAll(() => platform.stop())

test('a photo is given by id, for the people who were listed last, until the sign-out', async () => {
  // The body "png" is three bytes, which base64 writes as "cG5n".
  const fetch = vi.fn(async () => new Response('png', { headers: { 'content-type': 'image/png' } }))
  const { chat, workspace } = chatFor(platform, { fetch })
  const listed = await chat.slackPeople(null)
  if (listed.status !== 'ok') throw new Error(listed.status)
  // Pages learn that there is a photo from `hasPhoto`, not from an address.
  expect(JSON.stringify(listed)).not.toContain('http')
  const id = listed.people.find(({ hasPhoto }) => hasPhoto)?.id ?? ''
  expect(await chat.slackPhoto(id)).toBe('data:image/png;base64,cG5n')

  chat.setActive(false)
  chat.setActive(true)
  // The id is unchanged, but it means nothing until the people are listed again.
  expect(await chat.slackPhoto(id)).toBeNull()

  await chat.slackPeople(null)
  workspace.choose(platform.company.workspaces.quietSchools.id)
  expect(await chat.slackPeople(null)).toEqual({ status: 'ok', state: 'not-connected', people: [] })
  // The empty list has replaced the earlier one, so the id is unknown again.
  expect(await chat.slackPhoto(id)).toBeNull()
  // Both null answers came without a request.
  expect(fetch).toHaveBeenCalledOnce()
})

test('a server without the Slack routes answers "unsupported"', async () => {
  platform.faults.add({ kind: 'missing', path: '/api/desktop/slack/channels' })
  expect(await chatFor(platform).chat.slackChannels(null)).toEqual({ status: 'unsupported' })
})

// Among these are a host that merely begins like the right one, a parent folder that parsing would
// remove, and a user name before the host.
test.each([
  'https://example.com/a.png',
  `${PHOTO_ORIGIN}.example.com/a.png`,
  `${PHOTO_ORIGIN}/a.png?size=1`,
  `${PHOTO_ORIGIN}/a.png#top`,
  `${PHOTO_ORIGIN}/a/../b.png`,
  `${PHOTO_ORIGIN}/a.svg`,
  `${PHOTO_ORIGIN.replace('//', '//me@')}/a.png`,
])('%s is no Slack photo', (address) => {
  expect(slackPhotoUrl(address, PHOTO_ORIGIN)).toBeNull()
})
