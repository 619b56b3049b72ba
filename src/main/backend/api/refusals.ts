// Maps failed requests to statuses. The two mappings differ only in what a 403 may mean: that the whole workspace is
// closed to the person (`workspaceRefusal`, the default; the app then asks), or that this one action isn't allowed
// (`actionRefusal`).
import type { Refusal } from '../../../bridge/service-answer'
import type { ApiFailure, Refused } from './api-answer'
import type { RequestScope, Requests } from './create-calls-requests'

/** The `refused` of `askRoute`. */
export type RefusalMapping<Answer> = (route: string, answer: ApiFailure, asked: RequestScope) => Answer

/** A feature's own statuses. It runs before the shared rules, and answers null to leave the refusal to them. */
type OwnRule<Own> = (refused: Refused, asked: RequestScope) => Own | null

const NOT_FOUND = { status: 'not-found' } as const

/** `workspaceRefusal` for `askRoute`, with "not-found" for the code "not_found". */
export function mapWorkspaceRefusal<const Own = never>(
  requests: Requests,
  own?: OwnRule<Own>,
): RefusalMapping<Own | Refusal> {
  return (route, answer, asked) => workspaceRefusal(requests, route, answer, asked, own) ?? NOT_FOUND
}

/** `actionRefusal` for `askRoute`, with "not-found" for the code "not_found". */
export function mapActionRefusal<const Own = never>(
  requests: Requests,
  own?: OwnRule<Own>,
): RefusalMapping<Own | Refusal | { readonly status: 'refused' }> {
  return (route, answer, asked) => actionRefusal(requests, route, answer, asked, own) ?? NOT_FOUND
}

/** For most reads and plain writes: any 403 is "forbidden". Null for "not_found". */
export function workspaceRefusal<Own = never>(
  requests: Requests,
  route: string,
  answer: ApiFailure,
  asked: RequestScope,
  own?: OwnRule<Own>,
): Own | Refusal | null {
  return requests.refusal<Own | Refusal>(
    route,
    answer,
    asked,
    (refused) => own?.(refused, asked) ?? (refused.status === 403 ? forbidden(requests, asked) : null),
  )
}

/** For writes that need a right of their own: a 403 is "refused" and keeps the workspace. Null for "not_found". */
function actionRefusal<Own = never>(
  requests: Requests,
  route: string,
  answer: ApiFailure,
  asked: RequestScope,
  own?: OwnRule<Own>,
): Own | Refusal | { readonly status: 'refused' } | null {
  return requests.refusal<Own | { readonly status: 'refused' }>(
    route,
    answer,
    asked,
    (refused) => own?.(refused, asked) ?? (refused.status === 403 ? { status: 'refused' } : null),
  )
}

/** An own rule: a 403 with the code "forbidden" means that the person is no longer in the workspace. */
export function workspaceLost(requests: Requests, { status, code }: Refused, asked: RequestScope) {
  return status === 403 && code === 'forbidden' ? forbidden(requests, asked) : null
}

/**
 * The server lacks the route, and says so without a code. For the routes that name a missing record in codes of their
 * own, such as "thread_not_found". `missingRoute` is for all others: it takes any code but "not_found".
 */
export const isUnknownRoute = ({ status, code }: Refused) => status === 404 && code === null

/** An own rule: the server doesn't have the route yet. A missing record has the code "not_found" instead. */
export function missingRoute({ status, code }: Refused) {
  return status === 404 && code !== 'not_found' ? ({ status: 'not-available' } as const) : null
}

function forbidden(requests: Requests, asked: RequestScope) {
  requests.forgetPick(asked)
  return { status: 'forbidden' } as const
}
