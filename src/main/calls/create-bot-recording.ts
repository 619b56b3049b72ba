/*
 * Reads the live state of the notetaker and pauses, resumes or stops it. The four methods go
 * through `askRoute`, which checks the reply against a schema and passes failures to
 * `callRefusal`. The three actions share one request shape and add rules of their own, so that a
 * refusal such as "already paused" comes back as a conflict with its reason.
 */
import { z } from 'zod'
import { botLive } from '../../bridge/calls/bot-live'
import { pauseStart } from '../../bridge/calls/call-record'
import type { ApiRequest, Refused } from '../backend/api/api-answer'
import { askRoute } from '../backend/api/ask-route'
import type { Requests } from '../backend/api/create-calls-requests'
import { callPath } from './call-path'
import { callRefusal } from './call-refusal'

/** The page polls every few seconds. */
const LIVE_TIMEOUT_MS = 8_000
/** The notetaker acts in the meeting before it answers. */
const ACTION_TIMEOUT_MS = 30_000

/** Refusals that report the notetaker's state rather than an error. */
const PAUSE_CONFLICTS = ['already_ended', 'already_paused', 'not_recording', 'pause_unconfirmed'] as const
/**
 * Each action has its own list. `not_paused`, for instance, is a conflict for a resume only.
 */
const RESUME_CONFLICTS = ['already_ended', 'not_paused', 'pause_unconfirmed'] as const
const STOP_CONFLICTS = ['already_ended', 'not_recording', 'stopping'] as const

/**
 * A pause can succeed in two ways, and only the first has a start time to resume with.
 */
const pauseReply = z.discriminatedUnion('status', [
  z.object({ status: z.literal('paused'), pauseStartedAt: pauseStart }),
  z.object({ status: z.literal('left_for_pause') }),
])
const resumeReply = z.object({ status: z.literal('recording') })
const stopReply = z.object({ status: z.literal('stopped') })

/** The notetaker in a running meeting. */
export function createBotRecording(requests: Requests) {
  return {
    /** Its state, and the lines after the one whose `order` is the cursor. Without a cursor, all lines. */
    async botLive(callId: string, cursor: number | null) {
      // The cursor is compared with null, so 0 is a real cursor and is sent as `after=0`.
      const answer = await askRoute(requests, {
        route: 'bot-live',
        request: {
          method: 'GET',
          path: `${callPath(callId)}/live`,
          ...(cursor !== null && { query: { after: String(cursor) } }),
          timeoutMs: LIVE_TIMEOUT_MS,
        },
        reply: botLive,
        refused: callRefusal(requests),
      })
      return answer.status === 'ok' ? { status: answer.status, live: answer.reply } : answer
    },

    // Conflicts are tried before the rule about recorded members. Where neither fits,
    // `callRefusal` decides.
    async pauseBot(callId: string) {
      const answer = await askRoute(requests, {
        route: 'bot-pause',
        request: actionRequest(callId, 'pause'),
        reply: pauseReply,
        refused: callRefusal(requests, (refused) => conflictOf(PAUSE_CONFLICTS, refused) ?? notRecordedMember(refused)),
      })
      if (answer.status !== 'ok') return answer
      const { reply } = answer
      // A paused reply goes on as it is, with its start time. The other status is only respelled
      // with hyphens.
      return reply.status === 'paused' ? reply : ({ status: 'left-for-pause' } as const)
    },

    /** Takes the start of the pause exactly as the server sent it. */
    async resumeBot(callId: string, pauseStartedAt: string) {
      // The start goes into the body as the string it came in. The rules for refusals are those of
      // a pause, with the resume list.
      const answer = await askRoute(requests, {
        route: 'bot-resume',
        request: { ...actionRequest(callId, 'resume'), body: { pauseStartedAt } },
        reply: resumeReply,
        refused: callRefusal(
          requests,
          (refused) => conflictOf(RESUME_CONFLICTS, refused) ?? notRecordedMember(refused),
        ),
      })
      return answer.status === 'ok' ? answer.reply : answer
    },

    // Has no rule for `not_recorded_member`, so that code falls through to the general refusals.
    async stopBot(callId: string) {
      const answer = await askRoute(requests, {
        route: 'bot-stop',
        request: actionRequest(callId, 'stop'),
        reply: stopReply,
        refused: callRefusal(requests, (refused) => conflictOf(STOP_CONFLICTS, refused)),
      })
      return answer.status === 'ok' ? answer.reply : answer
    },
  }
}

/**
 * For call `1` and `pause` this gives a POST to `/api/desktop/calls/1/pause-recording`. A resume
 * adds its body to the result.
 */
function actionRequest(callId: string, action: 'pause' | 'resume' | 'stop'): ApiRequest {
  return { method: 'POST', path: `${callPath(callId)}/${action}-recording`, timeoutMs: ACTION_TIMEOUT_MS }
}

/**
 * Looks at the code alone, not the HTTP status. It returns the entry from the list, which gives
 * `reason` the narrow type of that list. A code that is not listed gives null, so the next rule
 * gets its turn.
 */
function conflictOf<Code extends string>(codes: readonly Code[], { code }: Refused) {
  const reason = codes.find((known) => known === code)
  return reason ? ({ status: 'conflict', reason } as const) : null
}

/** Only the people being recorded may pause it. */
function notRecordedMember({ status, code }: Refused) {
  // Both must match; another 403 is left to the general rules.
  return status === 403 && code === 'not_recorded_member' ? ({ status: 'not-recorded-member' } as const) : null
}
