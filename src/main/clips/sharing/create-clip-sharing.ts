// A clip's share state is its running job's, else what its last job ended with, else what the index says of its copy.
// Jobs and deletions of one clip take turns: a stopped job may still have a request in flight when the next begins.
import type { ClipShareChange, ClipShareState, ClipSharingAvailability } from '../../../bridge/clips/clip'
import { errorMessage, errorWithoutLinks } from '../../backend/error-message'
import type { ClipRemoteRecord } from '../library/clip-record'
import { NO_SUCH_CLIP } from '../library/load-clip-index'
import { CLIP_SHARE_MESSAGES } from './clip-share-messages'
import { type AskedFor, type UploadDeps, uploadClip } from './upload-clip'
import { createUploadJob, JobEnded, type Wait } from './upload-job'

const FAILED: ClipShareState = { status: 'failed', message: CLIP_SHARE_MESSAGES.failed }
const NOT_SHARED: ClipShareState = { status: 'not-shared' }
const STARTING: ClipShareState = { status: 'uploading', progress: 0, waiting: null }

const AVAILABILITIES = {
  on: 'on',
  off: 'off',
  'not-configured': 'off',
  'signed-out': 'signed-out',
  offline: 'unknown',
  'needs-workspace': 'unknown',
  'not-a-member': 'unknown',
} as const

const NOT_DELETED = {
  'signed-out': CLIP_SHARE_MESSAGES.deleteSignedOut,
  'not-creator': CLIP_SHARE_MESSAGES.deleteNotYours,
  'not-a-member': CLIP_SHARE_MESSAGES.notMember,
  offline: CLIP_SHARE_MESSAGES.deleteOffline,
  'needs-workspace': CLIP_SHARE_MESSAGES.deleteOffline,
  'not-configured': CLIP_SHARE_MESSAGES.deleteOffline,
}

export type ClipSharing = ReturnType<typeof createClipSharing>

type Job = {
  readonly stopper: AbortController
  readonly workspaceId: string | null
  share: ClipShareState
  /** The press of "Copy link" that waits for the link. Null after a restart. */
  press: number | null
}
/** Why an upload failed is true only for the person and the workspace that it was for. */
type Ended = { readonly share: ClipShareState; readonly signIn: number; readonly workspaceId: string | null }
type Deps = UploadDeps & {
  readonly writeClipboard: (text: string) => Promise<void>
  /** Who is signed in. */
  readonly userId: () => Promise<string | null>
  readonly wait: Wait
}

