/*
 * Offers the two changes to a binding that already stands in the deck: putting the printed text
 * back, or moving the binding to another field. Neither button edits the deck. They work out
 * whether the change is possible, explain it if not, and call onRemove or onRemap with the
 * binding's token. While busy is set, both hold their calls back.
 */
import { useRef, useState } from 'react'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { fieldLabelWithSource } from '../field-labels'
import type { MetricAvailability } from '../picker/picker-options'
import { RebindPicker } from '../picker/rebind-picker'
import { useReview } from '../review-context'
import { countLiteralOccurrences, templateMarker } from './template-marker'

const EDITOR_COPY = {
  remove: 'Remove the field',
  removeNoOriginalText: 'The text that stood here before isn’t known.',
  removeMarkerMissing: (tokenName: string) => `${fieldLabelWithSource(tokenName)} isn’t in the deck any more.`,
  remapField: 'Choose another field',
  remapBusy: 'The deck is being changed.',
  remapCurrentField: 'Stands here now',
  remapOrphanMarker: 'Stands elsewhere in the deck',
}

/** What changes a binding that stands in the deck already. */
export interface EditorActions {
  /** By the tokens that other bindings stand for. */
  readonly claimedTargets: ReadonlyMap<string, unknown>
  /**
   * The binding's present token comes first, the new field second.
   */
  readonly onRemap: (tokenName: string, token: string) => void
  readonly onRemove: (tokenName: string) => void
  /** The deck is being changed. */
  readonly busy: boolean
  /** The spot's text as the deck printed it. */
  readonly find?: string
  /** The deck's text as it is now. */
  readonly liveDeckText: string
}

type RemoveBindingButtonProps = Pick<EditorActions, 'find' | 'liveDeckText' | 'onRemove' | 'busy'> & {
  readonly tokenName: string
}

/** Puts the printed text back. It can't without that text, nor once the binding has left the deck. */
export function RemoveBindingButton({ tokenName, find, liveDeckText, onRemove, busy }: RemoveBindingButtonProps) {
  // Searches for the whole marker, not the bare name, so a token that merely begins with the same
  // letters isn't taken for this one. One occurrence is enough. A missing or empty find outranks
  // this check when the reason is chosen below.
  const isInDeck = countLiteralOccurrences(liveDeckText, templateMarker(tokenName)) > 0
  const whyNot = isInDeck ? null : EDITOR_COPY.removeMarkerMissing(tokenName)
  return (
    <FoundationButton
      size="sm"
      tone="destructive"
      aria-disabled={busy || undefined}
      disabledReason={find ? whyNot : EDITOR_COPY.removeNoOriginalText}
      onClick={() => busy || onRemove(tokenName)}
    >
      {EDITOR_COPY.remove}
    </FoundationButton>
  )
}

type RemapBindingButtonProps = Pick<EditorActions, 'claimedTargets' | 'onRemap' | 'busy'> & {
  readonly tokenName: string
  readonly availability: MetricAvailability
}

/** Moves the binding to another field. */
export function RemapBindingButton(props: RemapBindingButtonProps) {
  const { tokenName, availability, claimedTargets, onRemap, busy } = props
  const { avoidRefs, safeBoundsRef } = useReview()
  const buttonRef = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  // Setting state while rendering makes React start over before it shows anything, and the isOpen
  // test ends the loop. It resets the state itself, so the picker doesn't spring open again once
  // the deck is free.
  if (busy && isOpen) setOpen(false)
  // Later entries win in a Map, so the binding's own token must come last. If "orders" and
  // "sessions" are claimed and this is "orders", it reads as standing here and only "sessions" as
  // standing elsewhere.
  const disabledTokens = new Map([
    ...[...claimedTargets.keys()].map((token) => [token, EDITOR_COPY.remapOrphanMarker] as const),
    [tokenName, EDITOR_COPY.remapCurrentField],
  ])
  return (
    <>
      <FoundationButton
        ref={buttonRef}
        size="sm"
        aria-expanded={isOpen}
        disabledReason={busy ? EDITOR_COPY.remapBusy : null}
        onClick={() => setOpen(!isOpen)}
      >
        {EDITOR_COPY.remapField}
      </FoundationButton>
      <RebindPicker
        {...{ availability, disabledTokens, avoidRefs, safeBoundsRef }}
        open={isOpen && !busy}
        onClose={() => setOpen(false)}
        anchorRef={buttonRef}
        includeBrandTokens
        onSelect={(token) => {
          // A pick closes the picker in either case, but isn't passed on while the deck is being
          // changed.
          setOpen(false)
          if (!busy) onRemap(tokenName, token)
        }}
      />
    </>
  )
}
