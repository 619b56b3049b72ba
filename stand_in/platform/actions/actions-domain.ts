/*
 * Offers one POST route per verb, approve and reject; both hand the request, the id from its path
 * and the verb to `decideAction`.
 */
import type { Domain } from '../domain'
import type { ProductRoute } from '../route'
import { decideAction } from './action-store'

export const actionsDomain = {
  productRoutes: (state) =>
    (['approve', 'reject'] as const).map(
      (verb): ProductRoute => ({
        method: 'POST',
        path: `/api/desktop/agent-actions/:id/${verb}`,
        answer: (request) => decideAction(state, request, request.params.id, verb),
      }),
    ),
} satisfies Domain
