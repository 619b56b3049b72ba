/*
 * Shows a conflict between spots that read the same text, with a button for each way out of it.
 * The component holds no decision itself: it derives names and button lists from its props and
 * reports presses through callbacks. Partners that can be shown get a button that leads to them,
 * and otherwise the other finds can be bound again from here. The description is exported as a
 * plain function, so its wording can be checked without rendering.
 */
import { useId } from 'react'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { listNames } from '../../resolver/reasons'
import { fieldLabelWithSource } from '../field-labels'
import { spotCountLabel } from './action-copy'

/** Another spot that reads the same text. */
export interface ConflictPartner {
  /** How it is named to the person. */
  readonly label: string
  /** Its place in the review. A negative one can't be shown. */
  readonly proposalIndex: number
  /** Absent when the partner is a whole find. */
  readonly spotIndex?: number
}

export interface ConflictCluster {
  /** The finds of the other spots. */
  readonly otherFinds: readonly string[]
  /**
   * When there are any, their labels replace the other finds in the description.
   */
  readonly partners?: readonly ConflictPartner[]
  /** Those of the finds that can be bound again from here. By default, all. */
  readonly rebindableFinds?: ReadonlySet<string>
  /**
   * This callback and the two below are optional, and a button is only offered when its callback
   * is given.
   */
  readonly onRebindOther?: (find: string) => void
  readonly onJumpToPartner?: (partner: ConflictPartner) => void
  readonly onUseSameField?: () => void
}

const CONFLICT_COPY = {
  jumpToPartner: (label: string) => `Show ${label}`,
  rebindThisRow: 'Choose another field here',
  rebindOther: (find: string) => `Choose another field for "${find}"`,
  keepLiteral: 'Keep as fixed text',
}

/**
 * Choosing another field here and keeping the text are possible in each conflict, so their
 * callbacks are required.
 */
type ConflictResolutionProps = ConflictCluster & {
  /** The field that is bound here. */
  readonly token: string | null
  readonly onRebindThisRow: () => void
  readonly onKeepLiteral: () => void
  /**
   * Disables the button for this row and is also written out under the buttons, where the button
   * refers to it by id.
   */
  readonly rebindThisRowUnavailableReason?: string
}

/** Says which spots collide, and offers the ways out. */
export function ConflictResolution(props: ConflictResolutionProps) {
  const { token, otherFinds, partners = [], rebindableFinds, rebindThisRowUnavailableReason: reason } = props
  const { onRebindThisRow, onRebindOther, onJumpToPartner, onKeepLiteral, onUseSameField } = props
  const id = useId()
  const field = token === null ? 'This field' : fieldLabelWithSource(token)
  // Partners have labels made for people, so the raw finds are only used when no partner is known.
  const names = partners.length > 0 ? partners.map(({ label }) => label) : otherFinds
  // A partner with a negative index is still named in the description but gets no button.
  const jumpable = partners.filter(({ proposalIndex }) => proposalIndex >= 0)
  // One partner that can be shown is enough to drop these buttons, since the person can decide at
  // that spot. With partners at -1 only, each other find is offered, or just those in
  // `rebindableFinds` if that set is given.
  const rebindable = jumpable.length > 0 ? [] : otherFinds.filter((find) => rebindableFinds?.has(find) ?? true)
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset belongs into a form.
    <div role="group" aria-describedby={id} className="grid justify-items-start gap-2 rounded-control bg-subtle p-2">
      <p id={id} className="wrap-anywhere">
        {conflictClusterDescription(field, names)}
      </p>
      {onJumpToPartner && jumpable.length > 0 && (
        <ul className="grid justify-items-start gap-1">
          {jumpable.map((partner) => (
            <li key={`${partner.proposalIndex}-${partner.spotIndex}`}>
              <FoundationButton size="sm" onClick={() => onJumpToPartner(partner)}>
                {CONFLICT_COPY.jumpToPartner(partner.label)}
              </FoundationButton>
            </li>
          ))}
        </ul>
      )}
      <div className="flex flex-wrap gap-1">
        {onUseSameField && token !== null && (
          <FoundationButton size="sm" tone="primary" onClick={onUseSameField}>
            {sameFieldForBothLabel(field, names.length + 1)}
          </FoundationButton>
        )}
        <FoundationButton
          size="sm"
          disabledReason={reason}
          describedById={reason && `${id}-reason`}
          onClick={onRebindThisRow}
        >
          {CONFLICT_COPY.rebindThisRow}
        </FoundationButton>
        {onRebindOther &&
          rebindable.map((find) => (
            <FoundationButton key={find} size="sm" onClick={() => onRebindOther(find)}>
              {CONFLICT_COPY.rebindOther(find)}
            </FoundationButton>
          ))}
        <FoundationButton size="sm" onClick={onKeepLiteral}>
          {CONFLICT_COPY.keepLiteral}
        </FoundationButton>
      </div>
      {reason && (
        <p id={`${id}-reason`} className="text-secondary type-caption">
          {reason}
        </p>
      )}
    </div>
  )
}

export function conflictClusterDescription(field: string, otherNames: readonly string[]): string {
  // Without names the sentence speaks of "another spot", so the list is never built from nothing.
  return otherNames.length === 0
    ? `${field} collides with another spot that reads the same text. Use the same field for both, re-bind one, or keep this as fixed text.`
    : `${field} is bound here and also collides with ${listNames(otherNames)}. Use the same field for both, re-bind one of them, or keep this as fixed text, to resolve the conflict.`
}

/**
 * The count includes this spot, so the caller adds one to the other names: one other gives 2 and
 * "both", two others give 3 and "all 3 spots".
 */
function sameFieldForBothLabel(field: string, count: number): string {
  return `Use ${field} for ${count === 2 ? 'both' : `all ${spotCountLabel(count)}`}`
}
