/*
 * Runs one platform through steps that build on each other: the owner stops sharing a call with
 * the team, a colleague loses it, and then regains it as a member.
 */
import { expect, onTestFinished, test } from 'vitest'
import { PEOPLE } from '../company/people'
import { requestAs } from '../request-as'
import { startPlatform } from '../start-platform'
import { FULL_REVIEW_CALL_ID } from './create-call-history'

test('a call that is not shared with the team opens only for those who took part or were given it', async () => {
  const platform = await startPlatform({ plain: true })
  onTestFinished(platform.stop)
  const path = `/api/desktop/calls/${FULL_REVIEW_CALL_ID}`
  // Kept as text, so that the id can be searched for without knowing the shape of the answer.
  const listOf = async (tab: string) =>
    JSON.stringify(await requestAs(platform, PEOPLE.priya, 'GET', `/api/desktop/calls?tab=${tab}`))

  await requestAs(platform, PEOPLE.maren, 'PATCH', path, { sharedWithTeam: false })
  expect(await requestAs(platform, PEOPLE.priya, 'GET', path)).toEqual({ error: 'not_found' })
  expect(await listOf('team')).not.toContain(FULL_REVIEW_CALL_ID)

  // Team sharing stays off here, so the membership alone must open the call.
  await requestAs(platform, PEOPLE.maren, 'POST', `${path}/members`, { userIds: [PEOPLE.priya.id] })
  expect(await requestAs(platform, PEOPLE.priya, 'GET', path)).toHaveProperty('dto')
  expect(await listOf('my')).toContain(FULL_REVIEW_CALL_ID)
})
