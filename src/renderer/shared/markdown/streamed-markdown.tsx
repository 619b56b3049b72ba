import type { ComponentProps } from 'react'
import { splitMarkdownBlocks } from './split-markdown-blocks'
import { SummaryMarkdown } from './summary-markdown'

type Props = Omit<ComponentProps<typeof SummaryMarkdown>, 'children'> & { readonly children: string }

/**
 * `SummaryMarkdown` for a text that grows at its end. Only the last block is parsed again, so a piece of a long answer
 * costs no more than a piece of a short one. `renderMoment` must keep its identity between renders.
 */
export function StreamedMarkdown({ children, ...options }: Props) {
  return <SummaryMarkdown {...options}>{splitMarkdownBlocks(children)}</SummaryMarkdown>
}
