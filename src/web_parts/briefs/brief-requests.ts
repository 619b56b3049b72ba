import { z } from 'zod'
import { briefSchema } from '../../bridge/tasks/brief'
import type { PlaceKind } from '../../bridge/tasks/space-tree'
import { RequestFailure } from '../runtime/failures/request-failure'
import { webFetch } from '../runtime/relay/web-fetch'

const savedBriefAnswer = z.object({ brief: briefSchema.pick({ contentMarkdown: true, lastEditedAt: true }) })

export type SavedBrief = Readonly<z.infer<typeof savedBriefAnswer>['brief']>

/** The save route. The title's and the revisions' routes lie below it. */
export const briefApiPath = (kind: PlaceKind, placeId: string) => `/api/${kind}s/${placeId}/brief`

/** Gives the answer's JSON, or null when it has none. Throws a `RequestFailure` for a refusal. */
export async function requestBrief(address: string, write?: { method: 'PUT' | 'POST'; body: object }) {
  const init = write && {
    method: write.method,
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(write.body),
  }
  const response = await webFetch(address, init)
  if (!response.ok) throw await RequestFailure.fromResponse(response)
  const answer: unknown = await response.json().catch(() => null)
  return answer
}

/** Saves a text or a title, and gives the brief as the server now holds it. */
export async function putBrief(address: string, body: object, malformed = 'Malformed save response') {
  const answer = savedBriefAnswer.safeParse(await requestBrief(address, { method: 'PUT', body }))
  if (!answer.success) throw new Error(malformed)
  return answer.data.brief
}

export function isConflict(error: unknown): error is RequestFailure {
  return error instanceof RequestFailure && error.status === 409
}
