/*
 * Explains that tags need a field that some lists lack, and offers a button that creates it. The
 * counts and the running state come in as props and the click goes out through onCreate, so the
 * request, its outcome and the decision to show the offer stay with the caller.
 */
import { Tag } from 'lucide-react'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { FoundationButton } from '../../kit/controls/foundation-button'

const TITLE = 'Create a Tags field'
/**
 * Serves twice while the field is being created: as the button's text and as the reason it is held
 * back.
 */
const CREATING = 'Creating…'

type TagsFieldOfferProps = {
  readonly totalLists: number
  /** How many of them lack the field. */
  readonly missingLists: number
  readonly creating: boolean
  readonly onCreate: () => void
}

/** Offers the field without which a rule can't set tags. */
export function TagsFieldOffer({ totalLists, missingLists, creating, onCreate }: TagsFieldOfferProps) {
  // Zero or one list gets the singular wording, which leaves out both counts. With 3 lists of
  // which 2 lack the field, the text says “2 of 3 lists”.
  const hasMany = totalLists > 1
  return (
    // biome-ignore lint/a11y/useSemanticElements: it groups no fields.
    <div role="group" aria-label={TITLE} className="tone-amber flex gap-3 rounded-card px-4 py-3">
      <StripIcon icon={Tag} size={16} className="mt-0.5 shrink-0" />
      <div className="grid min-w-0 flex-1 justify-items-start gap-2 text-secondary">
        <h3 className="text-primary type-strong">{TITLE}</h3>
        <p>
          {hasMany
            ? `“Update tags” needs a Tags field on each list. ${missingLists} of ${totalLists} lists don’t have one yet — create it on all of them.`
            : '“Update tags” needs a Tags field on this list. Create one to use this action.'}
        </p>
        <p className="type-caption">Field name: Tags · Type: Tags</p>
        <FoundationButton tone="primary" disabledReason={creating ? CREATING : null} onClick={onCreate}>
          {creating ? CREATING : hasMany ? 'Create Tags field on all lists' : 'Create Tags field'}
        </FoundationButton>
      </div>
    </div>
  )
}
