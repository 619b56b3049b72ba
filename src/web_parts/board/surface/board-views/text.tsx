/*
 * Draws a text node and lets its text alone decide whether it becomes a heading.
 */
import { TextBlock } from '../../blocks/text-block'
import type { BoardViewProps } from '../../spec/board-view'
import { a2uiTextIsHeading } from '../layout/text-is-heading'

export function BoardText({ node }: BoardViewProps<'Text'>) {
  const { text, writtenAt } = node
  return <TextBlock text={text} writtenAt={writtenAt} heading={a2uiTextIsHeading(text)} />
}
