import { z } from 'zod'
import { describeFailure } from '../../../runtime/failures/describe-failure'
import { RequestFailure } from '../../../runtime/failures/request-failure'
import { queryKeys } from '../../../runtime/query/query-keys'
import { useAppQuery } from '../../../runtime/query/use-app-query'
import { useWorkspaceId } from '../../../runtime/query/workspace-query-provider'
import { isWorkspaceChangedRead, workspaceStampedPath } from '../../../runtime/query/workspace-stamp'
import { webFetch } from '../../../runtime/relay/web-fetch'

const ROSTER_READ_FAILED = "Couldn't load your team."
const ROSTER_WORKSPACE_CHANGED = 'You switched to another workspace. Open this page again to see its team.'
/** Nothing else would read a failed roster again while its editor stays open. */
const RETRY_AFTER_FAILURE_MS = 10_000

const MEMBERSHIP_ROLES = ['owner', 'admin', 'member', 'guest', 'external_collaborator'] as const
export type MembershipRole = (typeof MEMBERSHIP_ROLES)[number]

export type RosterMember = {
  readonly userId: string
  readonly name: string | null
  readonly email: string | null
  /** Null when it is withheld, or one that we don't know. */
  readonly role: MembershipRole | null
  /** The server doesn't tell every viewer the roles. */
  readonly roleWithheld?: true
  readonly avatarUrl?: string
  readonly source?: string
}

const text = z.string().nullish()
const rowSchema = z.object({ userId: z.string(), name: text, email: text, role: text, avatarUrl: text, source: text })
const rosterSchema = z.object({ members: z.unknown().array() })

/** The members of the mounted workspace. `error` carries a sentence to show, and is null while there are members. */
export function useTeamRoster() {
  const workspaceId = useWorkspaceId()
  const { data, isLoading, error } = useAppQuery({
    queryKey: queryKeys.team.roster(workspaceId),
    queryFn: () => readTeamRoster(workspaceId),
    // Offline, a paused read would look like an empty team.
    networkMode: 'always',
    refetchInterval: ({ state }) => state.status === 'error' && RETRY_AFTER_FAILURE_MS,
  })
  if (data) return { members: data, isLoading, error: null }
  return {
    members: null,
    isLoading,
    error: isWorkspaceChangedRead(error) ? new Error(ROSTER_WORKSPACE_CHANGED) : error,
  }
}

async function readTeamRoster(workspaceId: string): Promise<RosterMember[]> {
  try {
    const response = await webFetch(workspaceStampedPath('/api/team/members', workspaceId), { cache: 'no-store' })
    if (!response.ok) throw await RequestFailure.fromResponse(response)
    const roster = rosterSchema.safeParse(await response.json())
    if (!roster.success) throw new Error('team roster answer failed validation')
    return rosterRows(roster.data.members)
  } catch (error) {
    if (isWorkspaceChangedRead(error)) throw error
    throw new Error(describeFailure(ROSTER_READ_FAILED, error, { context: 'team.roster.read' }))
  }
}

/** A malformed row costs only itself. */
function rosterRows(rows: readonly unknown[]): RosterMember[] {
  return rows
    .flatMap((row) => rowSchema.safeParse(row).data ?? [])
    .map(({ userId, name, email, role, avatarUrl, source }) => ({
      userId,
      name: name ?? null,
      email: email ?? null,
      role: membershipRole(role),
      ...(!role && { roleWithheld: true }),
      ...(avatarUrl && { avatarUrl }),
      ...(source && { source }),
    }))
}

const membershipRole = (role: unknown) => MEMBERSHIP_ROLES.find((known) => known === role) ?? null
