import { z } from 'zod'
import type { Refused } from '../backend/api/api-answer'
import { offeredWorkspaces } from '../backend/api/create-calls-requests'
import { MAX_ATTEMPTS, MAX_WAIT_MS, RETRY_WAIT_MS, type VemraClient } from '../backend/api/create-vemra-client'
import { waitFor } from '../backend/api/send-once'
import type { Log } from '../backend/logger'
import type { WorkspaceChoiceStore } from '../backend/workspace/create-workspace-choice'
import type { CallToRecord, GetUploadToken, UploadAnswer, UploadRefusal } from './upload-answer'

const RECORDINGS_PATH = '/api/desktop/recordings'
/** In characters. */
const LIMITS = { platform: 64, title: 300, link: 2_048 }
/** The workspace may be closed to the person. */
const CLOSED_CODES: ReadonlySet<string | null> = new Set(['forbidden', 'workspace_archived'])

export const UPLOAD_COPY = {
  signInAgain: 'Sign in to Vemra again to record calls.',
  offline: "Vemra can't be reached. Check your connection and try again.",
  notAvailable: "Recording isn't available right now.",
  notetakerRecording: 'The notetaker is already recording it.',
  twoStep: 'Sign in again with your two-step code to record calls.',
  notAllowed: "You aren't allowed to record calls in this workspace.",
  notTurnedOn: "Call recording isn't turned on for this workspace.",
  tooMany: 'Too many recordings were started just now. Try again in a minute.',
  recordedElsewhere: 'It is already being recorded on another computer.',
  recordedBy: (name: string) => `${name} is already recording it.`,
}

const createdSchema = z.object({
  callSessionId: z.string(),
  uploadToken: z.string().min(1),
  soundOnly: z.boolean().default(false),
  recordedAnyway: z.boolean().default(false),
})
const notetakerSchema = z.object({ canRecordAnyway: z.boolean() })
const recordedBySchema = z.object({ recordedBy: z.string().trim().min(1) })
const retryableSchema = z.object({ retryable: z.boolean() })

type Deps = {
  /** Null when the app was built without an API address. */
  readonly vemra: Pick<VemraClient, 'send'> | null
  readonly workspace: Pick<WorkspaceChoiceStore, 'get' | 'options' | 'lost' | 'loseIfClosed'>
  readonly soundOnly: () => boolean
  /** Aborts when the person signs out. */
  readonly signal: () => AbortSignal
  readonly log: Log
  readonly wait?: (ms: number) => Promise<unknown>
}
type Options = { readonly soundOnly: boolean; readonly recordAnyway: boolean }
type Pass = Options & { readonly attempt: number; readonly workspaceId: string | null }
type Retry = { readonly retryInMs: number }

