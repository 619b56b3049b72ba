/*
 * Shapes a recorded call into the two answers that the app reads: a short item for lists and the
 * full page. Both begin with sharedFields and take names, pictures and times from the same
 * helpers, so that they agree with each other. Findings come from contentOf and go out only when
 * the notes have succeeded. Nothing is stored here; the clock, the backend's address and the
 * memberships come from the platform's state.
 */
import { botStillWorking, CALL_SECTIONS, CALL_SOURCE_LABELS } from '../../../src/bridge/calls/call-values'
import { DAY_MS, MINUTE_MS } from '../../../src/bridge/time/time-units'
import type { Person } from '../company/people'
import type { PlatformState } from '../state'
import { photoAddress } from '../storage/picture-routes'
import { scorecardLinkOf } from './analyzer/call-scores'
import { reviewOf } from './call-actions'
import { type CallLine, clockOf, linesOf, spokenLineOf } from './call-lines'
import { contentOf, type Found } from './call-scripts'
import type { RecordedCall, Tag } from './create-call-history'
import { stillAddress } from './meeting-stills'
import { notetakerFields } from './notetaker-visit'
import { ownerAndDueOf } from './todo-tasks'
import { notesOn } from './write-transcript'

const NOTE_MS = 6 * MINUTE_MS

/** A call's item in the list response. */
export function listItemOf(call: RecordedCall, viewer: Person, { backendUrl, now }: PlatformState) {
  const { todos, decisions } = contentOf(call)
  // Until the notes succeed both counts are 0, and the status in sections is what tells this apart
  // from a call without findings.
  const isDone = call.notes === 'succeeded'
  // Later fields win, so a call that is being recorded reports the time since its start instead of
  // the durationMs from sharedFields. The scheduled start is rounded down to a quarter of an hour:
  // a call that began at 10:22 is given as 10:15.
  return {
    ...sharedFields(call, viewer),
    ...(call.live === 'recording' && { durationMs: now() - call.startedAt }),
    id: call.id,
    scheduledStartISO: iso(Math.floor(call.startedAt / (15 * MINUTE_MS)) * 15 * MINUTE_MS),
    thumbnailUrl: hasPicture(call) ? stillAddress(backendUrl, call) : null,
    isAudioOnly: call.audioOnly,
    people: namesOf(call).map((name) => ({ name })),
    peopleMembers: membersOf(call, backendUrl),
    peopleTotal: namesOf(call).length,
    recorderName: call.recorder.name,
    recorderMember: { avatarUrl: photoAddress(backendUrl, call.recorder) },
    tag: call.tag,
    tagSource: call.tag && call.tagSource,
    capturedRecently: call.live === null && now() - call.startedAt < DAY_MS,
    recorderJoinFailure: call.joinFailure,
    sections: { actionItems: call.notes, decisions: call.notes },
    actionItemCount: isDone ? todos.length : 0,
    decisionCount: isDone ? decisions.length : 0,
  }
}

/** The response for a call's page. */
export function callPageOf(
  call: RecordedCall,
  viewer: Person,
  state: PlatformState,
  callTags: readonly Tag[] | null = null,
) {
  const { backendUrl } = state
  const script = contentOf(call)
  const isDone = call.notes === 'succeeded'
  const fill = (text: string) => text.replaceAll('{client}', call.client?.name ?? 'The client')
  const notetaker = notetakerFields(call)
  // The same lines serve three places: liveLines while a call with a visit is live, transcriptRows
  // once botStillWorking no longer holds, and the anchors of the findings.
  const said = linesOf(state, call)
  // The order of the conditions decides. A notetaker that can be stopped makes the session live
  // whatever call.live says, and only after that does processing count. For the media, no_media is
  // left to a call that is over, is not audio only and has a joinFailure.
  return {
    dto: {
      ...sharedFields(call, viewer),
      callId: call.id,
      sessionStatus: notetaker.stoppable ? 'live' : call.live === 'processing' ? 'processing' : 'ready',
      recorderLive: notetaker.state,
      recorderFailureReason: notetaker.failureReason,
      recorderNeverJoined: notetaker.neverJoined,
      recorderStoppable: notetaker.stoppable,
      recorderPausable: notetaker.pausable,
      recorderPauseStartedAt: notetaker.pauseStartedAt,
      recorderLeftForPause: notetaker.leftForPause,
      recordingWithheldForPause: call.live === 'paused',
      ...(call.live && call.visit && { liveLines: said }),
      meetingPlatform: call.source === 'generic' ? 'Conference phone' : CALL_SOURCE_LABELS[call.source],
      shareUrl: call.capture === 'fathom' ? `https://fathom.example.com/share/${call.id}` : null,
      mediaState: hasPicture(call) || call.audioOnly ? 'stored' : call.live ? 'fetching' : 'no_media',
      mediaMimeType: call.audioOnly ? 'audio/mp4' : 'video/mp4',
      mediaThumbnailUrl: hasPicture(call) ? stillAddress(backendUrl, call) : null,
      recordingSharedWith: 'team',
      agencyClientId: call.client?.id ?? null,
      clientName: call.client?.name ?? null,
      agencyClientSource: call.client && (call.clientProposed ? 'proposed' : 'person'),
      callTag: call.tag,
      callTagSource: call.tag && call.tagSource,
      participants: namesOf(call),
      participantMembers: membersOf(call, backendUrl),
      summaryMarkdown: isDone ? summaryOf(call, fill(script.summary)) : null,
      transcriptRows: (botStillWorking(call.live) ? [] : said).map(({ speaker, startMs, text }, index) => ({
        index,
        startMs,
        timestampLabel: clockOf(startMs),
        speaker,
        text,
      })),
      cortexCopyTruncated: false,
      structuredItems: isDone ? structuredItemsOf(call, said, state) : [],
      sectionStatuses: CALL_SECTIONS.map((section) => ({
        section,
        status: isDone ? 'ok' : call.notes,
        flags: call.audioOnly ? ['speakers_unclear'] : [],
      })),
      unattributedStagedTodoCount: 0,
      viewerMayReview: state.company.membershipsOf(viewer).some(({ role }) => role !== 'guest'),
      partial: notetaker.leftForPause,
    },
    callsAreaOff: false,
    scorecardLink: scorecardLinkOf(call),
    denialConnectionNote: null,
    callTags,
  }
}

