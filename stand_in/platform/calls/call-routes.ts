import type { Person } from '../company/people'
import { json, type ProductRoute, refuse } from '../route'
import type { PlatformState } from '../state'
import { callPageOf, listItemOf } from './call-answers'
import { callStore } from './call-store'
import { CALL_TAGS, type RecordedCall } from './create-call-history'
import { recordingLinks } from './recording/recording-routes'

const PAGE_SIZE = 40
/** The tag filter's value for untagged calls. */
const NO_TAG = 'none'

export function callRoutes(state: PlatformState): ProductRoute[] {
  const { company, now } = state

  return [
    {
      method: 'GET',
      path: '/api/desktop/calls',
      answer({ person, workspace, query }) {
        const { tidewell } = company.workspaces
        const recorded = callStore(state)
          .all()
          .filter(({ workspaceId = tidewell.id }) => workspaceId === workspace.id)
        if (workspace !== tidewell && recorded.length === 0) return json(emptyPage(query))
        const mine = recorded.filter((call) => isMine(call, person))
        const tab = query.get('tab') === 'team' ? 'team' : 'my'
        const listed = applyFilters(tab === 'team' ? recorded : mine, query)
        const from = Number(query.get('cursor') ?? 0)
        const next = from + PAGE_SIZE
        return json({
          ...emptyPage(query),
          comingUp: callStore(state)
            .planned.filter(
              ({ team, startedAt }) => workspace === tidewell && team.includes(person) && startedAt > now(),
            )
            .map(({ id, title, startedAt }) => ({ id, title, scheduledStartISO: new Date(startedAt).toISOString() })),
          tagCount: Object.keys(CALL_TAGS).length,
          canManageTags: person === company.people[0],
          result: {
            items: listed.slice(from, next).map((call) => listItemOf(call, person, state)),
            nextCursor: next < listed.length ? String(next) : null,
            totalCount: listed.length,
            myCount: mine.length,
            teamCount: recorded.length,
            monthCounts: countEach(listed.map(monthOf)),
            clientOptions: company.clients.map(({ id, name }) => ({ id, name })),
            clientOptionsOmitted: 0,
            tagOptions: Object.values(CALL_TAGS).map(({ id, name }) => ({ id, name })),
            captureOptions: ['notetaker', 'desktop', 'fathom'],
            monthOptions: [...new Set(recorded.map(monthOf))],
          },
        })
      },
    },
    {
      method: 'GET',
      path: '/api/desktop/calls/:id',
      answer({ person, params }) {
        const call = callStore(state).find(params.id)
        return call ? json(callPageOf(call, person, state)) : refuse(404, 'not_found')
      },
    },
    {
      method: 'GET',
      path: '/api/desktop/calls/:id/media-url',
      answer({ params }) {
        const call = callStore(state).find(params.id)
        if (!call || call.live || call.joinFailure) return refuse(404, 'not_found')
        return json(recordingLinks(state).issue(call.audioOnly ? 'm4a' : 'mp4', call.durationMs))
      },
    },
  ]
}

/** The field that each filter compares. */
const FILTER_FIELDS: Readonly<Record<string, (call: RecordedCall) => string | undefined>> = {
  capture: ({ capture }) => capture,
  month: monthOf,
  tag: ({ tag }) => tag?.id ?? NO_TAG,
  client: ({ client }) => client?.id,
}

function applyFilters(calls: readonly RecordedCall[], query: URLSearchParams): readonly RecordedCall[] {
  return Object.entries(FILTER_FIELDS).reduce((left, [key, fieldOf]) => {
    const wanted = query.get(key)
    return wanted ? left.filter((call) => fieldOf(call) === wanted) : left
  }, calls)
}

function isMine({ team }: RecordedCall, person: Person): boolean {
  return team.includes(person)
}

function monthOf({ startedAt }: RecordedCall): string {
  return new Date(startedAt).toISOString().slice(0, 7)
}

function countEach(keys: readonly string[]): Record<string, number> {
  const counts: Record<string, number> = {}
  for (const key of keys) counts[key] = (counts[key] ?? 0) + 1
  return counts
}

function emptyPage(query: URLSearchParams) {
  return {
    tab: query.get('tab') ?? 'my',
    capture: query.get('capture'),
    month: query.get('month'),
    tag: query.get('tag'),
    client: query.get('client'),
    recorderEnabled: true,
    comingUp: [],
    playlistCount: 0,
    tagCount: 0,
    canManageTags: false,
    result: {
      items: [],
      nextCursor: null,
      totalCount: 0,
      myCount: 0,
      teamCount: 0,
      monthCounts: {},
      clientOptions: [],
      clientOptionsOmitted: 0,
      tagOptions: [],
      captureOptions: [],
      monthOptions: [],
    },
  }
}