/** Has the product API create the call that a recording is uploaded to. Every refusal becomes a message to show. */
export function createVemraUploads({ vemra, workspace, soundOnly, signal, log, wait = waitFor }: Deps): GetUploadToken {
  function readCreated(body: unknown, pass: Pass): UploadAnswer {
    const created = createdSchema.safeParse(body)
    if (!created.success) {
      log.error('recorder.upload_reply_unreadable', { fields: created.error.issues.map(({ path }) => path.join('.')) })
      return refuse(UPLOAD_COPY.notAvailable)
    }
    const { uploadToken, ...facts } = created.data
    log.info('recorder.upload_created', { ...facts, attempt: pass.attempt, soundOnlyAsked: pass.soundOnly })
    return { ok: true, token: uploadToken, soundOnly: facts.soundOnly }
  }

  function readAlreadyRecording({ status, body }: Refused, { recordAnyway }: Pass): UploadRefusal {
    const notetaker = notetakerSchema.safeParse(body).data
    const canRecordAnyway = notetaker?.canRecordAnyway ?? false
    log.info('recorder.already_recording', { status, notetaker: Boolean(notetaker), canRecordAnyway, recordAnyway })
    if (!notetaker) return recordedElsewhere(body)
    return { ok: false, notetakerRecording: notetaker, message: UPLOAD_COPY.notetakerRecording }
  }

  function readRefusal(refused: Refused, pass: Pass): UploadRefusal | Retry {
    const { status, code, body, retryAfterMs } = refused
    if (code === 'already_recording') return readAlreadyRecording(refused, pass)
    log.warn('recorder.upload_not_created', { status, code, attempt: pass.attempt })
    const mayRetry = !pass.recordAnyway && pass.attempt < MAX_ATTEMPTS
    const retryIn = (ms: number | null) => (mayRetry && ms !== null && ms <= MAX_WAIT_MS ? { retryInMs: ms } : null)

    switch (code) {
      case 'workspace_required': {
        // The person chose one while the request was out, and wouldn't be asked a second time.
        if (mayRetry && pass.workspaceId === null && workspace.get()) return { retryInMs: 0 }
        const chooseFrom = offeredWorkspaces(body)
        if (chooseFrom.length > 0) return { ok: false, chooseFrom }
        break
      }
      case 'mfa_required':
        return refuse(UPLOAD_COPY.twoStep)
      case 'workspace_archived':
      case 'forbidden':
        // Never again without a workspace: the platform would take another one. After another choice the call can still
        // be recorded.
        return pass.workspaceId === null ? refuse(UPLOAD_COPY.notAllowed) : refuseForNow(UPLOAD_COPY.notAllowed)
      case 'not_found':
        return refuse(UPLOAD_COPY.notTurnedOn)
      case 'rate_limited':
        return retryIn(retryAfterMs) ?? refuseForNow(UPLOAD_COPY.tooMany)
      case 'upstream_error': {
        const isRetryable = retryableSchema.safeParse(body).data?.retryable
        return retryIn(isRetryable ? (retryAfterMs ?? RETRY_WAIT_MS) : null) ?? refuseForNow(UPLOAD_COPY.notAvailable)
      }
    }
    log.error('recorder.upload_unexpected_answer', { status, code })
    return refuse(UPLOAD_COPY.notAvailable)
  }

  /** A call is never recorded into another company unasked. */
  function askAfterLoss(): UploadRefusal {
    const chooseFrom = workspace.options()
    return chooseFrom.length > 0 ? { ok: false, chooseFrom } : refuseForNow(UPLOAD_COPY.notAllowed)
  }

  return async function getUploadToken(call, asked) {
    if (!vemra) return refuse(UPLOAD_COPY.notAvailable)
    const options = { soundOnly: soundOnly(), recordAnyway: asked?.recordAnyway ?? false }
    const until = signal()
    let workspaceId: string | null = null
    for (let attempt = 1; ; attempt++) {
      // A call stays where it began. Only one without a workspace takes what was chosen meanwhile.
      workspaceId ??= workspace.get()?.id ?? null
      if (workspaceId === null && workspace.lost()) return askAfterLoss()
      const pass = { ...options, attempt, workspaceId }
      const body = requestBody(call, pass.workspaceId, options)
      const answer = await vemra.send({ method: 'POST', path: RECORDINGS_PATH, body }, { until })
      if (answer.kind === 'signed-out') return refuse(UPLOAD_COPY.signInAgain)
      if (answer.kind === 'unreachable') return refuseForNow(UPLOAD_COPY.offline)
      if (answer.kind === 'ok') return readCreated(answer.body, pass)
      const outcome = readRefusal(answer, pass)
      if (workspaceId !== null && CLOSED_CODES.has(answer.code)) {
        const isChosen = workspaceId === workspace.get()?.id
        if (isChosen) await workspace.loseIfClosed(workspaceId, (request) => vemra.send(request, { until }))
        if (workspace.lost()) return askAfterLoss()
      }
      if ('ok' in outcome) return outcome
      if (outcome.retryInMs > 0) await wait(outcome.retryInMs)
    }
  }
}

/** Holds only the keys that have a value. */
function requestBody(call: CallToRecord, workspaceId: string | null, { soundOnly, recordAnyway }: Options) {
  const fields = {
    merchantId: workspaceId,
    meetingUrl: sendableLink(call.link),
    platform: tidy(call.platform, LIMITS.platform),
    title: tidy(call.meeting.title, LIMITS.title),
    soundOnly,
    recordAnyway,
  }
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value))
}

/** The API tells by the link whether somebody else records the same meeting. A link that it would refuse is left out. */
function sendableLink(link: string | null): string | null {
  if (!link || link.length > LIMITS.link || !URL.canParse(link)) return null
  const { protocol, username, password } = new URL(link)
  return protocol === 'https:' && !username && !password ? link : null
}

/** One line, cut between characters. */
function tidy(text: string | null, limit: number): string {
  const line = (text ?? '').replace(/[\s\p{Cc}]+/gu, ' ').trim()
  return [...line].slice(0, limit).join('').trimEnd()
}

function recordedElsewhere(body: unknown): UploadRefusal {
  const name = recordedBySchema.safeParse(body).data?.recordedBy
  return { ok: false, recordedElsewhere: name ? UPLOAD_COPY.recordedBy(name) : UPLOAD_COPY.recordedElsewhere }
}

function refuse(message: string): UploadRefusal {
  return { ok: false, message, retry: false }
}

function refuseForNow(message: string): UploadRefusal {
  return { ok: false, message, retry: true }
}
