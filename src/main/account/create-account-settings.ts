import type {
  Billing,
  FacesAnswer,
  ModelSettings,
  OwnersAnswer,
  Profile,
  TeamMember,
  Usage,
  WorkspaceDetails,
} from '../../bridge/account/account-settings'
import type { ServiceAnswer } from '../../bridge/service-answer'
import type { ApiFailure } from '../backend/api/api-answer'
import { askRoute, missingRoute } from '../backend/api/ask-route'
import { type Asked, type Requests, workspaceRefusal } from '../backend/api/create-calls-requests'
import type { PeoplePhotos } from '../backend/pictures/create-people-photos'
import { BillingReply, ModelsReply, ProfileReply, TeamReply, UsageReply, WorkspaceReply } from './account-replies'
import { tabLines } from './tab-lines'

const NOT_AVAILABLE = { status: 'not-available' } as const

type Deps = { readonly requests: Requests; readonly photos: PeoplePhotos }

/** Who the signed-in person is, with whom they work, and what their workspace uses. It only reads. */
export function createAccountSettings({ requests, photos }: Deps) {
  const refused = (route: string, answer: ApiFailure, asked: Asked) =>
    workspaceRefusal(requests, route, answer, asked, missingRoute) ?? NOT_AVAILABLE

  /** Here a 403 can also mean that the person is a member like most. */
  const refusedToMembers = (route: string, answer: ApiFailure, asked: Asked) =>
    requests.refusal(route, answer, asked, (refusal) => {
      const { status, code } = refusal
      if (status === 403 && code === 'admin_only') return { status: 'owners-and-admins-only' } as const
      if (status === 403 && code === 'forbidden') {
        requests.forgetPick(asked)
        return { status: 'forbidden' } as const
      }
      return missingRoute(refusal)
    }) ?? NOT_AVAILABLE

  async function profile(): Promise<ServiceAnswer<{ profile: Profile }>> {
    const answer = await askRoute(requests, {
      route: 'settings-profile',
      request: { method: 'GET', path: '/api/desktop/me' },
      reply: ProfileReply,
      refused,
    })
    if (answer.status !== 'ok') return answer
    const { avatarUrl, timezone, ...person } = answer.reply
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
    const members = answer.reply.members.map(async ({ avatarUrl, ...member }) => ({
      ...member,
      photo: await photos.get(avatarUrl),
    }))
    return { status: 'ok', members: await Promise.all(members) }
  }

  return {
    profile,
    team,

    /** Someone who may not see the team still gets their own face. */
    async faces(): Promise<FacesAnswer> {
      const [me, others] = await Promise.all([profile(), team()])
      if (me.status !== 'ok' && others.status !== 'ok') return others
      const members = others.status === 'ok' ? others.members : []
      const people = members.flatMap(({ userId, photo }) => (photo ? [[userId.toLowerCase(), photo]] : []))
      return {
        status: 'ok',
        faces: { own: me.status === 'ok' ? me.profile.photo : null, people: Object.fromEntries(people) },
      }
    },

    async workspace(): Promise<OwnersAnswer<{ workspace: WorkspaceDetails }>> {
      const answer = await askRoute(requests, {
        route: 'settings-workspace',
        request: { method: 'GET', path: '/api/desktop/workspace' },
        reply: WorkspaceReply,
        refused: refusedToMembers,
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
      const { byPerson, byAgent, ...usage } = answer.reply
      return { status: 'ok', usage: { ...usage, byPerson: tabLines(byPerson), byAgent: tabLines(byAgent) } }
    },

    async billing(): Promise<OwnersAnswer<{ billing: Billing }>> {
      const answer = await askRoute(requests, {
        route: 'settings-billing',
        request: { method: 'GET', path: '/api/desktop/billing' },
        reply: BillingReply,
        refused: refusedToMembers,
      })
      if (answer.status !== 'ok') return answer
      const { plan, usage, seats, renewsOn } = answer.reply
      return { status: 'ok', billing: { planName: plan.name, meter: usage, seats, renewsOn } }
    },

    async models(): Promise<OwnersAnswer<{ models: ModelSettings }>> {
      const answer = await askRoute(requests, {
        route: 'settings-models',
        request: { method: 'GET', path: '/api/desktop/models' },
        reply: ModelsReply,
        refused: refusedToMembers,
      })
      return answer.status === 'ok' ? { status: 'ok', models: answer.reply } : answer
    },

    /** No photo outlives the sign-in under which it was read. */
    setActive(signedIn: boolean) {
      if (requests.setActive(signedIn)) photos.clear()
    },
  }
}
