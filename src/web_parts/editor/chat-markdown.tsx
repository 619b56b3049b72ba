import type { ReactNode } from 'react'
import type { Components } from 'react-markdown'
import { isSafeExternalUrl } from '../../bridge/is-safe-external-url'
import { COMPONENTS, MARKDOWN_LINK_CLASS } from '../../renderer/shared/markdown/markdown-components'
import { MarkdownText } from '../../renderer/shared/markdown/markdown-text'
import { Link } from '../runtime/navigation/link'
import {
  dateChipOrNull,
  keepChipHrefs,
  keepMentionHrefs,
  keepPageHrefs,
  mentionOrNull,
  pageLinkOrNull,
} from './dialect/dialect-links'

const TYPE_CLASS = '[&_:is(h2,h3)]:type-heading [&_:is(strong,th)]:font-medium [&_h1]:type-title [&_table]:w-full'
const WEB_PATH = /^\/(?!\/)/

const urlTransform = keepMentionHrefs(keepPageHrefs(keepChipHrefs()))

const CHAT_COMPONENTS: Components = {
  ...COMPONENTS,
  a: ({ href = '', node, children }) =>
    pageLinkOrNull(href) ?? dateChipOrNull(href, node) ?? mentionOrNull(href, node) ?? ordinaryLink(href, children),
}

type Props = {
  readonly children: string
  /** Renders a call timestamp, such as "12:34". Without it, timestamps stay text. */
  readonly renderTimestamp?: (moment: string) => ReactNode
}

/** Chat or agent text, read-only, with the mentions, page links and chips that it may quote. It loads no picture. */
export function ChatMarkdown({ children, renderTimestamp }: Props) {
  return (
    <MarkdownText
      components={CHAT_COMPONENTS}
      urlTransform={urlTransform}
      renderMoment={renderTimestamp}
      className={TYPE_CLASS}
    >
      {children}
    </MarkdownText>
  )
}

/** An address that main would refuse to open stays text, so that no link is dead. */
export function ordinaryLink(href: string, children: ReactNode): ReactNode {
  if (isSafeExternalUrl(href)) {
    return (
      <a href={href} target="_blank" rel="noreferrer noopener" className={MARKDOWN_LINK_CLASS}>
        {children}
      </a>
    )
  }
  if (!WEB_PATH.test(href)) return children
  return (
    <Link href={href} className={MARKDOWN_LINK_CLASS}>
      {children}
    </Link>
  )
}
