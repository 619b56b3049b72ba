/*
 * Times 500 pairs of requests for the same profile: a bare fetch with its JSON parsed, then one
 * through the app's request layer, including the reading of the reply as a `ProfileReply`. Both go
 * to a platform started for this run, as the same person. The two medians become one figure and
 * its baseline, and the platform is stopped even when a request fails.
 */
import { ProfileReply } from '../../../src/main/account/account-replies'
import { createCallsRequests } from '../../../src/main/backend/api/create-calls-requests'
import { apiClientFor } from '../../../stand_in/platform/api-client-for'
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { startPlatform } from '../../../stand_in/platform/start-platform'
import { type Figure, median, timeOf } from '../figure'

const REQUESTS = 500
const PATH = '/api/desktop/me'

/** A service's request through the API client, against a bare fetch of the same response. */
export async function measure(): Promise<Figure[]> {
  const platform = await startPlatform({ plain: true })
  const requests = createCallsRequests(apiClientFor(platform, PEOPLE.priya))
  const headers = { authorization: `Bearer ${platform.tokens.issue(PEOPLE.priya, 'aal2')}` }
  const client: number[] = []
  const bare: number[] = []
  try {
    for (let request = 0; request < REQUESTS; request += 1) {
      // Interleaved, so that other load on the machine affects both alike.
      bare.push(await timeOf(async () => (await fetch(platform.apiUrl + PATH, { headers })).json()))
      client.push(
        await timeOf(async () => {
          const asked = await requests.ask({ method: 'GET', path: PATH })
          // Throwing ends the whole measurement, so a failed request can't slip into the median as
          // a quick one.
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
      value: median(client),
      baseline: { name: 'a bare fetch', value: median(bare) },
    },
  ]
}
