/*
 * Draws what takes a card's place while its answer is pending, has failed or was not sent. The
 * outline is silent, and the two notes share one body that names the card and says what happened.
 * All of them use the same shell, so the frame stays the same when one replaces another.
 */
import type { ReactNode } from 'react'
import { RetryButton } from '../../../../renderer/shared/controls/retry-button'
import { Bone } from '../../../../renderer/shared/states/skeleton'
import { webReload } from '../../../../renderer/shared/web/web-signals'
import { foundationSectionCardClassName } from '../../../kit/controls/foundation-surfaces'

const CARD_STATES_COPY = {
  failed: 'Couldn’t load this card.',
  notSent: 'This part shows on the web for now.',
}
const SHELL = `${foundationSectionCardClassName} h-full p-4`

/**
 * Hidden from screen readers, as BoardLoadingStatus announces the loading once for the whole
 * board.
 */
export function CardOutline() {
  return (
    <div aria-hidden className={`${SHELL} grid content-start gap-3`}>
      <Bone className="h-3.5 w-1/3" />
      <Bone className="h-3.5 w-full" />
      <Bone className="h-3.5 w-4/5" />
    </div>
  )
}

type LabelProps = { readonly label: string }

/**
 * The retry calls webReload and isn't tied to the label or to the answer that failed.
 */
export const CardLoadError = ({ label }: LabelProps) => (
  <CardNote label={label} text={CARD_STATES_COPY.failed}>
    <RetryButton size="small" onClick={webReload} />
  </CardNote>
)
export const CardNotSent = ({ label }: LabelProps) => <CardNote label={label} text={CARD_STATES_COPY.notSent} />

/**
 * The label comes first, so the note says which card it stands for. Without children the wrapper
 * is left out too, and no empty margin remains.
 */
function CardNote({ label, text, children }: LabelProps & { readonly text: string; readonly children?: ReactNode }) {
  return (
    <div role="status" className={SHELL}>
      <p className="type-strong">{label}</p>
      <p className="mt-1 text-secondary type-caption">{text}</p>
      {children && <div className="mt-3">{children}</div>}
    </div>
  )
}
