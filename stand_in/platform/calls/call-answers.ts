import type { Person } from '../company/people'
import type { World } from '../routes'
import { photoAddress } from '../storage/picture-routes'
import { SCRIPTS } from './call-scripts'
import { CALL_TAGS, type RecordedCall } from './create-call-history'
import { stillAddress } from './meeting-stills'

const MINUTE_MS = 60_000
const DAY_MS = 24 * 60 * MINUTE_MS

/** A call as its card tells it. */
export function listItemOf(call: RecordedCall, viewer: Person, { backendUrl, now }: World) {
  const { todos, decisions } = SCRIPTS[call.script]
  const isDone = call.notes === 'succeeded'
  return {
    ...sharedFacts(call, viewer),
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
    tagSource: call.tag && 'agent',
    capturedRecently: call.live === null && now() - call.startedAt < DAY_MS,
    recorderJoinFailure: call.joinFailure,
    sections: { actionItems: call.notes, decisions: call.notes },
    actionItemCount: isDone ? todos.length : 0,
    decisionCount: isDone ? decisions.length : 0,
  }
}

/** A call with all that its page shows. */
export function callPageOf(call: RecordedCall, viewer: Person, { backendUrl, now }: World) {
  const script = SCRIPTS[call.script]
  const isDone = call.notes === 'succeeded'
  const fill = (text: string) => text.replaceAll('{client}', call.client?.name ?? 'The client')
  const speakers = [...call.team.map(({ name }) => name).slice(0, 2), ...call.guests]
  const speakerOf = (index: number) => speakers[index % speakers.length] ?? call.recorder.name
  const startOf = (line: number) => Math.round(((line + 0.02) / script.lines.length) * call.durationMs)
  const anchorOf = (line: number) => ({
    speaker: speakerOf(script.lines[line]?.[0] ?? 0),
    startMs: startOf(line),
    timestampLabel: null,
  })
  return {
    dto: {
      ...sharedFacts(call, viewer),
      callId: call.id,
      sessionStatus: call.live === 'recording' ? 'live' : call.live === 'processing' ? 'processing' : 'ready',
      recorderStoppable: call.live === 'recording',
      recorderPausable: call.live === 'recording',
      recorderFailureReason: call.joinFailure,
      recorderNeverJoined: call.joinFailure !== null,
      meetingPlatform: call.source,
      shareUrl: call.capture === 'fathom' ? `https://fathom.example.com/share/${call.id}` : null,
      mediaState: hasPicture(call) || call.audioOnly ? 'stored' : call.live === 'processing' ? 'fetching' : 'no_media',
      mediaMimeType: call.audioOnly ? 'audio/mp4' : 'video/mp4',
      mediaThumbnailUrl: hasPicture(call) ? stillAddress(backendUrl, call) : null,
      recordingSharedWith: 'team',
      agencyClientId: call.client?.id ?? null,
      clientName: call.client?.name ?? null,
      agencyClientSource: call.client && (call.clientProposed ? 'proposed' : 'person'),
      callTag: call.tag,
      callTagSource: call.tag && 'agent',
      participants: namesOf(call),
      participantMembers: membersOf(call, backendUrl),
      summaryMarkdown: isDone ? fill(script.summary) : null,
      transcriptRows:
        call.joinFailure || call.live
          ? []
          : script.lines.map(([speaker, text], index) => ({
              index,
              startMs: startOf(index),
              timestampLabel: null,
              speaker: speakerOf(speaker),
              text: fill(text),
            })),
      cortexCopyTruncated: false,
      structuredItems: !isDone
        ? []
        : [
            ...script.todos.map(({ text, line, owner = 0, dueInDays = 7 }) => ({
              section: 'actionItems',
              text,
              anchor: anchorOf(line),
              ownerName: speakerOf(owner),
              ownerMember: { avatarUrl: photoAddress(backendUrl, call.team[owner] ?? call.recorder) },
              dueDate: iso(call.startedAt + dueInDays * DAY_MS).slice(0, 10),
              review: null,
            })),
            ...script.decisions.map(({ text, line }) => ({
              section: 'decisions',
              text,
              anchor: anchorOf(line),
              review: null,
            })),
          ],
      sectionStatuses: ['summary', 'actionItems', 'decisions'].map((section) => ({
        section,
        status: isDone ? 'ok' : call.notes,
        flags: [],
      })),
      unattributedStagedTodoCount: 0,
      viewerMayReview: true,
      partial: false,
      startedAtISO: iso(call.startedAt),
      durationMs: call.live === 'recording' ? now() - call.startedAt : call.durationMs,
    },
    callsAreaOff: false,
    scorecardLink: null,
    denialConnectionNote: null,
    callTags: Object.values(CALL_TAGS),
  }
}

/** What the card and the page both tell. */
function sharedFacts(call: RecordedCall, viewer: Person) {
  return {
    title: call.title,
    startedAtISO: iso(call.startedAt),
    meetingSource: call.source,
    durationMs: call.live === 'recording' || call.joinFailure ? null : call.durationMs,
    viewerOwnsCall: call.recorder === viewer,
    provider: call.capture === 'fathom' ? 'fathom' : null,
    recorderSourceKind: ({ notetaker: 'bot', desktop: 'desktop_upload', fathom: null } as const)[call.capture],
    recordedByVemraRecorder: call.capture === 'desktop',
    recorderLive: call.live,
  }
}

export function hasPicture(call: RecordedCall): boolean {
  return !call.audioOnly && call.live === null && call.joinFailure === null
}

function namesOf({ team, guests }: RecordedCall) {
  return [...guests, ...team.map(({ name }) => name)]
}

function membersOf({ team, guests }: RecordedCall, backendUrl: string) {
  return [...guests.map(() => null), ...team.map((person) => ({ avatarUrl: photoAddress(backendUrl, person) }))]
}

function iso(at: number) {
  return new Date(at).toISOString()
}
