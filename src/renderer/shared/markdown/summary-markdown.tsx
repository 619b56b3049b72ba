import type { ReactNode } from 'react'
import type { Components } from 'react-markdown'
import { isChatLink } from '../../../bridge/is-chat-link'
import { COMPONENTS, MARKDOWN_LINK_CLASS } from './markdown-components'
import { MarkdownText } from './markdown-text'

type Props = {
  /** A text, or its blocks. */
  readonly children: string | readonly string[]
  /** Renders a call timestamp, such as "4:05". Without it, timestamps stay text. */
  readonly renderMoment?: (moment: string) => ReactNode
  /** Whether links can be followed. */
  readonly links?: boolean
}

const WITH_LINKS: Components = {
  ...COMPONENTS,
  a: ({ href = '', children }) =>
    isChatLink(href) ? (
      <a href={href} target="_blank" rel="noreferrer noopener" className={MARKDOWN_LINK_CLASS}>
        {children}
      </a>
    ) : (
      children
    ),
}

/** Renders markdown written by people or agents. Raw HTML stays text, and images aren't loaded. */
export function SummaryMarkdown({ links = false, ...text }: Props) {
  return <MarkdownText components={links ? WITH_LINKS : COMPONENTS} {...text} />
}
