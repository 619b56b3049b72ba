/*
 * Shows the signed-in person's profile and the list of team members. Both pages read through
 * `useAccountRead`, but they wait differently: the profile already has a name and an email from
 * the sign-in and draws its section at once, while the team page leaves loading and failure to
 * `AccountGroup`.
 */
import type { Profile, TeamMember } from '../../../bridge/account/account-settings'
import type { AuthUser } from '../../../bridge/account/auth-state'
import { Button } from '../../shared/controls/button'
import { SettingRow } from '../../shared/controls/setting-row'
import { PersonMark } from '../../shared/faces/person-mark'
import { useSignOut } from '../../shared/use-sign-out'
import { StatusRow, ValueRow } from '../page-pieces'
import { ReadFailed } from '../read-failed'
import { Section } from '../section'
import { dotted, roleLabel } from './account-labels'
import { AccountGroup, useAccountRead } from './account-page'

const PROFILE_COPY = {
  account: 'Account',
  signOut: 'Sign out',
  role: 'Role',
  timeZone: 'Time zone',
  loading: 'Loading…',
  loadFailed: "Couldn't load your profile.",
}
const TEAM_COPY = {
  title: 'Team',
  loading: 'Loading…',
  loadFailed: "Couldn't load your team.",
  empty: 'No members yet',
  unnamed: 'Unnamed member',
}

/**
 * Both readers are defined outside the components, because `useAccountRead` needs the same
 * function on every render.
 */
const readProfile = () => vemra.account.profile()
const readTeam = () => vemra.account.team()

/** Shows the person at once, from the sign-in, and adds the rest when the read answers. */
export function ProfileSettings({ user }: { user: AuthUser }) {
  const signOut = useSignOut()
  const { answer, notReady, retry } = useAccountRead({ read: readProfile, name: 'settings.profile_failed' })
  const profile = answer?.profile ?? null
  // A loaded profile decides the name even if it has none, and the email then stands in its place.
  // The email itself falls back to the one from the sign-in when the profile's is missing or
  // empty.
  const name = profile ? profile.name : user.name
  const email = profile?.email || user.email
  const signOutButton = signOut && (
    <Button variant="secondary" size="bar" onClick={signOut.request}>
      {PROFILE_COPY.signOut}
    </Button>
  )
  // The rows are there while the read is loading and after it succeeds. A failure puts the retry
  // in their place, and "not-available" leaves the person and the sign-out button alone in the
  // section.
  return (
    <Section title={PROFILE_COPY.account}>
      <SettingRow
        leading={<PersonMark name={name ?? email} picture={profile?.photo} size={52} ring={false} />}
        label={<bdi className="wrap-anywhere">{name ?? email}</bdi>}
        line={name && email}
        controls={signOutButton}
      />
      {profile || notReady === 'loading' ? (
        <ProfileRows profile={profile} />
      ) : (
        notReady !== 'not-available' && <ReadFailed message={PROFILE_COPY.loadFailed} onRetry={retry} />
      )}
    </Section>
  )
}

/** `profile` is null while it loads. */
function ProfileRows({ profile }: { profile: Profile | null }) {
  // Both rows show the loading text, but one alone has the status role, so that screen readers
  // aren't told twice.
  const { role, timeZone, loading } = PROFILE_COPY
  return (
    <>
      <ValueRow label={role} value={profile ? roleLabel(profile.role) : <span role="status">{loading}</span>} />
      <ValueRow label={timeZone} value={profile ? profile.timeZone : loading} />
    </>
  )
}

export function TeamSettings() {
  const { answer, ...read } = useAccountRead({
    read: readTeam,
    name: 'settings.team_failed',
    // One member with a role is enough. For an empty team `some` gives false, so the web page
    // isn't offered there either.
    opensOnWeb: ({ members }) => members.some(({ role }) => role !== null), // A guest sees no roles, and has no such page.
  })
  // Until the read is "ok" the children are undefined, and `AccountGroup` shows its loading or
  // failure row instead. An empty team needs its own row: mapping it would give an empty array,
  // which is truthy, and the group would stay blank.
  return (
    <AccountGroup copy={TEAM_COPY} {...read}>
      {answer?.members.length === 0 ? (
        <StatusRow>{TEAM_COPY.empty}</StatusRow>
      ) : (
        answer?.members.map((member) => <MemberRow key={member.userId} member={member} />)
      )}
    </AccountGroup>
  )
}

/**
 * The email moves to the second line only when a name has taken the first. A named admin gets
 * "Admin · " and the email; someone with just an email and no role gets no second line, because
 * the empty string becomes null.
 */
function MemberRow({ member: { name, email, role, photo } }: { member: TeamMember }) {
  return (
    <SettingRow
      leading={<PersonMark name={name ?? email} picture={photo} size={32} ring={false} />}
      label={<bdi className="wrap-anywhere">{name ?? email ?? TEAM_COPY.unnamed}</bdi>}
      line={dotted(role && roleLabel(role), name && email) || null}
    />
  )
}
