/*
 * Passes the node alone, so the button gets nothing from the board's context.
 */
import type { BoardViewProps } from '../../spec/board-view'
import { A2uiButton } from '../forms/form-controls'

export function BoardButton({ node }: BoardViewProps<'Button'>) {
  return <A2uiButton node={node} />
}
