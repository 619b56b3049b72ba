/*
 * Answers the app's three read requests for calls: the list, one call's page and a link to its
 * recording. The handlers take their calls from `callStore`, which has already dropped what the
 * person may not see. The list then narrows step by step: workspace, tab, filters, one page. Its
 * counts are taken at different steps, so the order of these steps matters.
 */
import { json, type ProductRoute, refuse } from '../route'
import type { PlatformState } from '../state'
import { callPageOf, listItemOf } from './call-answers'
import { callStore, isMine } from './call-store'
import type { RecordedCall } from './create-call-history'
import { playlistsOf } from './organizing/playlist-routes'
import { mayManageTags, tagOptionsFor, tagsOf } from './organizing/tag-store'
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
      answer(request) {
        const { person, workspace, query } = request
        const { tidewell } = company.workspaces
        const recorded = callStore(state).visibleTo(request)
        // Spread into both answers below, so that a workspace without calls still gets its
        // playlist and tag counts.
        const organizing = {
          playlistCount: playlistsOf(state, workspace).length,
          tagCount: tagsOf(state, workspace).tags.length,
          canManageTags: mayManageTags(request),
        }
        // Tidewell goes on even without visible calls, because its planned meetings and filter
        // options still have to be filled in.
        if (workspace !== tidewell && recorded.length === 0) return json({ ...emptyPage(query), ...organizing })
        // Worked out for either tab: `myCount` and `teamCount` are sizes before filtering,
        // `totalCount` is the size after it.
        const mine = recorded.filter((call) => isMine(call, person))
        const tab = query.get('tab') === 'team' ? 'team' : 'my'
        const listed = applyFilters(tab === 'team' ? recorded : mine, query)
        // The cursor is the last call's id. The app reads its later pages again once the first page ends elsewhere.
        const from = listed.findIndex(({ id }) => id === query.get('cursor')) + 1
        // With 95 calls and pages of 40, the slices start at 0, 40 and 80. The last one has `next`
        // at 120, past the end, so its cursor is null. An unknown or absent cursor gives index -1
        // and so the first page.
        const next = from + (state.options.callsPerPage ?? PAGE_SIZE)
        return json({
          ...emptyPage(query),
          comingUp: callStore(state)
            .planned.filter(
              ({ team, startedAt }) => workspace === tidewell && team.includes(person) && startedAt > now(),
            )
            .map(({ id, title, startedAt }) => ({ id, title, scheduledStartISO: new Date(startedAt).toISOString() })),
          ...organizing,
          result: {
            items: listed.slice(from, next).map((call) => listItemOf(call, person, state)),
            nextCursor: next < listed.length ? listed[next - 1]?.id : null,
            totalCount: listed.length,
            myCount: mine.length,
            teamCount: recorded.length,
            monthCounts: countEach(listed.map(monthOf)),
            clientOptions: company.clients.map(({ id, name }) => ({ id, name })),
            clientOptionsOmitted: 0,
            tagOptions: tagOptionsFor(state, request) ?? undefined,
            captureOptions: ['notetaker', 'desktop', 'fathom'],
            monthOptions: [...new Set(recorded.map(monthOf))],
          },
        })
      },
    },
    {
      method: 'GET',
      path: '/api/desktop/calls/:id',
      answer(request) {
        // A call that the person may not see gets the same answer as one that doesn't exist.
        const call = callStore(state).named(request)
        if (!call) return refuse(404, 'not_found')
        return json(callPageOf(call, request.person, state, tagOptionsFor(state, request)))
      },
    },
    {
      method: 'GET',
      path: '/api/desktop/calls/:id/media-url',
      answer(request) {
        const call = callStore(state).named(request)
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
  // A call without a client yields undefined, which equals no query text, so setting this filter
  // drops it.
  client: ({ client }) => client?.id,
}

/**
 * Filters add up: a call must pass each one that is set. An absent or empty parameter filters
 * nothing. The order of the calls stays, which the cursor relies on.
 */
function applyFilters(calls: readonly RecordedCall[], query: URLSearchParams): readonly RecordedCall[] {
  return Object.entries(FILTER_FIELDS).reduce((left, [key, fieldOf]) => {
    const wanted = query.get(key)
    return wanted ? left.filter((call) => fieldOf(call) === wanted) : left
  }, calls)
}

function monthOf({ startedAt }: RecordedCall): string {
  // Year and month in UTC, such as 2031-04. The filter, the counts and the options share this key.
  return new Date(startedAt).toISOString().slice(0, 7)
}

function countEach(keys: readonly string[]): Record<string, number> {
  const counts: Record<string, number> = {}
  for (const key of keys) counts[key] = (counts[key] ?? 0) + 1
  return counts
}

/**
 * Both the whole answer for an empty workspace and the base of a filled one. The spread is
 * shallow, so a filled `result` replaces this one entirely and must name each field itself.
 */
function emptyPage(query: URLSearchParams) {
  return {
    tab: query.get('tab') ?? 'my',
    capture: query.get('capture'),
    month: query.get('month'),
    tag: query.get('tag'),
    client: query.get('client'),
    recorderEnabled: true,
    comingUp: [],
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
