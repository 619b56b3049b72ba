/*
 * Uploads a set of files to one place, a few at a time, and keeps a row of state for each. An
 * accepted start hands the files to run, which checks them, queues those that pass and lets
 * several workers empty the queue. The workers change the upload objects in place and call show to
 * copy them into React state. When the last worker has ended, run reports to the caller, unless
 * the work was called over in the meantime.
 */
import { useRef, useState } from 'react'
import type { DesktopApi } from '../../../bridge/contract'
import type { CortexPlace } from '../../../bridge/cortex/cortex-tree'
import { cortexFileRefusal } from '../../../bridge/cortex/cortex-upload'
import { errorName } from '../../../bridge/error-name'
import { lateNoteFromHere, useSayAfterLeaving } from '../../shared/navigation/late-notes'
import { type BegunWork, beginWork } from '../../shared/unsent/begin-work'
import { noteUploads } from '../../shared/unsent/note-uploads'
import { holdUntilSent } from '../../shared/unsent/unsent-work'
import { useIsMounted } from '../../shared/use-is-mounted'
import { CORTEX_COPY } from '../cortex-copy'
import { refusalWords } from '../use-cortex-change'

/**
 * Of 23 files the first 20 are taken, and a notice tells of the rest.
 */
const UPLOAD_MAX_FILES = 20
/** Each upload holds its whole file in memory. */
const AT_ONCE = 4

const UPLOAD_WORDS = {
  refused: CORTEX_COPY.addRefused,
  failed: CORTEX_COPY.uploadStorageError,
  maybe: CORTEX_COPY.uploadMaybe,
  notFound: CORTEX_COPY.destinationGone,
}

/**
 * Only a done state has a slug and only an error has a message, so the status must be checked
 * before either is read.
 */
type UploadState =
  | { readonly status: 'queued' | 'uploading' }
  | { readonly status: 'done'; readonly slug: string | null }
  | { readonly status: 'error'; readonly message: string }
export type UploadRow = { readonly id: string; readonly name: string } & UploadState

type UploadAnswer = Awaited<ReturnType<DesktopApi['cortex']['uploadFile']>>

type UploadBatchOptions = {
  readonly place: CortexPlace
  /** Every file has landed, and the step is still shown. With the first file's slug. */
  readonly onLanded: (slug: string | null) => void
  /** The batch has ended, however it went, and whether or not the step is still shown. */
  readonly onChanged: () => void
}

/**
 * Shared by all batches, so a later batch doesn't reuse an id that serves as a React key.
 */
let nextRowNumber = 0

/** Uploads one batch of files at a time. Nothing cancels a batch: it also runs on after the dialog has closed. */
export function useUploadBatch({ place, onLanded, onChanged }: UploadBatchOptions) {
  const [rows, setRows] = useState<readonly UploadRow[]>([])
  const [notice, setNotice] = useState<string | null>(null)
  // A ref, because start must see the change at once, even when it is called again before a
  // render.
  const isRunning = useRef(false)
  const isShown = useIsMounted()
  const sayAfterLeaving = useSayAfterLeaving()

  async function run(files: readonly File[], leftOut: string | null) {
    const begun = beginWork()
    const say = lateNoteFromHere()
    // A refused file gets its error here and stays out of the queue, but it keeps its row and
    // counts against a full landing.
    const uploads = files.map((file) => ({ file, id: `upload-${nextRowNumber++}`, state: checkFile(file) }))
    const show = () => setRows(uploads.map(({ file, id, state }) => ({ id, name: file.name, ...state })))
    const queue = uploads.filter(({ state }) => state.status === 'queued')
    show()
    // Nothing was sent, so the batch ends before it counts as running, and neither callback is
    // called.
    if (queue.length === 0) return
    const notes = noteUploads(
      queue.map(({ file }) => file),
      begun,
    )
    // Pairs by position, so the notes must come in queue order. It has to be built before the
    // workers take entries off the queue.
    const noteOf = new Map(queue.map((next, at) => [next, notes[at]]))

    async function work() {
      // The workers share one queue. Taking an entry involves no wait, so no two get the same
      // file. Once the work is over, a worker stops and the remaining rows stay queued.
      for (let next = queue.shift(); next && !begun.isOver(); next = queue.shift()) {
        next.state = { status: 'uploading' }
        show()
        const note = noteOf.get(next)
        next.state = await upload(place, next.file, begun, note?.uploadId)
        show()
        if (next.state.status === 'error') sayAfterLeaving(`${next.file.name}: ${next.state.message}`)
        note?.ended(next.state.status === 'done')
      }
    }
    isRunning.current = true
    // Four workers start even for two files; the spare ones find the queue empty and end.
    await holdUntilSent(Promise.all(Array.from({ length: AT_ONCE }, work)))
    isRunning.current = false
    if (begun.isOver()) return

    if (leftOut) say(leftOut) // The notice in the dialog closes with it, and may be out of sight below the rows.
    onChanged()
    const slugs = uploads.flatMap(({ state }) => (state.status === 'done' ? [state.slug] : []))
    // Compares with all uploads, refused ones included. Three done out of three move on with the
    // first file's slug; two out of three leave the rows on view.
    if (slugs.length === uploads.length && isShown.current) onLanded(slugs[0] ?? null)
  }

  /** False when the files weren't taken, because a batch is still running. */
  function start(files: readonly File[]): boolean {
    // An empty list counts as taken, so the caller has no refusal to show.
    if (files.length === 0) return true
    if (isRunning.current) return false
    const leftOut = files.length > UPLOAD_MAX_FILES ? CORTEX_COPY.uploadTruncated : null
    setNotice(leftOut)
    void run(files.slice(0, UPLOAD_MAX_FILES), leftOut)
    return true
  }

  return { rows, notice, start, busy: rows.some(({ status }) => status === 'queued' || status === 'uploading') }
}

function checkFile({ name, size, type }: File): UploadState {
  const message = cortexFileRefusal(name, size, type)
  return message === null ? { status: 'queued' } : { status: 'error', message }
}

/**
 * Failures come back as an error state and not as a rejection, which would end the worker and fail
 * the Promise.all in run.
 */
async function upload(
  place: CortexPlace,
  file: File,
  { workspaceId, isOver }: BegunWork,
  uploadId: string | undefined,
): Promise<UploadState> {
  try {
    const bytes = new Uint8Array(await file.arrayBuffer())
    // The work may have ended while the file was being read, so this is asked again before the
    // bytes go out.
    if (isOver()) return { status: 'queued' }
    const answer = await vemra.cortex.uploadFile({
      ...{ place, workspaceId, uploadId },
      file: { name: file.name, type: file.type, bytes },
    })
    if (answer.status === 'ok') return { status: 'done', slug: answer.slug }
    return { status: 'error', message: uploadMessage(answer) }
  } catch (error) {
    console.error('cortex.upload_failed', { error: errorName(error) })
    return { status: 'error', message: CORTEX_COPY.uploadStorageError }
  }
}

/**
 * These answers are put into words here; the remaining ones go through refusalWords. A too-large
 * answer may bring its own message, which then comes first.
 */
function uploadMessage(answer: Exclude<UploadAnswer, { status: 'ok' }>): string {
  if (answer.status === 'empty') return CORTEX_COPY.uploadEmpty
  if (answer.status === 'too-large') return answer.message ?? CORTEX_COPY.uploadTooLarge
  if (answer.status === 'upload-failed') return CORTEX_COPY.uploadStorageError
  return refusalWords(answer, UPLOAD_WORDS)
}
