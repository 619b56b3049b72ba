// The places of the pictures that are still uploading. They are no part of the document, so nothing of them is saved.
import type { Node } from '@tiptap/pm/model'
import { type EditorState, PluginKey, Selection, type StateField, type Transaction } from '@tiptap/pm/state'
import { type Mapping, ReplaceStep } from '@tiptap/pm/transform'
import { Decoration, DecorationSet } from '@tiptap/pm/view'
import { renderMarker } from './picture-chips'

/** Set to true on a transaction, it drops the running uploads without a message. No editor here sets it. */
export const DISCARD_META = 'markdownImageUploadDiscard'

export type PendingUpload = { readonly id: number; readonly pos: number }

/** A transaction's meta under `UPLOAD_KEY`. `resolve` comes with the picture's insertion, `remove` after a failure. */
export type UploadMeta = {
  readonly add?: readonly PendingUpload[]
  readonly resolve?: number
  readonly remove?: number
}

type UploadState = {
  readonly pending: readonly PendingUpload[]
  readonly decorations: DecorationSet
  /** How many places the last transaction lost by replacing the whole text unasked. */
  readonly lostToReplace: number
}

const EMPTY_STATE: UploadState = { pending: [], decorations: DecorationSet.empty, lostToReplace: 0 }

export const UPLOAD_KEY = new PluginKey<UploadState>('markdownImageUpload')

export const pendingUploadsField: StateField<UploadState> = {
  init: () => EMPTY_STATE,

  apply(tr, held, before) {
    const meta: UploadMeta | undefined = tr.getMeta(UPLOAD_KEY)
    const discards = tr.getMeta(DISCARD_META) === true
    if (!meta && !discards && (!tr.docChanged || held.pending.length === 0)) {
      return held.lostToReplace === 0 ? held : { ...held, lostToReplace: 0 }
    }
    const resolved = held.pending.find(({ id }) => id === meta?.resolve)
    const waiting = discards ? [] : held.pending.filter(({ id }) => id !== meta?.resolve && id !== meta?.remove)
    const mapped = mapPending(waiting, tr.mapping, resolved)
    const pending = [...mapped, ...(meta?.add ?? [])]
    const lostToReplace = replacedWholeDocumentUnasked(tr, before) ? waiting.length - mapped.length : 0
    return { pending, decorations: markerDecorations(tr.doc, pending), lostToReplace }
  },
}

/** Typed text goes after a place. So does a finished picture, unless its file came earlier: files keep their order. */
function mapPending(pending: readonly PendingUpload[], mapping: Mapping, resolved?: PendingUpload): PendingUpload[] {
  return pending.flatMap(({ id, pos }) => {
    const followsResolved = resolved?.pos === pos && id > resolved.id
    const mapped = mapping.mapResult(pos, followsResolved ? 1 : -1)
    return mapped.deletedAcross ? [] : [{ id, pos: mapped.pos }]
  })
}

/** Selecting everything and typing over it is asking for it. */
function replacedWholeDocumentUnasked(tr: Transaction, { doc, selection }: EditorState): boolean {
  const hadSelectedAll =
    !selection.empty && selection.from <= Selection.atStart(doc).from && selection.to >= Selection.atEnd(doc).to
  const isWhole = tr.steps.some(
    (step, at) => step instanceof ReplaceStep && step.from === 0 && step.to === tr.docs[at]?.content.size,
  )
  return isWhole && !hadSelectedAll
}

function markerDecorations(doc: Node, pending: readonly PendingUpload[]): DecorationSet {
  const markers = pending.map(({ id, pos }) =>
    Decoration.widget(pos, renderMarker, { side: -1, key: `markdown-image-upload-${id}` }),
  )
  return DecorationSet.create(doc, markers)
}
