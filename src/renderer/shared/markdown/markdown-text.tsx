import type { ReactNode } from 'react'
import Markdown, { type Components, type UrlTransform } from 'react-markdown'
import { FOOTNOTE_OPTIONS, MomentContext, REMARK_PLUGINS } from './markdown-components'
import { PlainOnError } from './plain-on-error'
import { remarkCallMoments } from './remark-call-moments'

const PLUGINS_WITH_MOMENTS = [...REMARK_PLUGINS, remarkCallMoments]

type Props = {
  readonly children: string
  /** A module-level map: new components on each render would remount the buttons inside and drop their focus. */
  readonly components: Components
  readonly urlTransform?: UrlTransform
  readonly renderMoment?: (moment: string) => ReactNode
  readonly className?: string
}

/** What `SummaryMarkdown` and `ChatMarkdown` share. They differ in what they make of a link. */
export function MarkdownText({ renderMoment, className, ...markdown }: Props) {
  const text = (
    // A column that can shrink to zero keeps long URLs, code lines and tables from widening a grid or flex parent.
    <div className="grid grid-cols-1 wrap-break-word text-primary text-sm leading-relaxed">
      <div className={className}>
        <PlainOnError text={markdown.children}>
          <Markdown
            remarkPlugins={renderMoment ? PLUGINS_WITH_MOMENTS : REMARK_PLUGINS}
            remarkRehypeOptions={FOOTNOTE_OPTIONS}
            {...markdown}
          />
        </PlainOnError>
      </div>
    </div>
  )
  return renderMoment ? <MomentContext value={renderMoment}>{text}</MomentContext> : text
}