/** The fields shared by the list item and the page. */
function sharedFields(call: RecordedCall, viewer: Person) {
  // A duration of 0 is sent as null. The owner is compared by identity, so viewer must be the very
  // object that the call holds as its recorder; a copy with the same id would not own the call.
  return {
    title: call.title,
    startedAtISO: iso(call.startedAt),
    meetingSource: call.source,
    durationMs: call.durationMs || null,
    viewerOwnsCall: call.recorder === viewer,
    provider: call.capture === 'fathom' ? 'fathom' : null,
    recorderSourceKind: ({ notetaker: 'bot', desktop: 'desktop_upload', fathom: null } as const)[call.capture],
    recordedByVemraRecorder: call.capture === 'desktop',
    recorderLive: call.live,
  }
}

/** What the agents write about a call: its subject, and in a longer one what else was on the table. */
function summaryOf(call: RecordedCall, subject: string): string {
  // Asks for one note per full six minutes and for five at most: 20 minutes give 3, and 45 give 5
  // instead of 7. A call under six minutes, or one with a visit, keeps the subject alone.
  const others = call.visit ? [] : notesOn(call, Math.min(5, Math.floor(call.durationMs / NOTE_MS)))
  if (others.length === 0) return subject
  return `${subject}\n\n### Also on the table\n${others.map((note) => `- ${note}`).join('\n')}`
}

/**
 * Lists the findings in a fixed order: to-dos, decisions, blockers, questions. Only the first two
 * carry a review. Their index goes into the action's id, so it must be the position in contentOf's
 * own list; sorting or filtering before the map would attach verdicts to the wrong items.
 */
function structuredItemsOf(call: RecordedCall, lines: readonly CallLine[], state: PlatformState) {
  const { todos, decisions, blockers, questions } = contentOf(call)
  const item = (section: string, { text, line }: Found) => {
    const spoken = spokenLineOf(lines, line)
    // A finding without a spoken line keeps its section and text, and its anchor stays empty.
    const anchor = spoken && {
      speaker: spoken.speaker,
      startMs: spoken.startMs,
      timestampLabel: clockOf(spoken.startMs),
    }
    return { section, text, anchor }
  }
  return [
    ...todos.map((todo, at) => {
      // The name and the member are sent separately, so an owner can be named without a picture
      // when there is no member.
      const { ownerName, member, dueDate } = ownerAndDueOf(call, todo)
      return {
        ...item('actionItems', todo),
        ownerName,
        ownerMember: member && { avatarUrl: photoAddress(state.backendUrl, member) },
        dueDate,
        review: reviewOf(call, 'todos', at, state.now()),
      }
    }),
    ...decisions.map((found, at) => ({
      ...item('decisions', found),
      review: reviewOf(call, 'decisions', at, state.now()),
    })),
    ...blockers.map((found) => item('blockers', found)),
    ...questions.map((found) => item('questions', found)),
  ]
}

/**
 * The thumbnails of the list and the page and the mediaState all ask here, so they can't disagree.
 * A call has no picture while it is live in any state, paused and processing included.
 */
function hasPicture(call: RecordedCall): boolean {
  return !call.audioOnly && call.live === null && call.joinFailure === null
}

/**
 * Guests come first, then the team. membersOf must keep the same order, because the two lists are
 * matched only by position.
 */
function namesOf({ team, guests }: RecordedCall) {
  return [...guests, ...team.map(({ name }) => name)]
}

function membersOf({ team, guests }: RecordedCall, backendUrl: string) {
  // A guest has no picture but still takes a place: two guests and one colleague give null, null
  // and one address.
  return [...guests.map(() => null), ...team.map((person) => ({ avatarUrl: photoAddress(backendUrl, person) }))]
}

/**
 * Throws a RangeError when the time is NaN, so a call needs a valid startedAt before it can be
 * listed.
 */
function iso(at: number) {
  return new Date(at).toISOString()
}
