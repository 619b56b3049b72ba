/*
 * Sends the notetaker to a meeting link and looks up the link's title in the calendar. Links are
 * compared by their parsed key, not as text. A request passes two checks, against planned calls
 * and against a call still running, before a new call is added to the call store. The id of that
 * call is remembered for each workspace and link, which is what the second check reads.
 */
import { z } from 'zod'
import { parseMeetingLink } from '../../../src/bridge/calls/parse-meeting-link'
import { callStore } from '../calls/call-store'
import { callDefaults } from '../calls/create-call-history'
import { json, type ProductRoute, refuse, withBody } from '../route'
import { defineStore, type PlatformState } from '../state'

type CalendarMeeting = { readonly id: string; readonly title: string | null; readonly meetingUrl: string }

const sendBody = z.object({ meetingUrl: z.string(), title: z.string().optional() })

/** The call that the notetaker was last sent to, by workspace and link. */
const sentCalls = defineStore(() => new Map<string, string>())

/** Sending the notetaker by a link, and finding the link's meeting in the calendar. */
export function recordRoutes(state: PlatformState, calendar: () => readonly CalendarMeeting[]): ProductRoute[] {
  // The first test rules out links that can't be parsed. Without it two such links would both give
  // null and count as equal.
  const meetingAt = (url: string) =>
    calendar().find(({ meetingUrl }) => keyOf(meetingUrl) && keyOf(meetingUrl) === keyOf(url))
  return [
    {
      method: 'GET',
      path: '/api/desktop/meetings/match',
      answer: ({ query }) => json({ title: meetingAt(query.get('meetingUrl') ?? '')?.title ?? null }),
    },
    {
      method: 'POST',
      path: '/api/desktop/meetings/record',
      answer: withBody(sendBody, ({ person, workspace, body: { meetingUrl, title = null } }) => {
        const link = parseMeetingLink(meetingUrl)
        if (!link.ok) return refuse(400, link.reason)
        const calls = callStore(state)
        const meetingId = meetingAt(meetingUrl)?.id
        if (calls.planned.some(({ id }) => id === meetingId)) {
          return json({ status: 'already_scheduled', callSessionId: meetingId }, 409)
        }
        // The workspace is part of the key, so two workspaces can each send a notetaker to the
        // same meeting.
        const sentKey = `${workspace.id} ${link.key}`
        // A call blocks another one until its visit has `left` set; after that the link can be
        // used again.
        const running = calls.find(sentCalls(state).get(sentKey))
        if (running && !running.visit?.left)
          return json({ status: 'already_recording', callSessionId: running.id }, 409)

        // The time is part of the seed, so a later call to the same link starts from a different
        // one.
        const call = callDefaults(`${sentKey} ${state.now()}`, [person])
        sentCalls(state).set(sentKey, call.id)
        calls.add({
          ...call,
          title,
          workspaceId: workspace.id,
          source: link.platform,
          startedAt: state.now(),
          durationMs: 0,
          notes: 'not_attempted',
          visit: { pauses: [], left: null },
        })
        return json({ status: 'started', title }, 201)
      }),
    },
  ]
}

function keyOf(url: string) {
  const link = parseMeetingLink(url)
  return link.ok ? link.key : null
}
