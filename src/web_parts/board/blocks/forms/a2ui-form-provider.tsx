import type { ReactNode } from 'react'
import type { A2uiSurface } from '../../spec/catalogue/component-schema'

type A2uiFormProviderProps = {
  readonly spec: A2uiSurface
  readonly readOnly: boolean
  readonly viewMode: boolean
  readonly children: ReactNode
}

/** Holds what is typed into the fields of a board. */
// Not built yet.
export function A2uiFormProvider({ children }: A2uiFormProviderProps) {
  return children
}
