/*
 * Takes picture files from a paste or a drop, uploads them and inserts a picture node for each
 * that succeeds. A transaction's meta first adds a pending entry to the plugin state; when the
 * upload ends, `run` finds that entry by its id and resolves or removes it. The entry's current
 * position decides where the picture goes, so the position from the start must not be reused. The
 * view, the running uploads and the last reported count live in the closure and outlast a rebuilt
 * plugin view.
 */
import { Fragment, type Node, Slice } from '@tiptap/pm/model'
import { Plugin } from '@tiptap/pm/state'
import { dropPoint } from '@tiptap/pm/transform'
import type { EditorView } from '@tiptap/pm/view'
import { holdUntilSent } from '../../../renderer/shared/unsent/unsent-work'
import { classifyEditorImageInput } from '../../kit/pictures/classify-editor-image'
import { refusal } from '../../kit/pictures/editor-image-rules'
import { prepareEditorImage } from '../../kit/pictures/prepare-editor-image'
import type { EditorImageResult } from '../../kit/pictures/upload-editor-image'
import { IMAGE_NODE_NAME } from './paste-guard'
import { pendingUploadsField, UPLOAD_KEY, type UploadMeta } from './pending-uploads'
import { altTextForFile, clipboardCarriesContent, filesOf } from './read-clipboard'

const PICTURE_REPLACED_MESSAGE =
  "Your picture wasn't added because the text changed while it was uploading. Paste it again."

/** How a surface stores the pictures that are pasted or dropped into it. */
export type ImageUploader = {
  readonly upload: (file: File, signal: AbortSignal) => Promise<EditorImageResult>
  readonly onUploadError: (message: string) => void
  readonly onPendingChange?: (count: number) => void
  /** For uploads that lost their place, because the whole text was replaced. */
  readonly replacedMessage?: string
}

/** Uploads pasted and dropped pictures. Each shows a marker that follows the edits, until it takes that place. */
export function imageUploadPlugin(uploader: ImageUploader): Plugin {
  const { upload, onUploadError, onPendingChange, replacedMessage = PICTURE_REPLACED_MESSAGE } = uploader
  const running = new Set<AbortController>()
  let liveView: EditorView | null = null
  let nextId = 0
  let reportedCount = 0

  const pendingIn = (view: EditorView | null) => (view && UPLOAD_KEY.getState(view.state)?.pending) ?? []

  /** Without `at`, the pictures replace the selection. */
  function start(view: EditorView, files: readonly File[], at?: number) {
    // Files that can't be uploaded go through `prepareEditorImage` only for their messages; the
    // others in the same paste still upload.
    void reportRefused(files.filter((file) => !classifyEditorImageInput(file)))
    const uploads = files.filter((file) => classifyEditorImageInput(file)).map((file) => ({ file, id: nextId++ }))
    if (uploads.length === 0) return

    const { tr, selection } = view.state
    if (at === undefined && !selection.empty) tr.deleteSelection()
    // Deleting the selection shifts positions, so its start is mapped into the changed document
    // before a place is sought there. With `at` nothing is deleted, and it needs no mapping.
    const pos = insertionPoint(tr.doc, at ?? tr.mapping.map(selection.from, -1))
    tr.setMeta(UPLOAD_KEY, { add: uploads.map(({ id }) => ({ id, pos })) } satisfies UploadMeta)
    // Only a deleted selection is worth an undo step; a marker alone changes no text.
    view.dispatch(tr.setMeta('addToHistory', tr.docChanged))
    for (const { id, file } of uploads) void run(id, file)
  }

  async function reportRefused(files: readonly File[]) {
    const results = await Promise.all(files.map((file) => prepareEditorImage(file)))
    // The set shows a message once, even when several files were refused for the same reason.
    for (const message of new Set(results.flatMap((result) => (result.ok ? [] : result.message))))
      onUploadError(message)
  }

  async function run(id: number, file: File) {
    const control = new AbortController()
    running.add(control)
    // A closed window's page stays for it: the text alone couldn't bring the picture back.
    const result = await holdUntilSent(upload(file, control.signal)).catch(() => refusal('failed'))
    running.delete(control)

    // Looked up only after the wait, since the view or the entry may have gone meanwhile. Then the
    // result has no place and is dropped.
    const place = pendingIn(liveView).find((pending) => pending.id === id)
    if (!liveView || !place) return
    const { tr, schema } = liveView.state
    if (result.ok) {
      // The picture goes in and its entry is resolved in one transaction, so no state shows both
      // or neither.
      tr.insert(place.pos, schema.node(IMAGE_NODE_NAME, { src: result.src, alt: altTextForFile(file.name) }))
      liveView.dispatch(tr.setMeta(UPLOAD_KEY, { resolve: id } satisfies UploadMeta))
    } else {
      liveView.dispatch(tr.setMeta(UPLOAD_KEY, { remove: id } satisfies UploadMeta).setMeta('addToHistory', false))
      if (result.reason !== 'aborted') onUploadError(result.message)
    }
  }

  function reportPendingCount() {
    const { length } = pendingIn(liveView)
    // This runs at every view update, so the callback is called only when the number differs from
    // the last one reported.
    if (length !== reportedCount) onPendingChange?.(length)
    reportedCount = length
  }

  return new Plugin({
    key: UPLOAD_KEY,
    state: pendingUploadsField,

    props: {
      decorations: (state) => UPLOAD_KEY.getState(state)?.decorations,

      handlePaste(view, { clipboardData: data }) {
        const files = filesOf(data)
        if (!data || files.length === 0) return false
        // When the clipboard has content besides the files, false leaves the paste to the other
        // handlers.
        if (clipboardCarriesContent({ plain: data.getData('text/plain'), html: data.getData('text/html'), files })) {
          return false
        }
        start(view, files)
        return true
      },

      handleDrop(view, event, _slice, isMove) {
        const files = filesOf(event.dataTransfer)
        // A move within the editor is left to ProseMirror, even if the drag carries files.
        if (isMove || files.length === 0) return false
        // A drop outside any text position falls back to the end of the selection. Since a
        // position is passed either way, the selection isn't replaced.
        start(
          view,
          files,
          view.posAtCoords({ left: event.clientX, top: event.clientY })?.pos ?? view.state.selection.to,
        )
        return true
      },
    },

    view(view) {
      liveView = view
      reportPendingCount()
      return {
        update(_view, before) {
          reportPendingCount()
          const state = UPLOAD_KEY.getState(view.state)
          // Comparing with the state before limits the message to the update that brought this
          // state in, so later updates with the same state don't repeat it.
          if (state?.lostToReplace && state !== UPLOAD_KEY.getState(before)) onUploadError(replacedMessage)
        },
        destroy() {
          // A rebuilt view sets `liveView` again before the microtask runs, and the uploads go on.
          // If none came, they are aborted and the pending count falls to 0.
          liveView = null
          // Plugin views are also destroyed, and made again at once, when the editor's plugins change.
          queueMicrotask(() => {
            if (liveView) return
            for (const control of running) control.abort()
            running.clear()
            reportPendingCount()
          })
        },
      }
    },
  })
}

/** The nearest place where a picture can stand. */
function insertionPoint(doc: Node, pos: number): number {
  const picture = Fragment.from(doc.type.schema.node(IMAGE_NODE_NAME))
  // The slice is closed on both sides, so the picture is placed as a whole node. If `dropPoint`
  // finds no place, the position is kept as given.
  return dropPoint(doc, pos, new Slice(picture, 0, 0)) ?? pos
}
