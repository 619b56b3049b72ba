/*
 * Passes the node alone, and the picker finds its options and value path there.
 */
import type { BoardViewProps } from '../../spec/board-view'
import { A2uiChoicePicker } from '../forms/form-controls'

export function BoardChoicePicker({ node }: BoardViewProps<'ChoicePicker'>) {
  return <A2uiChoicePicker node={node} />
}
