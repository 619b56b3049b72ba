import { z } from 'zod'
import type { Refusal } from '../../../bridge/service-answer'
import type { ApiFailure, Refused } from './api-answer'
import type { Asked, Requests } from './create-calls-requests'

/** The 403 of somebody who is no longer in the workspace. Every other 403 speaks of the one thing that was asked for. */
const lostWorkspaceSchema = z.object({ error: z.literal('forbidden') })

/** The refusals of writes that act for the person. Null for "not_found": the caller knows the word for that. */
export function actionRefusal<Own = never>(
  requests: Requests,
  route: string,
  answer: ApiFailure,
  asked: Asked,
  own?: (refused: Refused) => Own | null,
): Own | Refusal | { readonly status: 'refused' } | null {
  return requests.refusal<Own | { readonly status: 'refused' }>(
    route,
    answer,
    asked,
    (refused) => own?.(refused) ?? (refused.status === 403 ? { status: 'refused' } : null),
  )
}

/** For a feature's `own` words: a workspace that is lost is no longer the chosen one. */
export function workspaceLost(requests: Requests, { status, body }: Refused, asked: Asked) {
  if (status !== 403 || !lostWorkspaceSchema.safeParse(body).success) return null
  requests.forgetPick(asked)
  return { status: 'forbidden' } as const
}
