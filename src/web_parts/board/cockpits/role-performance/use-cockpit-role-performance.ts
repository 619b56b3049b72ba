/*
 * Reads the role performance answer for one workspace and facing, checks it against the schema and
 * reduces every outcome to loading, ready or unavailable. Failed requests arrive as errors and are
 * turned into a sentence, while an answer of the wrong shape becomes an unavailable result without
 * throwing.
 */
import { queryKeys } from '../../../runtime/query/query-keys'
import { useAppQuery } from '../../../runtime/query/use-app-query'
import { useWorkspaceId } from '../../../runtime/query/workspace-query-provider'
import type { BoardFetch } from '../../contract/board-fetch'
import { useBoardFetch } from '../../contract/board-fetch'
import { type CockpitFacing, CockpitReadFailed, fetchCockpitRead, INTERNAL_FACING } from '../shared/read-cockpit'
import {
  ROLE_PERFORMANCE_NETWORK_FAILED,
  ROLE_PERFORMANCE_NOT_ALLOWED,
  ROLE_PERFORMANCE_OTHER_WORKSPACE,
  ROLE_PERFORMANCE_READ_FAILED_TITLE,
  ROLE_PERFORMANCE_REQUEST_FAILED,
  ROLE_PERFORMANCE_UNEXPECTED_ANSWER,
} from './role-performance-copy'
import { type RolePerformanceAnswer, rolePerformancePayloadSchema } from './role-performance-view'

const COCKPIT_ROLE_PERFORMANCE_ENDPOINT = '/api/cockpit/role-performance'

/**
 * Has the shape of the server's own unavailable answer, so the panel draws both the same way.
 */
const unavailable = (message: string) =>
  ({ status: 'unavailable', title: ROLE_PERFORMANCE_READ_FAILED_TITLE, message }) as const

export type RolePerformanceRead = RolePerformanceAnswer | { readonly status: 'loading' }

export function useCockpitRolePerformance(facing: CockpitFacing = INTERNAL_FACING): RolePerformanceRead {
  const send = useBoardFetch()
  const workspaceId = useWorkspaceId()
  // Workspace and facing are part of the key, which keeps their answers apart in the cache.
  const { data, error } = useAppQuery({
    queryKey: queryKeys.cockpit.rolePerformance(workspaceId, facing),
    queryFn: ({ signal }) => readRolePerformance(send, workspaceId, facing, signal),
    retry: false,
  })
  // Checked before data, so a failure is shown even when an earlier answer is still held.
  if (error) return unavailable(sentenceFor(error))
  return data ?? { status: 'loading' }
}

async function readRolePerformance(
  send: BoardFetch,
  workspaceId: string,
  facing: CockpitFacing,
  signal: AbortSignal,
): Promise<RolePerformanceAnswer> {
  const answer = await fetchCockpitRead(send, COCKPIT_ROLE_PERFORMANCE_ENDPOINT, facing, workspaceId, signal)
  // safeParse doesn't throw; on a mismatch data is undefined and the fallback applies.
  const payload = rolePerformancePayloadSchema.safeParse(answer)
  return payload.data?.rolePerformance ?? unavailable(ROLE_PERFORMANCE_UNEXPECTED_ANSWER)
}

export function sentenceFor(error: Error): string {
  if (error instanceof CockpitReadFailed) {
    if (error.status === 403) return ROLE_PERFORMANCE_NOT_ALLOWED
    return error.status === 409 ? ROLE_PERFORMANCE_OTHER_WORKSPACE : ROLE_PERFORMANCE_REQUEST_FAILED
  }
  // fetch rejects with a TypeError when the network fails. Other errors count as an unexpected
  // answer.
  return error instanceof TypeError ? ROLE_PERFORMANCE_NETWORK_FAILED : ROLE_PERFORMANCE_UNEXPECTED_ANSWER
}
