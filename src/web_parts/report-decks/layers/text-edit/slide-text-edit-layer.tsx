/*
 * Draws an edit button over each text box of a slide and keeps track of which editor is open. The
 * layer holds the open id and looks up the saved edit for each element; the overlay turns both
 * into a button and a popover. A press on a button sets the id, closing clears it, and saving
 * hands the change to the caller. Nothing is stored here after a save, so a new text shows only
 * once the caller passes it back in the edits.
 */
import { Pencil } from 'lucide-react'
import { useRef, useState } from 'react'
import { heldBack } from '../../../../renderer/shared/controls/held-back'
import { cx } from '../../../../renderer/shared/cx'
import { ownEntry } from '../../../board/contract/surface-spec'
import { SlideBadge } from '../../slide-badge'
import type { SlideRect } from '../../slide-rect'
import { SLIDE_OVERLAY_GLOW } from '../overlay-glow'
import { SlideButton } from '../slide-button'
import { TEXT_EDIT_COPY } from './text-edit-copy'
import { TextEditPopover } from './text-edit-popover'

/** A text box of a slide. */
export interface SlideTextElement {
  readonly objectId: string
  /** As the deck holds it. */
  readonly text: string
  readonly boundingBox: SlideRect
  /** A field fills a part of it. */
  readonly hasMarker: boolean
}

type SaveEdit = (objectId: string, before: string, after: string) => void

interface SlideTextEditLayerProps {
  readonly elements: readonly SlideTextElement[]
  readonly presentationId: string
  /** The edits that were saved before, by element. */
  readonly editsByObjectId: Readonly<Record<string, { readonly after: string }>>
  readonly onSaveEdit: SaveEdit
}

/** A button over each text of the slide, with an editor of which one is open at most. */
export function SlideTextEditLayer(props: SlideTextEditLayerProps) {
  const { elements, presentationId, editsByObjectId, onSaveEdit } = props
  // One id for the whole layer, not a flag in each overlay, means that opening a second text
  // closes the first in the same update.
  const [openId, setOpenId] = useState<string | null>(null)
  return elements.map((element) => (
    <TextEditOverlay
      key={element.objectId}
      {...{ element, presentationId }}
      editedText={ownEntry(editsByObjectId, element.objectId)?.after}
      open={element.objectId === openId}
      onOpen={setOpenId}
      onClose={() => setOpenId(null)}
      onSave={onSaveEdit}
    />
  ))
}

interface TextEditOverlayProps {
  readonly element: SlideTextElement
  readonly presentationId: string
  readonly editedText?: string
  readonly open: boolean
  readonly onOpen: (objectId: string) => void
  readonly onClose: () => void
  readonly onSave: SaveEdit
}

function TextEditOverlay(props: TextEditOverlayProps) {
  const { element, presentationId, editedText, open, onOpen, onClose, onSave } = props
  const { objectId, text, boundingBox, hasMarker } = element
  const buttonRef = useRef<HTMLButtonElement>(null)
  // An edit that was set back to the deck's own words counts as no edit, so the button keeps its
  // dashed border.
  const isEdited = editedText !== undefined && editedText !== text
  const shared = {
    boundingBox,
    raised: open,
    look: cx(
      SLIDE_OVERLAY_GLOW.halo,
      isEdited ? 'border-2 border-accent ring-2' : 'border border-accent border-dashed',
      hasMarker && 'opacity-60',
    ),
    badge: (
      <SlideBadge
        icon={Pencil}
        corner="right"
        className={isEdited ? 'bg-accent text-paper ring-paper' : 'bg-paper text-accent ring-accent'}
      />
    ),
  }
  // A text with a field returns before any popover is created, so it has no editor to open. The
  // ref above must stay above, because React needs the same hooks in the same order on each
  // render.
  if (hasMarker) {
    const { markerLocked } = TEXT_EDIT_COPY
    return (
      <SlideButton {...shared} {...heldBack(markerLocked)} aria-description={undefined} aria-label={markerLocked} />
    )
  }
  // The popover is rendered while closed too, which lets its unsaved draft outlive a press
  // elsewhere. What is saved is paired with the deck's text, not with the earlier edit: 'Sales'
  // edited to 'Our sales' and then again still reports 'Sales' as the text before.
  return (
    <>
      <SlideButton
        {...shared}
        ref={buttonRef}
        aria-haspopup="dialog"
        aria-expanded={open}
        aria-label={TEXT_EDIT_COPY.editAffordanceLabel(text)}
        onClick={() => (open ? onClose() : onOpen(objectId))}
      />
      <TextEditPopover
        {...{ open, onClose, presentationId }}
        anchorRef={buttonRef}
        initialText={editedText ?? text}
        onSave={(after) => onSave(objectId, text, after)}
      />
    </>
  )
}
