/*
 * Shows a popover with a text area, a link to the deck and the buttons to cancel or save. The
 * outer component owns the draft and decides when it is dropped; the inner editor only displays
 * the entry and reports typing and presses. Each change goes up to the draft and comes back down
 * as the entry, which is compared with the initial text to enable saving.
 */
import { useId, useRef, useState } from 'react'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { FoundationTextarea } from '../../../kit/controls/foundation-fields'
import { Popover, type PopoverCloseReason } from '../../../kit/overlays/anchored-popover'
import type { ElementRef } from '../../../kit/overlays/place-anchored-panel'
import { useFocusOnOpen } from '../../use-focus-on-open'
import { slidesEditUrl, TEXT_EDIT_COPY } from './text-edit-copy'

interface TextEditPopoverProps {
  readonly open: boolean
  readonly onClose: () => void
  readonly anchorRef: ElementRef
  readonly presentationId: string
  readonly initialText: string
  readonly onSave: (text: string) => void
}

/** A small editor for one text of a slide. What was typed outlives a press beside it, but not Escape or "Cancel". */
export function TextEditPopover({ open, onClose, initialText, onSave, ...rest }: TextEditPopoverProps) {
  // Null means that nothing was typed, which differs from an emptied field: '' is a draft of its
  // own and isn't replaced by the initial text.
  const [typed, setTyped] = useState<string | null>(null)
  function close(reason?: PopoverCloseReason) {
    // Only a press outside keeps the draft. Cancel and save call this without a reason, so they
    // drop it as Escape does.
    if (reason !== 'outside') setTyped(null)
    onClose()
  }
  // Without a draft the entry follows the initial text, so a newly saved edit appears at the next
  // opening. Typing ' in March' after 'Our sales' makes the two differ, and typing it away again
  // disables saving.
  const entry = typed ?? initialText
  return (
    <Popover
      open={open}
      onClose={close}
      anchorRef={rest.anchorRef}
      ariaLabel={TEXT_EDIT_COPY.editorLabel}
      className="w-80 p-3"
    >
      <Editor
        presentationId={rest.presentationId}
        entry={entry}
        onChange={setTyped}
        isChanged={entry !== initialText}
        onCancel={() => close()}
        onSave={() => {
          // The entry is passed on before the draft is cleared. From then on the popover relies on
          // the caller for the saved words.
          onSave(entry)
          close()
        }}
      />
    </Popover>
  )
}

interface EditorProps {
  readonly presentationId: string
  readonly entry: string
  readonly onChange: (text: string) => void
  readonly isChanged: boolean
  readonly onCancel: () => void
  readonly onSave: () => void
}

function Editor({ presentationId, entry, onChange, isChanged, onCancel, onSave }: EditorProps) {
  const areaRef = useRef<HTMLTextAreaElement>(null)
  const id = useId()
  useFocusOnOpen(() => {
    const area = areaRef.current
    // Puts the caret behind the last character, so that typing continues the text instead of going
    // in front of it.
    area?.setSelectionRange(area.value.length, area.value.length)
    return area
  })
  return (
    <div className="grid gap-2">
      <label htmlFor={id} className="sr-only">
        {TEXT_EDIT_COPY.editorLabel}
      </label>
      <FoundationTextarea
        ref={areaRef}
        id={id}
        rows={3}
        dir="auto"
        value={entry}
        onChange={(event) => onChange(event.target.value)}
        field={{ className: 'w-full resize-y' }}
      />
      <p className="text-secondary type-caption">
        {TEXT_EDIT_COPY.scopeNote}{' '}
        <a
          href={slidesEditUrl(presentationId)}
          target="_blank"
          rel="noopener noreferrer"
          className="text-accent underline underline-offset-2"
        >
          {TEXT_EDIT_COPY.openInSlides}
        </a>
      </p>
      <div className="flex justify-end gap-2">
        <FoundationButton size="sm" onClick={onCancel}>
          {TEXT_EDIT_COPY.cancel}
        </FoundationButton>
        <FoundationButton size="sm" tone="primary" disabled={!isChanged} aria-disabled={!isChanged} onClick={onSave}>
          {TEXT_EDIT_COPY.save}
        </FoundationButton>
      </div>
    </div>
  )
}
