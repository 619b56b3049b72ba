import { memo, type ReactNode } from 'react'
import Markdown, { type Components, type Options, type UrlTransform } from 'react-markdown'
import { FOOTNOTE_OPTIONS, MomentContext, REMARK_PLUGINS } from './markdown-components'
import { PlainOnError } from './plain-on-error'
import { remarkCallMoments } from './remark-call-moments'

const PLUGINS_WITH_MOMENTS = [...REMARK_PLUGINS, remarkCallMoments]

type Props = {
  /** A text, or its blocks: one that stays the same isn't parsed again. */
  readonly children: string | readonly string[]
  /** A module-level map: new components on each render would remount the buttons inside and drop their focus. */
  readonly components: Components
  readonly urlTransform?: UrlTransform
  readonly renderMoment?: (moment: string) => ReactNode
  readonly className?: string
}

/** What `SummaryMarkdown` and `ChatMarkdown` share. They differ in what they make of a link. */
export function MarkdownText({ children, renderMoment, className, ...options }: Props) {
  const blocks = typeof children === 'string' ? [children] : children
  const remarkPlugins = renderMoment ? PLUGINS_WITH_MOMENTS : REMARK_PLUGINS
  const text = (
    // A column that can shrink to zero keeps long URLs, code lines and tables from widening a grid or flex parent.
    <div className="grid grid-cols-1 wrap-break-word text-primary text-sm leading-relaxed">
      <div className={className}>
        {blocks.map((block, at) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: blocks are only ever added at the end.
          <Block key={at} {...options} remarkPlugins={remarkPlugins}>
            {block}
          </Block>
        ))}
      </div>
    </div>
  )
  return renderMoment ? <MomentContext value={renderMoment}>{text}</MomentContext> : text
}

type BlockProps = Pick<Options, 'components' | 'urlTransform' | 'remarkPlugins'> & { readonly children: string }

const Block = memo(function Block({ children, ...options }: BlockProps) {
  return (
    <PlainOnError text={children}>
      <Markdown remarkRehypeOptions={FOOTNOTE_OPTIONS} {...options}>
        {children}
      </Markdown>
    </PlainOnError>
  )
})
