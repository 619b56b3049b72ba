import { createContext, useContext } from 'react'

export type A2uiPrint = {
  /** The saved notes, by the id of their panel. */
  readonly notes: Readonly<Record<string, string>>
  /** Nothing moves or can be pressed on paper. In the app this is off. */
  readonly isOnPaper: boolean
}

const PrintContext = createContext<A2uiPrint | null>(null)

export const A2uiPrintProvider = PrintContext.Provider

/** What came with a board instead of being read by its cards. `null` when nothing did. */
export function useA2uiPrint(): A2uiPrint | null {
  return useContext(PrintContext)
}
