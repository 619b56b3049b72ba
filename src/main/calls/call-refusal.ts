import type { Refused } from '../backend/api/api-answer'
import type { Requests } from '../backend/api/create-calls-requests'
import { mapActionRefusal, workspaceLost } from '../backend/api/refusals'

/** For actions on one call. A 403 is about that call, unless its code says that the workspace is lost. */
export function callRefusal<Own = never>(requests: Requests, own: (refused: Refused) => Own | null = () => null) {
  return mapActionRefusal(requests, (refused, asked) => own(refused) ?? workspaceLost(requests, refused, asked))
}
