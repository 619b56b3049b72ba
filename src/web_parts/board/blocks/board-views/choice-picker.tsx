import type { BoardViewProps } from '../../surface/board-view'
import { A2uiChoicePicker } from '../forms/form-controls'

export function BoardChoicePicker({ node }: BoardViewProps<'ChoicePicker'>) {
  return <A2uiChoicePicker node={node} />
}
