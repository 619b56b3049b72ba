/*
 * Passes the node alone, with its label, placeholder and value path.
 */
import type { BoardViewProps } from '../../spec/board-view'
import { A2uiTextField } from '../forms/form-controls'

export function BoardTextField({ node }: BoardViewProps<'TextField'>) {
  return <A2uiTextField node={node} />
}
