/*
 * Lets somebody pick another folder for a document and sends the move. The destinations come from
 * a walk over the tree, and the chosen one goes into the request when the dialog is confirmed. An
 * answer of `confirm` keeps the dialog open and turns it into a question, and confirming again
 * repeats the move with consent. Any other answer that counts as success closes the dialog and
 * then reports the folder's name.
 */
import { useId, useMemo, useState } from 'react'
import type { CortexTreeNode } from '../../../../bridge/cortex/cortex-tree'
import { RadioButton } from '../../../shared/fields/tick-box'
import { findRowNow } from '../../tree/find-row-now'
import { trailText, walkTree } from '../../tree/tree-nodes'
import { useCortexChange } from '../../use-cortex-change'
import { DOCUMENT_COPY as COPY } from '../document-copy'
import { ChangeDialog } from './document-dialogs'

const WORDS = { refused: COPY.moveFailed, failed: COPY.moveFailed }

type Destination = { readonly folderId: string; readonly name: string; readonly trail: string }

type MoveDialogProps = {
  slug: string
  row: CortexTreeNode
  documentId: string
  title: string
  nodes: readonly CortexTreeNode[]
  onMoved: (folderName: string) => void
  onClose: () => void
}

/** Chooses a folder. The platform may ask once more, when more people would see the document there. */
export function MoveDialog({ slug, row, documentId, title, nodes, onMoved, onClose }: MoveDialogProps) {
  const destinations = useMemo(() => moveDestinations(nodes, row), [nodes, row])
  // The first folder in tree order is chosen at the start. With no destinations this is undefined,
  // which takes away the confirm button and shows `moveNowhere` instead.
  const [chosen, setChosen] = useState(destinations[0])
  // Null until the platform asks. After that it holds the platform's own wording, and its presence
  // is what marks the next request as confirmed.
  const [question, setQuestion] = useState<string | null>(null)
  const moving = useCortexChange('move', title)
  const isAsked = question !== null

  function move({ folderId: toFolderId, name }: Destination) {
    // `expectedFolderId` tells the platform which folder this page believes the document is in.
    // The first press sends `confirmVisibilityChange: false`; a press after the question sends
    // true.
    const request = {
      slug,
      documentId,
      toFolderId,
      expectedFolderId: row.placementFolderId,
      confirmVisibilityChange: isAsked,
    }
    void moving.run(
      () => vemra.cortex.move(request),
      WORDS,
      (answer) => {
        // Returning here skips `onClose`, so the question can appear. The folder list is hidden
        // from then on, so consent goes to the folder that was asked about.
        if (answer.status === 'confirm') return setQuestion(answer.message)
        onClose()
        onMoved(name)
      },
      async () => {
        // Finding the document's row under the target folder proves that the move happened. Not
        // finding it gives null, which proves nothing.
        const isThere = (node: CortexTreeNode) => node.slug === slug && node.placementFolderId === toFolderId
        return (await findRowNow(isThere)) ? ({ status: 'ok' } as const) : null
      },
    )
  }

  return (
    <ChangeDialog
      title={isAsked ? COPY.moveAskTitle(title) : COPY.moveTitle}
      text={chosen ? question : COPY.moveNowhere}
      change={moving}
      confirm={chosen ? { label: isAsked ? COPY.moveAnyway : COPY.moveHere, run: () => move(chosen) } : null}
      onCancel={onClose}
    >
      {chosen && !isAsked && (
        <Destinations
          destinations={destinations}
          chosen={chosen}
          disabled={moving.state.status === 'busy'}
          onChoose={setChosen}
        />
      )}
    </ChangeDialog>
  )
}

/**
 * Lists each folder once, in tree order, leaving out the one the row is already in. If the row is
 * in A and the walk meets A, B, C and B again, all able to receive it, the result is B and C, with
 * the trail of the first B.
 */
function moveDestinations(nodes: readonly CortexTreeNode[], row: CortexTreeNode): Destination[] {
  const found = new Map<string, Destination>()
  walkTree(nodes, ({ canReceiveMove, folderId, name }, ancestors) => {
    if (!canReceiveMove || folderId === null || folderId === row.placementFolderId || found.has(folderId)) return
    found.set(folderId, { folderId, name, trail: trailText(ancestors) })
  })
  return [...found.values()]
}

type DestinationsProps = {
  destinations: readonly Destination[]
  chosen: Destination
  disabled: boolean
  onChoose: (destination: Destination) => void
}

function Destinations({ destinations, chosen, disabled, onChoose }: DestinationsProps) {
  // The radio buttons need a shared name to exclude one another, and one that no other group on
  // the page uses.
  const group = useId()
  return (
    <fieldset
      disabled={disabled}
      className="relative max-h-80 min-w-0 overflow-y-auto rounded-card border border-border p-1"
    >
      <legend className="sr-only">{COPY.moveTitle}</legend>
      {destinations.map((destination) => (
        // biome-ignore lint/a11y/noLabelWithoutControl: `RadioButton` renders the input.
        <label
          key={destination.folderId}
          className="flex min-h-9 items-center gap-3 rounded-control px-2 hover:bg-hover has-checked:bg-selected any-pointer-coarse:min-h-11"
        >
          <RadioButton
            name={group}
            checked={destination.folderId === chosen.folderId}
            onChange={() => onChoose(destination)}
          />
          <span dir="auto" className="truncate type-strong">
            {destination.name}
          </span>{' '}
          <span dir="auto" data-tip-cut className="min-w-0 flex-1 truncate text-end text-secondary type-caption">
            {destination.trail}
          </span>
        </label>
      ))}
    </fieldset>
  )
}
