import type { A2uiComponent } from '../../spec/catalogue/component-schema'
import { DataNote } from '../../views/data-note'

type EntryNodeProps = { readonly node: A2uiComponent; readonly title: string; readonly readOnly: boolean }

/** Stands in for a card whose data is missing or couldn't be read. */
// Not built yet: the way back to an earlier drawing.
export function A2uiUnboundNode({ title, message }: EntryNodeProps & { readonly message: string }) {
  return <DataNote title={title} message={message} />
}

/** Stands in for a card that the server sent no data for. */
// Not built yet: the outline while a board fills.
export function A2uiAbsentEntry(props: EntryNodeProps) {
  return <A2uiUnboundNode {...props} message="No data." />
}
