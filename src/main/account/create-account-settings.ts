/*
 * Reads the account routes and turns each reply into the answer that a settings page shows. Every
 * read goes through `askRoute`, which validates the reply, and a refusal is mapped to a status
 * that is returned as it is. Two mappings exist: one for pages open to every member, and one for
 * those that only owners and admins may read. Profile and team also fetch photos through a shared
 * cache, which `setActive` empties when the sign-in changes.
 */
import type {
  Billing,
  CreditLine,
  FacesAnswer,
  ModelSettings,
  OwnersAnswer,
  Profile,
  TeamMember,
  Usage,
  WorkspaceDetails,
} from '../../bridge/account/account-settings'
import type { Refusal, ServiceAnswer } from '../../bridge/service-answer'
import type { Refused } from '../backend/api/api-answer'
import { askRoute } from '../backend/api/ask-route'
import type { Requests } from '../backend/api/create-calls-requests'
import { mapWorkspaceRefusal, missingRoute, type RefusalMapping, workspaceLost } from '../backend/api/refusals'
import type { PeoplePhotos } from '../backend/pictures/create-people-photos'
import {
  BillingReply,
  ModelsReply,
  ProfileReply,
  TeamReply,
  UsageReply,
  type UsageTab,
  WorkspaceReply,
} from './account-replies'

const NOT_AVAILABLE = { status: 'not-available' } as const
const OWNERS_ONLY = { status: 'owners-and-admins-only' } as const

type Deps = { readonly requests: Requests; readonly photos: PeoplePhotos }

