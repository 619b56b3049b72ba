/*
 * Accepts a request to record a call, and lets a command decide who else is already recording. The
 * command puts one of the `ALREADY_RECORDING` forms into the platform's state, and later requests
 * are refused with it until another form is set. A request that goes through adds a complete call
 * to the call store at once, with a time from which it counts as ready.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { appNamed } from '../../../src/main/recorder/engine/app-named'
import { callStore } from '../calls/call-store'
import { callDefaults, type RecordedCall, wholeRounds } from '../calls/create-call-history'
import { PEOPLE } from '../company/people'
import type { Command, Domain } from '../domain'
import { membersOnly } from '../members-only'
import { type Answer, json, type ProductRequest, type Route, refuse, withBody } from '../route'
import { defineStore, type PlatformState } from '../state'

/** Nothing is uploaded to this platform, so it can't tell when a recording ends. */
const READY_AFTER_MS = 60_000
/** Who the sample transcript gives the other voices. */
const GUESTS = ['Henrik Dahl', 'Sunniva Lie']

/** What "already_recording" carries, by who else records the call. */
const ALREADY_RECORDING = {
  notetaker: { canRecordAnyway: true },
  'notetaker-only': { canRecordAnyway: false },
  colleague: { recordedBy: PEOPLE.idris.name },
  elsewhere: {},
  off: null,
}

/**
 * Reads just the workspace from the body; the other fields are checked in a second pass by
 * `recordingSchema`.
 */
const workspaceSchema = z.object({ merchantId: z.string().optional() })
const recordingSchema = z.object({
  meetingUrl: z.url().optional(),
  platform: z.string().optional(),
  title: z.string().optional(),
  soundOnly: z.boolean().default(false),
  recordAnyway: z.boolean().default(false),
})
type RecordingRequest = ProductRequest & { readonly body: z.infer<typeof recordingSchema> }

/**
 * Null means that nobody else records, which is how a platform starts.
 */
const recorderOptions = defineStore((): { alreadyRecording: object | null } => ({ alreadyRecording: null }))

const alreadyRecordingCommand: Command = {
  usage: 'already-recording <who>',
  help: `who else records the calls on this computer: ${Object.keys(ALREADY_RECORDING).join(', ')}`,
  run([who], state) {
    const form = Object.entries(ALREADY_RECORDING).find(([name]) => name === who)
    // Tests the entry and not its value, because `off` is a valid name whose value is null.
    if (!form) return null
    recorderOptions(state).alreadyRecording = form[1]
    return `Already recording: ${who}`
  },
}

export const recorderDomain = {
  // Registered as a public route because the workspace isn't in the query yet when the request
  // arrives.
  publicRoutes: (state) => [recordingsRoute(state)],
  commands: [alreadyRecordingCommand],
} satisfies Domain

/** The one product route that names its workspace in the body, so it applies the members' check itself. */
function recordingsRoute(state: PlatformState): Route {
  const route = membersOnly(state)({
    method: 'POST',
    path: '/api/desktop/recordings',
    answer: withBody(recordingSchema, (request) => createRecording(request, state)),
  })
  // Copies `merchantId` from the body into the query before the members' check runs. The raw bytes
  // are passed along unchanged, so the inner `withBody` can parse the same body again. Any query
  // the request came with is replaced.
  return {
    ...route,
    answer: withBody(workspaceSchema, (request) =>
      route.answer({ ...request, query: new URLSearchParams(request.body) }),
    ),
  }
}

function createRecording({ person, workspace, body }: RecordingRequest, state: PlatformState): Answer {
  const { alreadyRecording } = recorderOptions(state)
  // Compares by identity, which works because the command stores the table's own object. A copy
  // with the same content would not match.
  const recordedAnyway = body.recordAnyway && alreadyRecording === ALREADY_RECORDING.notetaker
  // The form becomes the details of the refusal: `colleague` adds a name, while `elsewhere` is an
  // empty object, which is truthy and so still refuses. Only `off` lets an ordinary request pass.
  if (alreadyRecording && !recordedAnyway) return refuse(409, 'already_recording', alreadyRecording)

  // The notes are marked as succeeded from the start, but the call store shows the call as
  // processing until `readyAt`, one minute from now. A platform name that is missing or not
  // recognised gives the source `generic`.
  const call: RecordedCall = {
    ...callDefaults(randomUUID(), [person]),
    title: body.title ?? null,
    guests: GUESTS,
    source: appNamed(body.platform ?? '') ?? 'generic',
    startedAt: state.now(),
    durationMs: wholeRounds(4 * 60_000),
    capture: 'desktop',
    audioOnly: body.soundOnly,
    notes: 'succeeded',
    hasEveryFinding: true,
    readyAt: state.now() + READY_AFTER_MS,
    workspaceId: workspace.id,
  }
  callStore(state).add(call)
  // `recordedAnyway` is true only if a notetaker was really overruled; sending `recordAnyway`
  // while nobody else records gives false.
  return json({ callSessionId: call.id, uploadToken: randomUUID(), soundOnly: body.soundOnly, recordedAnyway }, 201)
}
