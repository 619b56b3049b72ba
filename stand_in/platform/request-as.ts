import type { Person } from './company/people'
import type { Method } from './route'
import type { PlatformState } from './state'

/**
 * For tests of routes, on a platform started with `plain`: sends one request as this person, in the main workspace
 * unless the path names another, and returns the parsed JSON.
 */
export async function requestAs(platform: PlatformState, person: Person, method: Method, path: string, body?: unknown) {
  const url = new URL(path, platform.apiUrl)
  if (!url.searchParams.has('merchantId')) url.searchParams.set('merchantId', platform.company.workspaces.tidewell.id)
  const headers = { authorization: `Bearer ${platform.tokens.issue(person, 'aal2')}` }
  const response = await fetch(url, { method, headers, body: JSON.stringify(body) })
  return response.json()
}
