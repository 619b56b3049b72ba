/*
 * Brings the team's roster into the store behind the mention menu. Nothing is read until the store
 * says that it was asked; then an inner component reads the roster and publishes loading, failed
 * or ready. Both components draw nothing and publish from effects.
 */
import { useEffect, useSyncExternalStore } from 'react'
import { collapseWhiteSpace } from '../../../../bridge/collapse-white-space'
import { isUuid } from '../../../../bridge/is-uuid'
import { useOptionalWorkspaceQueryScope } from '../../../runtime/query/workspace-query-provider'
import { type MentionPeopleStore, type MentionPerson, PEOPLE_FAILED, PEOPLE_LOADING } from './mention-people-store'
import { type MembershipRole, type RosterMember, useTeamRoster } from './use-team-roster'

const INTERNAL_ROLES: readonly MembershipRole[] = ['owner', 'admin', 'member']

type Props = { readonly people: MentionPeopleStore }

/** Fills the store from the team's roster, which it reads only once the menu has opened. */
export function MentionPeopleFeed({ people }: Props) {
  const isRequested = useSyncExternalStore(people.subscribe, people.isRequested)
  const canRead = useOptionalWorkspaceQueryScope() !== null
  // Without a workspace scope `TeamFeed` never mounts, so the failure is published here, or the
  // store would stay at loading.
  useEffect(() => {
    if (isRequested && !canRead) people.publish(PEOPLE_FAILED)
  }, [isRequested, canRead, people])
  return isRequested && canRead ? <TeamFeed people={people} /> : null
}

function TeamFeed({ people }: Props) {
  const { members, error } = useTeamRoster()
  const hasFailed = error !== null
  useEffect(() => {
    if (members) people.publish({ status: 'ready', people: mentionPeopleFromRoster(members) })
    else people.publish(hasFailed ? PEOPLE_FAILED : PEOPLE_LOADING)
  }, [members, hasFailed, people])
  return null
}

function mentionPeopleFromRoster(members: readonly RosterMember[]): MentionPerson[] {
  return members.flatMap(({ userId, role, roleWithheld, avatarUrl = null, ...member }) => {
    // A withheld role counts as internal. A role that is given but unknown comes as null without
    // `roleWithheld`, so that person is left out, as guests are.
    const isInternal = role ? INTERNAL_ROLES.includes(role) : roleWithheld
    const name = collapseWhiteSpace(member.name ?? '') || collapseWhiteSpace(member.email ?? '')
    return isInternal && isUuid(userId) && name ? [{ userId, name, avatarUrl }] : []
  })
}
