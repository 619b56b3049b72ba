import { type ComponentProps, memo } from 'react'
import { splitMarkdownBlocks } from './split-markdown-blocks'
import { SummaryMarkdown } from './summary-markdown'

const Block = memo(SummaryMarkdown)

/**
 * `SummaryMarkdown` for a text that grows at its end. Only the last block is parsed again, so a piece of a long answer
 * costs no more than a piece of a short one. `renderMoment` must keep its identity between renders.
 */
export function StreamedMarkdown({ children, ...options }: ComponentProps<typeof SummaryMarkdown>) {
  return (
    <div className="space-y-2 [&>:has(>:is(h1,h2,h3,hr):first-child)]:not-first:mt-4">
      {splitMarkdownBlocks(children).map((block, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: blocks are only ever added at the end.
        <Block key={at} {...options}>
          {block}
        </Block>
      ))}
    </div>
  )
}