/** Turns clips into links. An upload outlasts a lost connection, a sign-out and a restart. */
export function createClipSharing({ writeClipboard, userId, wait, ...deps }: Deps) {
  const { index, routes, log } = deps
  const jobs = new Map<string, Job>()
  /** Failures, and uploads that are parked until sign-in. */
  const ended = new Map<string, Ended>()
  const lastTurns = new Map<string, Promise<unknown>>()
  const listeners = new Set<(change: ClipShareChange) => void>()
  let active = false
  let signIn = 0
  let lastPress = 0
  /** The press whose link is on the clipboard. A slower upload of an earlier one must not replace it. */
  let copiedPress = 0
  /** The workspace in which sharing was off when last asked. */
  let offIn: { readonly workspaceId: string | null } | null = null

  const remoteOf = (clipId: string) => index.record(clipId)?.remote ?? null
  const canResume = (clipId: string) => remoteOf(clipId)?.status === 'uploading'

  function stateOf(clipId: string): ClipShareState {
    return jobs.get(clipId)?.share ?? endOf(clipId) ?? stateFromRecord(remoteOf(clipId), active)
  }

  function endOf(clipId: string): ClipShareState | undefined {
    const end = ended.get(clipId)
    if (end?.share.status !== 'failed') return end?.share
    return end.signIn === signIn && end.workspaceId === routes.chosenWorkspace() ? end.share : NOT_SHARED
  }

  function end(clipId: string, share: ClipShareState, workspaceId = routes.chosenWorkspace()) {
    ended.set(clipId, { share, signIn, workspaceId })
  }

  function push(clipId: string, copied = false, share = stateOf(clipId)) {
    for (const listener of listeners) listener({ clipId, share, copied })
  }

  function inTurn<Result>(clipId: string, task: () => Result | Promise<Result>): Promise<Result> {
    const turn = (lastTurns.get(clipId) ?? Promise.resolve()).then(task)
    lastTurns.set(clipId, Promise.allSettled([turn]))
    return turn
  }

  function start(clipId: string, press: number | null): Job {
    const workspaceId = routes.chosenWorkspace() // Another may be chosen by the time the clip's turn comes.
    const job: Job = { stopper: new AbortController(), workspaceId, share: STARTING, press }
    ended.delete(clipId)
    jobs.set(clipId, job)
    const asked = userId().then((id): AskedFor => ({ userId: id, workspaceId }))
    asked.catch(() => {}) // The job reports it.
    void inTurn(clipId, () => run(clipId, job, asked))
    return job
  }

  /** Whoever stops a job pushes what follows. */
  function stop(clipId: string) {
    jobs.get(clipId)?.stopper.abort()
    jobs.delete(clipId)
  }

  async function run(clipId: string, job: Job, asked: Promise<AskedFor>) {
    const { signal } = job.stopper
    function onProgress(share: ClipShareState) {
      job.share = share
      push(clipId)
    }
    function onSharingOff() {
      offIn = { workspaceId: routes.chosenWorkspace() }
    }
    let copied = false
    try {
      const url = await uploadClip(clipId, createUploadJob({ stop: signal, wait, onProgress }), {
        ...deps,
        asked: await asked,
        onSharingOff,
        wasAsked: () => job.press !== null,
      })
      copied = job.press !== null && (await tryToCopy(url, job.press))
    } catch (error) {
      if (!signal.aborted) noteEnd(clipId, job, error)
    }
    if (signal.aborted) return
    jobs.delete(clipId)
    push(clipId, copied, ended.get(clipId)?.share) // Also where another workspace is on screen by now.
  }

  /** The clip is shared all the same, and "Copy link" can be pressed again. */
  async function tryToCopy(url: string, press: number): Promise<boolean> {
    if (press < copiedPress) return false
    copiedPress = press
    try {
      await writeClipboard(url)
      return true
    } catch (error) {
      log.warn('clips.link_not_copied', { error: errorMessage(error) })
      return false
    }
  }

  function noteEnd(clipId: string, { workspaceId }: Job, error: unknown) {
    if (!(error instanceof JobEnded)) {
      log.error('clips.share_errored', { clipId, error: errorWithoutLinks(error) })
      end(clipId, FAILED, workspaceId)
    } else if (error.share.status === 'failed') {
      log.warn('clips.share_failed', { clipId, message: error.share.message })
      end(clipId, error.share, workspaceId)
    } else if (canResume(clipId)) {
      end(clipId, error.share)
    } else {
      // The product refused the sign-in before there was a copy, so the next sign-in has nothing to resume.
      end(clipId, { status: 'failed', message: CLIP_SHARE_MESSAGES.signedOut }, workspaceId)
    }
  }

  /** A copy that the product doesn't delete is left there, and forgotten here. */
  async function dropRemote(clipId: string, why: 'cancelled' | 'deleted' | 'deleted_here') {
    ended.delete(clipId)
    const remote = remoteOf(clipId)
    if (!remote) return
    const { kind: outcome } = await routes.remove(remote)
    if (outcome !== 'deleted' && outcome !== 'gone') {
      log.warn('clips.share_left_in_vemra', { clipId, remoteId: remote.clipId, why, outcome })
    }
    await index.update(clipId, { remote: null })
  }

  async function deleteSharedCopy(clipId: string, remote: ClipRemoteRecord) {
    const { kind: outcome } = await routes.remove(remote)
    if (outcome !== 'deleted' && outcome !== 'gone') {
      log.warn('clips.share_not_deleted', { clipId, remoteId: remote.clipId, outcome })
      return { ok: false, message: NOT_DELETED[outcome] } as const
    }
    log.info('clips.share_deleted', { clipId, remoteId: remote.clipId })
    await index.update(clipId, { remote: null })
    return { ok: true } as const
  }

  /** An upload that has no copy in the product yet has nothing to resume from, and falls back to "not-shared". */
  function park(clipId: string, { share }: Job) {
    stop(clipId)
    if (!canResume(clipId)) return void inTurn(clipId, () => push(clipId))
    const progress = share.status === 'uploading' ? share.progress : 0
    end(clipId, { status: 'uploading', progress, waiting: 'sign-in' })
    push(clipId)
  }

  /** A failed upload stays as it is until the person shares the clip again. */
  function resume(clipId: string) {
    if (ended.get(clipId)?.share.status === 'uploading') ended.delete(clipId)
    void inTurn(clipId, async () => {
      const mayResume = () => active && canResume(clipId) && !jobs.has(clipId) && !ended.has(clipId)
      const asker = remoteOf(clipId)?.userId
      if (!mayResume()) return
      const isOwn = !asker || asker === (await userId().catch(() => null))
      if (!mayResume()) return
      if (isOwn) return void start(clipId, null)
      end(clipId, { status: 'uploading', progress: 0, waiting: 'its-person' })
      push(clipId)
    })
  }

  return {
    stateOf,

    async availability(): Promise<ClipSharingAvailability> {
      const workspaceId = routes.chosenWorkspace()
      const status = AVAILABILITIES[(await routes.sharing()).kind]
      offIn = status === 'off' ? { workspaceId } : null
      return { status }
    },

    /** Copies the link: at once if the clip is shared, otherwise when its upload ends. */
    async share(clipId: string) {
      const record = index.record(clipId)
      if (!record) throw new Error(NO_SUCH_CLIP)
      const press = ++lastPress
      if (record.remote?.status === 'ready') {
        copiedPress = press
        await writeClipboard(record.remote.url)
        return { status: 'copied', url: record.remote.url } as const
      }
      const running = jobs.get(clipId)
      if (running) running.press = press
      else if (!active) return { status: 'signed-out' } as const
      else if (offIn && offIn.workspaceId === routes.chosenWorkspace()) return { status: 'off' } as const
      return { status: 'uploading', share: (running ?? start(clipId, press)).share } as const
    },

    async cancel(clipId: string) {
      stop(clipId)
      await inTurn(clipId, () => dropRemote(clipId, 'cancelled'))
      push(clipId)
    },

    /** For a clip that is deleted together with its shared copy. */
    removeFromVemra(clipId: string) {
      stop(clipId)
      return inTurn(clipId, async () => {
        const remote = remoteOf(clipId)
        if (remote?.status === 'ready') return deleteSharedCopy(clipId, remote)
        await dropRemote(clipId, 'deleted')
        return { ok: true } as const
      })
    },

    /** For a clip that is deleted from this computer only. A finished copy stays, and its link keeps working. */
    forget(clipId: string) {
      stop(clipId)
      return inTurn(clipId, async () => {
        if (remoteOf(clipId)?.status !== 'ready') await dropRemote(clipId, 'deleted_here')
        ended.delete(clipId)
      })
    },

    onChanged(listener: (change: ClipShareChange) => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },

    setActive(signedIn: boolean) {
      if (signedIn === active) return
      active = signedIn
      if (signedIn) {
        signIn += 1
        for (const { id } of index.list()) resume(id)
      } else {
        offIn = null
        for (const [clipId, job] of jobs) park(clipId, job)
      }
    },

    /** The index keeps what is needed to resume after the next start. */
    async shutDown() {
      active = false // Or a clip that waits for its turn would resume.
      for (const clipId of jobs.keys()) stop(clipId)
      await Promise.all(lastTurns.values())
    },
  }
}

function stateFromRecord(remote: ClipRemoteRecord | null, isSignedIn: boolean): ClipShareState {
  if (!remote) return NOT_SHARED
  if (remote.status === 'ready') return { status: 'shared', url: remote.url }
  if (remote.status === 'failed') return FAILED
  return { status: 'uploading', progress: 0, waiting: isSignedIn ? null : 'sign-in' }
}
