/*
 * Sends the notetaker to a meeting, and looks up the title that the calendar has for a link. Both
 * functions parse the link first and answer without a request if it can't be used, though in
 * different ways: `recordCall` names the problem, `recordCallTitle` just has no title. Refusals of
 * a sending are sorted by `sendRefused`.
 */
import { z } from 'zod'
import { id, shortText } from '../../bridge/calls/call-fields'
import { parseMeetingLink } from '../../bridge/calls/parse-meeting-link'
import { orNull } from '../../bridge/or-null'
import type { Refused } from '../backend/api/api-answer'
import { askFields, askRoute } from '../backend/api/ask-route'
import type { Requests } from '../backend/api/create-calls-requests'
import { mapWorkspaceRefusal } from '../backend/api/refusals'

const MEETINGS_PATH = '/api/desktop/meetings'
/**
 * Keyed both by the reasons of `parseMeetingLink` and by the server's codes, so a caller sees the
 * same status whichever side turned the link down.
 */
const LINK_REFUSALS = {
  unsupported_platform: { status: 'unsupported-platform' },
  missing_meeting_code: { status: 'missing-meeting-code' },
} as const

const started = z.object({ status: z.literal('started'), title: orNull(shortText) })
/**
 * The body of a 409 that has no code. It only counts if it names the existing call.
 */
const conflict = z.object({ status: z.string(), callSessionId: id })

/** Sends the notetaker to a meeting by its link. */
export function createRecordCall(requests: Requests) {
  return {
    /** After "unavailable" the notetaker may be on its way, so nothing is sent again. */
    async recordCall({ meetingUrl, title }: { readonly meetingUrl: string; readonly title?: string }) {
      // The parsed link serves as a check here; the body carries the address as it was given. A
      // title of spaces alone is left out, but " Sync " is sent with its spaces.
      const link = parseMeetingLink(meetingUrl)
      if (!link.ok) return LINK_REFUSALS[link.reason]
      const answer = await askRoute(requests, {
        route: 'record-call',
        request: {
          method: 'POST',
          path: `${MEETINGS_PATH}/record`,
          body: { meetingUrl, ...(title?.trim() && { title }) },
        },
        reply: started,
        refused: mapWorkspaceRefusal(requests, sendRefused),
      })
      return answer.status === 'ok' ? answer.reply : answer
    },

    /** The title of the calendar's meeting with this link. Only the link's key is sent, never its passcode. */
    async recordCallTitle(meetingUrl: string) {
      const link = parseMeetingLink(meetingUrl)
      // A link that can't be read is no error here, since a missing title stops nobody.
      if (!link.ok) return { status: 'ok', title: null } as const
      return askFields(requests, {
        route: 'record-call-title',
        request: { method: 'GET', path: `${MEETINGS_PATH}/match`, query: { meetingUrl: `https://${link.key}` } },
        reply: z.object({ title: orNull(shortText) }),
      })
    },
  }
}

function sendRefused({ status, code, body }: Refused) {
  if (code === 'unsupported_platform' || code === 'missing_meeting_code') return LINK_REFUSALS[code]
  if (code === 'try_again') return { status: 'try-again' } as const
  // A 409 with a code is left to the general mapping. An unreadable body gives undefined, and so
  // ends there too.
  const existing = status === 409 && !code ? conflict.safeParse(body).data : undefined
  if (!existing) return null
  // Only "already_scheduled" passes on the call's id; every other status in such a body counts as
  // already recording.
  return existing.status === 'already_scheduled'
    ? ({ status: 'already-scheduled', callSessionId: existing.callSessionId } as const)
    : ({ status: 'already-recording' } as const)
}
