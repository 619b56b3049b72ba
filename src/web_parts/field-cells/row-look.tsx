// What a screen says about its task rows, for the cells in them.
import { createContext, type ReactNode, useContext } from 'react'

const V9Context = createContext(false)
const ReadOnlyContext = createContext(false)

/** The rows inside are drawn in the newer look of list rows. */
export function TaskRowV9Provider({ v9 = true, children }: { readonly v9?: boolean; readonly children: ReactNode }) {
  return <V9Context value={v9}>{children}</V9Context>
}
export const useTaskRowV9 = () => useContext(V9Context)

/** The person may not change the row. */
export function RowReadOnlyProvider(props: { readonly readOnly: boolean; readonly children: ReactNode }) {
  return <ReadOnlyContext value={props.readOnly}>{props.children}</ReadOnlyContext>
}
export const useRowReadOnly = () => useContext(ReadOnlyContext)
