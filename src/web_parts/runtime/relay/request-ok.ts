import { RequestFailure } from '../failures/request-failure'
import { webFetch } from './web-fetch'

/** Sends `body`, if there is one, as JSON. */
export function sendJson(method: string, path: string, body?: object, workspaceId?: string): Promise<Response> {
  const json = body && { headers: { 'content-type': 'application/json' }, body: JSON.stringify(body) }
  return webFetch(path, { method, cache: 'no-store', ...json }, workspaceId)
}

/**
 * A change of a task page. `workspaceId` is that of the `beginWork()` at the press: another one may be chosen by the time
 * the request leaves.
 */
export function changeOk(
  method: 'POST' | 'PUT' | 'PATCH' | 'DELETE',
  path: string,
  workspaceId: string,
  body?: object,
): Promise<Response> {
  return requestOk(method, path, body, workspaceId)
}

/** Like `sendJson`, but a refusal is thrown as a `RequestFailure`. */
export async function requestOk(method: string, path: string, body?: object, workspaceId?: string): Promise<Response> {
  const response = await sendJson(method, path, body, workspaceId)
  if (!response.ok) throw await RequestFailure.fromResponse(response)
  return response
}