/** Who the signed-in person is, with whom they work, and what their workspace uses. It only reads. */
export function createAccountSettings({ requests, photos }: Deps) {
  const refused = mapWorkspaceRefusal(requests, notAvailable)

  /** For pages that only owners and admins may read, where a 403 need not mean that the workspace is lost. */
  const refusedUnlessAdmin: RefusalMapping<Refusal | typeof OWNERS_ONLY> = (route, answer, asked) =>
    requests.refusal(route, answer, asked, (refusal) => {
      // This must come before the check for a lost workspace. An "admin_only" refusal leaves the
      // chosen workspace in place, while "forbidden" gives it up.
      if (refusal.status === 403 && refusal.code === 'admin_only') return OWNERS_ONLY
      // Null means that the workspace isn't lost, and only then is the refusal tried as a missing
      // route.
      return workspaceLost(requests, refusal, asked) ?? notAvailable(refusal)
    }) ?? NOT_AVAILABLE

  async function profile(): Promise<ServiceAnswer<{ profile: Profile }>> {
    const answer = await askRoute(requests, {
      route: 'settings-profile',
      request: { method: 'GET', path: '/api/desktop/me' },
      reply: ProfileReply,
      refused,
    })
    if (answer.status !== 'ok') return answer
    // Both fields are taken out so that the spread below carries neither the photo's address nor
    // the API's spelling `timezone` into the page's profile.
    const { avatarUrl, timezone, ...person } = answer.reply
    // A photo that can't be read doesn't fail the profile: when storage answers 404, `photo` is
    // null and the status stays "ok".
    return { status: 'ok', profile: { ...person, timeZone: timezone, photo: await photos.get(avatarUrl) } }
  }

  async function team(): Promise<ServiceAnswer<{ members: readonly TeamMember[] }>> {
    const answer = await askRoute(requests, {
      route: 'settings-team',
      request: { method: 'GET', path: '/api/desktop/team' },
      reply: TeamReply,
      refused,
    })
    if (answer.status !== 'ok') return answer
    // The map starts every member's photo read at once instead of one after another.
    const members = answer.reply.members.map(async ({ avatarUrl, ...member }) => ({
      ...member,
      photo: await photos.get(avatarUrl),
    }))
    // `Promise.all` keeps the order of the reply, whichever photo arrives first.
    return { status: 'ok', members: await Promise.all(members) }
  }

  return {
    profile,
    team,

    /** Someone who may not see the team still gets their own face. */
    async faces(): Promise<FacesAnswer> {
      // Neither read depends on the other, so they run side by side. A refusal comes back as a
      // status, so one refused read doesn't hide the other's result.
      const [me, others] = await Promise.all([profile(), team()])
      // Only two failures make the whole answer fail, and then the team's status is the one
      // returned. A refused team with a working profile goes on with no members.
      if (me.status !== 'ok' && others.status !== 'ok') return others
      const members = others.status === 'ok' ? others.members : []
      // Members without a photo are left out, so a missing key means that there is no face to
      // show. The ids become lower-case keys, and a lookup must lower-case its id too: "AB1" is
      // found under "ab1".
      const people = members.flatMap(({ userId, photo }) => (photo ? [[userId.toLowerCase(), photo]] : []))
      return {
        status: 'ok',
        faces: { own: me.status === 'ok' ? me.profile.photo : null, people: Object.fromEntries(people) },
      }
    },

    // Uses the mapping for owners and admins, so a member without that role gets
    // "owners-and-admins-only" and keeps the chosen workspace.
    async workspace(): Promise<OwnersAnswer<{ workspace: WorkspaceDetails }>> {
      const answer = await askRoute(requests, {
        route: 'settings-workspace',
        request: { method: 'GET', path: '/api/desktop/workspace' },
        reply: WorkspaceReply,
        refused: refusedUnlessAdmin,
      })
      if (answer.status !== 'ok') return answer
      const { timezone, ...details } = answer.reply
      return { status: 'ok', workspace: { ...details, timeZone: timezone } }
    },

    async usage(): Promise<ServiceAnswer<{ usage: Usage }>> {
      const answer = await askRoute(requests, {
        route: 'settings-usage',
        request: { method: 'GET', path: '/api/desktop/usage' },
        reply: UsageReply,
        refused,
      })
      if (answer.status !== 'ok') return answer
      // The two tabs are taken out because they change shape: each becomes one flat list of lines,
      // while the totals and dates pass through unchanged.
      const { byPerson, byAgent, ...usage } = answer.reply
      return { status: 'ok', usage: { ...usage, byPerson: tabLines(byPerson), byAgent: tabLines(byAgent) } }
    },

    async billing(): Promise<OwnersAnswer<{ billing: Billing }>> {
      const answer = await askRoute(requests, {
        route: 'settings-billing',
        request: { method: 'GET', path: '/api/desktop/billing' },
        reply: BillingReply,
        refused: refusedUnlessAdmin,
      })
      if (answer.status !== 'ok') return answer
      // The meter is passed on whole with its `kind`, because the numbers that it carries depend
      // on that.
      const { plan, usage, seats, renewsOn } = answer.reply
      return { status: 'ok', billing: { planName: plan.name, meter: usage, seats, renewsOn } }
    },

    async models(): Promise<OwnersAnswer<{ models: ModelSettings }>> {
      const answer = await askRoute(requests, {
        route: 'settings-models',
        request: { method: 'GET', path: '/api/desktop/models' },
        reply: ModelsReply,
        refused: refusedUnlessAdmin,
      })
      // The reply's fields already have the names that the page uses, so it is returned without
      // renaming.
      return answer.status === 'ok' ? { status: 'ok', models: answer.reply } : answer
    },

    /** Cached photos are dropped whenever the sign-in changes. */
    setActive(signedIn: boolean) {
      // `requests.setActive` reports whether anything changed. A repeated `true`, as after a
      // refreshed session, keeps the photos, while signing out and in drops them, so the next
      // person doesn't get pictures cached for the last one.
      if (requests.setActive(signedIn)) photos.clear()
    },
  }
}

/** These routes name no record that could be missing, so any 404 means that the server lacks the route. */
function notAvailable(refusal: Refused) {
  // "not_found" is decided here, and any other code is left to `missingRoute`.
  return refusal.code === 'not_found' ? NOT_AVAILABLE : missingRoute(refusal)
}

/** A tab's rows, then one line for the omitted rows, then the unassigned credits. */
export function tabLines({ rows, rest, unassigned }: UsageTab): readonly CreditLine[] {
  // A copy, so that the lines pushed below don't end up in the reply's own `rows`.
  const lines: CreditLine[] = [...rows]
  // The locale is fixed, so a count of 1234 reads "1,234 more" whatever the computer's language.
  if (rest) lines.push({ label: `${rest.count.toLocaleString('en-US')} more`, detail: null, credits: rest.credits })
  // The API sends no `detail` with unassigned credits, but a line needs one, so it is set to null.
  if (unassigned) lines.push({ ...unassigned, detail: null })
  return lines
}
