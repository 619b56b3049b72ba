/*
 * Compares the app's own way of asking the API with a plain fetch of the same path, as the same
 * person. `measureRequest` starts a platform, then alternates the two for a fixed number of
 * requests and times each with `timeOf`. The medians are taken after the platform has stopped.
 */
import { ProfileReply } from '../../src/main/account/account-replies'
import { createCallsRequests } from '../../src/main/backend/api/create-calls-requests'
import { apiClientFor } from '../../stand_in/platform/api-client-for'
import { PEOPLE } from '../../stand_in/platform/company/people'
import { startPlatform } from '../../stand_in/platform/start-platform'
import { type Figure, median } from './figure'

const REQUESTS = 500
const PATH = '/api/desktop/me'

/** What a service's question costs on its way to the API and back, against a bare fetch of the same answer. */
export async function measureRequest(): Promise<Figure[]> {
  const platform = await startPlatform({ plain: true })
  const requests = createCallsRequests(apiClientFor(platform, PEOPLE.priya))
  // The token is issued once, before the loop, so the bare fetch isn't charged for it.
  const headers = { authorization: `Bearer ${platform.tokens.issue(PEOPLE.priya, 'aal2')}` }
  const road: number[] = []
  const bare: number[] = []
  try {
    for (let request = 0; request < REQUESTS; request += 1) {
      // In turns, so that whatever else the machine does meets both.
      bare.push(await timeOf(async () => (await fetch(platform.apiUrl + PATH, { headers })).json()))
      road.push(
        await timeOf(async () => {
          const asked = await requests.ask({ method: 'GET', path: PATH })
          // An error can come back faster than an answer, so it ends the run and never enters the
          // times.
          if (asked?.answer.kind !== 'ok') throw new Error('The platform did not answer')
          return requests.read('settings-profile', ProfileReply, asked.answer.status, asked.answer.body)
        }),
      )
    }
  } finally {
    await platform.stop()
  }
  return [
    {
      name: 'A request to the API',
      unit: 'ms',
      measured: median(road),
      baseline: { name: 'a bare fetch', measured: median(bare) },
    },
  ]
}

/**
 * If the run rejects, so does this, and no time is recorded.
 */
async function timeOf(run: () => Promise<unknown>): Promise<number> {
  const startedAt = performance.now()
  await run()
  return performance.now() - startedAt
}
