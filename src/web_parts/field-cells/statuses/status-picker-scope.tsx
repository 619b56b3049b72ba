import { createContext, type ReactNode, useContext } from 'react'
import type { StatusEditor } from './status-editor'

export type StatusPickerScope = {
  /** The quick picker serves in the classic look too. */
  readonly quick: boolean
  readonly editIn: (listId: string) => StatusEditor | null
  /** Its creator answers the new status's key, or nothing. */
  readonly createIn: (listId: string) => ((name: string) => Promise<string | null | undefined>) | null
}

const ScopeContext = createContext<StatusPickerScope>({ quick: false, editIn: () => null, createIn: () => null })

/** What the status pickers inside may do with the statuses of their lists. Without it they only pick. */
export function StatusPickerScopeProvider(props: { readonly scope: StatusPickerScope; readonly children: ReactNode }) {
  return <ScopeContext value={props.scope}>{props.children}</ScopeContext>
}
export const useStatusPickerScope = () => useContext(ScopeContext)
