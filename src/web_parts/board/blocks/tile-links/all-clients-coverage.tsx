import type { ReactNode } from 'react'
import type { A2uiBoundSource } from '../../contract/bound-answer'

/** The card, with a note under it when its figures cover only some of the clients. */
// Not built yet.
export function withA2uiAllClientsCoverage(card: ReactNode, _entry: A2uiBoundSource | undefined): ReactNode {
  return card
}
