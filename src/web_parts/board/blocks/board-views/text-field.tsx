import type { BoardViewProps } from '../../surface/board-view'
import { A2uiTextField } from '../forms/form-controls'

export function BoardTextField({ node }: BoardViewProps<'TextField'>) {
  return <A2uiTextField node={node} />
}
