import { actionRefusal, workspaceLost } from '../backend/api/action-refusal'
import type { ApiFailure, Refused } from '../backend/api/api-answer'
import type { Asked, Requests } from '../backend/api/create-calls-requests'

/** The refusals of what a person does with one call. The feature's `own` words come first. */
export function callRefusal<Own = never>(requests: Requests, own: (refused: Refused) => Own | null = () => null) {
  return (route: string, answer: ApiFailure, asked: Asked) =>
    actionRefusal(
      requests,
      route,
      answer,
      asked,
      (refused) => own(refused) ?? workspaceLost(requests, refused, asked),
    ) ?? ({ status: 'not-found' } as const)
}
