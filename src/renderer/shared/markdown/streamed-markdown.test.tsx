/*
 * Compares markdown rendered in blocks with the same text rendered whole, then counts timestamp
 * renders while a text grows.
 */
import { render } from '@testing-library/react'
import type { ReactNode } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import { splitMarkdownBlocks } from './split-markdown-blocks'
import { StreamedMarkdown } from './streamed-markdown'
import { SummaryMarkdown } from './summary-markdown'

/**
 * Blocks may differ from the whole in the line breaks between two tags, which don't show. Breaks
 * inside a text still count.
 */
const markupOf = (answer: ReactNode) => renderToStaticMarkup(answer).replace(/(?<=>)\n(?=<)/g, '')

// In the third case three backticks can't close a fence of four, so the blank line inside it makes
// no cut.
test.each([
  { blocks: 4, markdown: '## Costs\n\nTwo **bold**\nlines\n\n> Quoted\n\n| a | b |\n|---|---|\n| 1 | 2 |' },
  { blocks: 3, markdown: 'Steps:\n\n1. One\n\n   more of one\n\n2. Two\n\nAfter' },
  { blocks: 2, markdown: '````md\n```\n\nstill code\n```\n````\n\nAfter' },
  { blocks: 2, markdown: '- ```js\n  a\n  ```\n\n```\nb\n\nc' },
  { blocks: 1, markdown: 'See [the guide][g].\n\n[g]: https://a.example/guide' },
])('renders $markdown in $blocks blocks as it renders whole', ({ blocks, markdown }) => {
  expect(splitMarkdownBlocks(markdown)).toHaveLength(blocks)
  expect(markupOf(<StreamedMarkdown links>{markdown}</StreamedMarkdown>)).toBe(
    markupOf(<SummaryMarkdown links>{markdown}</SummaryMarkdown>),
  )
})

test('does not render finished blocks again', () => {
  const renderMoment = vi.fn((moment: string) => moment)
  const answer = (text: string) => <StreamedMarkdown renderMoment={renderMoment}>{text}</StreamedMarkdown>
  const { rerender } = render(answer('At [1:00]'))
  rerender(answer('At [1:00]\n\nand'))
  rerender(answer('At [1:00]\n\nand [2:00]'))
  // Calls add up over all three renders: "1:00" appears once because its block stays the same
  // string.
  expect(renderMoment.mock.calls.flat()).toEqual(['1:00', '2:00'])
})
