/*
 * Puts a gate before a product route: the inner handler runs once the token, the second factor and
 * the workspace have all been settled. It then receives the request with the membership's fields
 * and the person added.
 */
import type { AccessTokens } from './access-tokens'
import type { Company } from './company/create-company'
import { type ProductRoute, type Route, refuse } from './route'

/** Wraps a product route: authenticates the caller and resolves their workspace. */
export function membersOnly({ company, tokens }: { company: Company; tokens: AccessTokens }) {
  return ({ answer, ...route }: ProductRoute): Route => ({
    ...route,
    answer(request) {
      const holder = tokens.verify(request.headers.authorization)
      // A person with a second factor is turned away while their session is still at `aal1`.
      if (!holder || (holder.person.secondFactor && holder.assurance === 'aal1')) return refuse(401, 'unauthenticated')
      const { person } = holder
      const memberships = company.membershipsOf(person)
      if (memberships.length === 0) return refuse(422, 'not_provisioned')

      const wanted = request.query.get('merchantId')
      const open = memberships.filter(({ workspace }) => !workspace.archived)
      // A workspace asked for by id is also sought among the archived ones, so the answer can be
      // `workspace_archived` instead of `forbidden`.
      const matching = wanted ? memberships.filter(({ workspace }) => workspace.id === wanted) : open
      // Without an id, a single open workspace is taken; two or none give a 422 with the open ones
      // to choose from.
      if (matching.length > 1 || (!wanted && matching.length === 0)) {
        const workspaces = open.map(({ workspace: { id, name } }) => ({ id, name }))
        return refuse(422, 'workspace_required', { workspaces })
      }
      const [membership] = matching
      if (!membership) return refuse(403, 'forbidden')
      if (membership.workspace.archived) return refuse(422, 'workspace_archived')
      return answer({ ...request, ...membership, person })
    },
  })
}
