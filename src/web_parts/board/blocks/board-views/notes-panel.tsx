/*
 * Uses the node's id as the panel's id, beside its title.
 */
import type { BoardViewProps } from '../../spec/board-view'
import { A2uiNotesPanel } from '../notes/notes-panel'

export function BoardNotesPanel({ node }: BoardViewProps<'NotesPanel'>) {
  return <A2uiNotesPanel id={node.id} title={node.title} />
}
