/*
 * Hands the bound payload on unread, since the progress block parses it itself.
 */
import type { BoundViewProps } from '../../spec/board-view'
import { A2uiProgressBar } from '../capacity-progress'

export function BoardProgressBar({ title, data }: BoundViewProps<'ProgressBar'>) {
  return <A2uiProgressBar title={title} data={data} />
}
