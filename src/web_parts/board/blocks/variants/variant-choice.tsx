import { createContext, useContext } from 'react'
import type { A2uiVariantComponent, A2uiVariantOrigin } from '../../spec/planning/draw-plan'

export type A2uiVariantChoice = {
  readonly choose: (nodeId: string, component: A2uiVariantComponent) => void
  readonly origins: Readonly<Record<string, A2uiVariantOrigin>>
  /** A choice is kept with the board. */
  readonly persists: boolean
}

const VariantChoice = createContext<A2uiVariantChoice | null>(null)

export const A2uiVariantChoiceProvider = VariantChoice.Provider

/** `null` where nobody can choose another drawing, as on a board that is only read. */
export function useA2uiVariantChoice(): A2uiVariantChoice | null {
  return useContext(VariantChoice)
}
