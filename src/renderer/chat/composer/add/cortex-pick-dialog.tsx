/*
 * Lets a person search the documents of Cortex and hands the chosen one back as a title and a
 * link. The dialog wraps a list that first waits for the tree, then flattens it, then filters it
 * by what is typed. The typed text lives inside the list, so a keystroke renders neither the
 * dialog nor the composer. Picking only calls `onPick`; closing the dialog is left to the caller.
 */
import { type KeyboardEvent, memo, useDeferredValue, useId, useMemo, useState } from 'react'
import { Button } from '../../../shared/controls/button'
import { type CortexTreeReady, useCortexTree } from '../../../shared/cortex/use-cortex-tree'
import { TextField } from '../../../shared/fields/text-field'
import { ModalDialog } from '../../../shared/overlays/modal-dialog'
import { ListState, PickerNote } from '../../members/picker-pieces'
import { ADD_COPY } from './add-copy'
import {
  cortexDocumentLink,
  cortexDocumentsIn,
  type DocumentPick,
  linksCortex,
  matchingDocuments,
  type PickableDocument,
} from './cortex-documents'

type Props = { readonly open: boolean; readonly onClose: () => void; readonly onPick: (pick: DocumentPick) => void }

/** Picks a document of the knowledge base for the message that is being written. */
export function CortexPickDialog({ open, onClose, onPick }: Props) {
  const titleId = useId()
  const textId = useId()
  return (
    <ModalDialog
      open={open}
      labelledBy={titleId}
      describedBy={textId}
      placement="picker"
      closeOnBackdrop
      onRequestClose={onClose}
    >
      {/* A fixed height: the dialog doesn't jump while the search narrows the list. */}
      <div className="flex h-[min(34rem,100dvh-2.25rem)] flex-col">
        <div className="flex flex-col gap-1 px-5 pt-5 pb-3">
          <h2 id={titleId} className="type-title">
            {ADD_COPY.pickTitle}
          </h2>
          <p id={textId} className="text-secondary">
            {ADD_COPY.pickText}
          </p>
        </div>
        <div className="flex min-h-0 flex-1 flex-col px-3">
          <Documents onPick={onPick} />
        </div>
        <div className="flex justify-end border-border border-t px-5 py-3">
          <Button variant="secondary" size="bar" onClick={onClose}>
            {ADD_COPY.cancel}
          </Button>
        </div>
      </div>
    </ModalDialog>
  )
}

/**
 * Settles each state in which there is nothing to list, so that `DocumentList` gets a ready tree
 * and a link that documents' addresses can be built from.
 */
function Documents({ onPick }: Pick<Props, 'onPick'>) {
  const { state, retry } = useCortexTree()
  if (state.status === 'loading' || state.status === 'failed') {
    return <ListState status={state.status} loading={ADD_COPY.loading} failed={ADD_COPY.failed} onRetry={retry} />
  }
  // The link is checked before any row is shown. With a null link, or one whose path doesn't end
  // in /cortex, each row would be a button that does nothing.
  if (state.status !== 'ready' || !linksCortex(state.webLink)) return <PickerNote>{ADD_COPY.unavailable}</PickerNote>
  return <DocumentList cortex={state} onPick={onPick} />
}

function DocumentList({ cortex: { tree, webLink }, onPick }: { cortex: CortexTreeReady } & Pick<Props, 'onPick'>) {
  const [typed, setTyped] = useState('')
  // Kept per tree: the walk isn't repeated on each keystroke, and the memoized rows get the same
  // array.
  const documents = useMemo(() => cortexDocumentsIn(tree.nodes), [tree])
  // A keystroke first renders with the old `searched`. `DocumentRows` then has unchanged props and
  // is skipped, and the filtering follows in a render that can be interrupted.
  const searched = useDeferredValue(typed) // Typing doesn't wait for a list of thousands.
  // Stands after the hooks, which must run in the same order on each render.
  if (documents.length === 0) return <PickerNote>{ADD_COPY.empty}</PickerNote>

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys come from the field and the buttons inside.
    <div className="contents" onKeyDown={moveByArrows}>
      <TextField
        type="search"
        autoFocus
        data-autofocus
        autoComplete="off"
        label={ADD_COPY.search}
        value={typed}
        onChange={({ target }) => setTyped(target.value)}
        className="px-2 pb-2"
      />
      <DocumentRows {...{ documents, searched, webLink, onPick }} />
    </div>
  )
}

/**
 * Moves the focus through the search field and the rows as one column. It listens on the wrapper,
 * so it works wherever inside the focus is.
 */
function moveByArrows(event: KeyboardEvent<HTMLElement>) {
  // While an input method is composing, the arrows belong to its list of candidates.
  if (event.nativeEvent.isComposing) return
  if (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return
  // Otherwise the arrow would also move the caret in the field or scroll the list.
  event.preventDefault()
  // Read anew on each press, in document order, since the search changes which rows exist.
  const stops = [...event.currentTarget.querySelectorAll<HTMLElement>('input, button')]
  const at = stops.findIndex((stop) => stop.matches(':focus'))
  // With the stops field, A, B: Down in the field goes from 0 to A at 1, and Up on A goes back to
  // the field. Up in the field asks for -1 and Down on B for 3; both are undefined, so the focus
  // stays.
  stops[at + (event.key === 'ArrowDown' ? 1 : -1)]?.focus()
}

type RowsProps = Pick<Props, 'onPick'> & {
  readonly documents: readonly PickableDocument[]
  readonly searched: string
  readonly webLink: string | null
}

const DocumentRows = memo(function DocumentRows({ documents, searched, webLink, onPick }: RowsProps) {
  // A search of nothing but spaces splits into empty words, which every text contains, so it shows
  // the whole list.
  const shown = matchingDocuments(documents, searched)
  if (shown.length === 0) return <PickerNote>{ADD_COPY.noMatch}</PickerNote>

  function pick({ slug, title }: PickableDocument) {
    // The slug is encoded into the path: `a b` ends up as /cortex/a%20b. The null check satisfies
    // the type, as `Documents` has already tested the link.
    const link = cortexDocumentLink(webLink, slug)
    if (link) onPick({ title, link })
  }

  // Rows out of view skip layout and painting through content-visibility; 3rem stands for their
  // height until they have been drawn once.
  return (
    <ul aria-label={ADD_COPY.pickTitle} className="min-h-0 overflow-y-auto pb-2">
      {shown.map((document) => (
        <li key={document.slug} className="[contain-intrinsic-size:auto_3rem] [content-visibility:auto]">
          <button
            type="button"
            onClick={() => pick(document)}
            className="list-row block w-full rounded-control px-2 py-1.5 text-left -outline-offset-2"
          >
            <span dir="auto" data-tip-cut className="block truncate text-left">
              {document.title}
            </span>
            {document.place && <span className="block truncate text-muted type-caption">{document.place}</span>}
          </button>
        </li>
      ))}
    </ul>
  )
})
