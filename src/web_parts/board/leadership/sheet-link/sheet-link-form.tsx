/*
 * Draws the form that takes a sheet link, while the hook it calls does the saving and holds the
 * answer. The form keeps just the typed text. A submit goes out through `save` and comes back as
 * `saving`, `reading`, `saved` or `error`, which set the button's label, the status line and the
 * alert. A viewer who may not edit gets nothing, and a refusal takes the place of the whole form.
 */
import { type FormEvent, useEffect, useId, useRef, useState } from 'react'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { FoundationTextInput } from '../../../kit/controls/foundation-fields'
import type { BoardRefusal } from '../../contract/board-context'
import { BOARD_CONTROLS_COPY, boardViewOnlyReason } from '../../controls/board-controls-copy'
import { POD_ECONOMICS_SHEET_LINK_COPY, type SheetLinkCopy } from './sheet-link-copy'
import { type SheetLinkTarget, usePodEconomicsSheetLink } from './use-pod-economics-sheet-link'

type SheetLinkFormProps = {
  /** "first" while no sheet is linked. */
  readonly variant: 'first' | 'different'
  /** The payload that the board shows. */
  readonly drawn: unknown
  readonly copy?: SheetLinkCopy
  /** Makes the link of what was typed. */
  readonly toLink?: (typed: string) => string
  readonly target?: SheetLinkTarget
  readonly autoFocus?: boolean
  /**
   * Runs after a successful save, if the form is still mounted. Passing it also disables the field
   * while the form is busy.
   */
  readonly onSaved?: () => void
}

/** Takes the address of the sheet that a board is drawn from. */
export function SheetLinkForm(props: SheetLinkFormProps) {
  const { variant, drawn, copy = POD_ECONOMICS_SHEET_LINK_COPY, toLink, target, autoFocus = false, onSaved } = props
  const { allowed, refusal, viewerIsGuest, ...link } = usePodEconomicsSheetLink(drawn, target)
  const [typed, setTyped] = useState('')
  const id = useId()
  const field = useRef<HTMLInputElement>(null)
  // A save is awaited, and the form can be gone by the time it answers. This ref tells `submit`
  // so.
  const isShown = useRef(true)
  useEffect(() => {
    // Set on each run, because the cleanup also runs when `autoFocus` changes. Without this line a
    // form that is still mounted would count as gone.
    isShown.current = true
    if (autoFocus) field.current?.focus()
    return () => {
      isShown.current = false
    }
  }, [autoFocus])

  // These returns come after all the hooks, which React needs to run in the same order on every
  // render.
  if (!allowed) return null
  if (refusal) return <RefusalLine {...{ refusal, viewerIsGuest }} />
  const busy = link.saving || link.reading

  async function submit(event: FormEvent) {
    event.preventDefault()
    // Pressing Enter submits too, so blank text and a second submit are stopped here and not just
    // at the button.
    if (busy || typed.trim() === '') return
    const isSaved = await link.save(toLink ? toLink(typed) : typed)
    if (isSaved && isShown.current) onSaved?.()
  }

  return (
    <form onSubmit={submit} className="grid max-w-140 gap-2">
      <label htmlFor={id} className="type-strong">
        {variant === 'first' ? copy.firstLabel : copy.differentLabel}
      </label>
      <div className="flex flex-wrap gap-2">
        <FoundationTextInput
          ref={field}
          id={id}
          type="url"
          name="sheetLink"
          autoComplete="off"
          placeholder={copy.placeholder}
          aria-describedby={link.error ? `${id}-hint ${id}-error` : `${id}-hint`}
          aria-invalid={link.error !== null}
          disabled={busy && onSaved !== undefined}
          value={typed}
          onChange={(event) => {
            setTyped(event.target.value)
            // An old error doesn't belong to the new text. This also ends `reading`, so a new link
            // can be sent before the board has been redrawn.
            link.clearAnswer()
          }}
          field={{ size: 'min-h-8 min-w-0 flex-1 basis-60' }}
        />
        <FoundationButton type="submit" tone="primary" busy={busy}>
          {link.saving ? copy.saving : link.reading ? copy.reading : copy.button}
        </FoundationButton>
      </div>
      <p id={`${id}-hint`} className="text-muted type-caption">
        {copy.hint}
      </p>
      {(link.reading || link.saved) && (
        <p role="status" className="text-secondary type-caption">
          {link.reading ? copy.saved : copy.savedPlain}
        </p>
      )}
      {link.error && (
        <p id={`${id}-error`} role="alert" className="text-destructive type-caption">
          {link.error}
        </p>
      )}
    </form>
  )
}

type RefusalLineProps = { readonly refusal: BoardRefusal; readonly viewerIsGuest: boolean }

/**
 * A board that is gone has its own sentence. Any other refusal reads as view-only, worded by
 * whether the viewer is a guest.
 */
function RefusalLine({ refusal, viewerIsGuest }: RefusalLineProps) {
  return (
    <p role="alert" className="text-destructive">
      {refusal === 'gone' ? BOARD_CONTROLS_COPY.boardGone : boardViewOnlyReason(viewerIsGuest)}
    </p>
  )
}
