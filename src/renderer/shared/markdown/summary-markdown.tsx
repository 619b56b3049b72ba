import { createContext, type ReactNode, useContext } from 'react'
import Markdown, { type Components } from 'react-markdown'
import remarkBreaks from 'remark-breaks'
import remarkGfm from 'remark-gfm'
import { isChatLink } from './is-chat-link'
import { COMPONENTS } from './markdown-components'
import { remarkCallMoments } from './remark-call-moments'

type RenderMoment = (moment: string) => ReactNode

type Props = {
  readonly children: string
  /** Renders a call timestamp, such as "4:05". Without it, timestamps stay text. */
  readonly renderMoment?: RenderMoment
  /** Whether links can be followed. */
  readonly links?: boolean
}

const PLUGINS = [remarkGfm, remarkBreaks]
const PLUGINS_WITH_MOMENTS = [...PLUGINS, remarkCallMoments]

const LINK_CLASS = 'wrap-anywhere text-accent underline underline-offset-2 hover:text-primary'

const LINKS: Components['a'] = ({ href = '', children }) =>
  isChatLink(href) ? (
    <a href={href} target="_blank" rel="noreferrer noopener" className={LINK_CLASS}>
      {children}
    </a>
  ) : (
    children
  )

// Module-level maps: new components on each render would remount the buttons inside and drop their focus.
const MomentContext = createContext<RenderMoment>((moment) => moment)
const WITHOUT_LINKS: Components = {
  ...COMPONENTS,
  time: ({ children }) => useContext(MomentContext)(typeof children === 'string' ? children : ''),
}
const WITH_LINKS: Components = { ...WITHOUT_LINKS, a: LINKS }

/** Renders markdown written by people or agents. Raw HTML stays text, and images aren't loaded. */
export function SummaryMarkdown({ children, renderMoment, links = false }: Props) {
  const text = (
    // A column that can shrink to zero keeps long URLs, code lines and tables from widening a grid or flex parent.
    <div className="grid grid-cols-1 wrap-break-word text-primary text-sm leading-relaxed">
      <div>
        <Markdown
          remarkPlugins={renderMoment ? PLUGINS_WITH_MOMENTS : PLUGINS}
          components={links ? WITH_LINKS : WITHOUT_LINKS}
        >
          {children}
        </Markdown>
      </div>
    </div>
  )
  return renderMoment ? <MomentContext value={renderMoment}>{text}</MomentContext> : text
}
