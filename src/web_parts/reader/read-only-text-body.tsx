import { type ReactNode, useMemo } from 'react'
import { type BodySegment, splitMarkdownByWidgetEnvelopes } from '../../bridge/markdown/widget-envelopes'
import { cx } from '../../renderer/shared/cx'
import { DOCUMENT_MEASURE_CLASS } from '../editor/document-body'
import { PageLinkNamesFeed } from '../editor/names/page-link-names-feed'
import { usePageLinkNamesStore } from '../editor/names/page-link-names-store'
import { READ_ONLY_EMPTY_BODY, READ_ONLY_EMPTY_TITLE } from '../editor/viewer/reader-copy'
import { useAsync } from '../runtime/query/use-async'
import { WidgetBlock } from '../widgets/block/widget-block'
import { readWidgets } from '../widgets/widget-requests'
import { FallbackNotice } from './fallback-notice'
import { Markdown } from './markdown'
import { type DocReaderView, extractedText } from './reader-view'
import { footnoteNumbers, withSharedDefinitions } from './shared-definitions'

/** A heading that opens a run of text has lost its own margin. */
const ROOM_ABOVE_HEADING = 'not-first:has-[>:is(h1,h2):first-child]:mt-4'

type ReadOnlyTextBodyProps = {
  readonly doc: DocReaderView
  /** Shown for a blank text, in place of the usual notice. */
  readonly emptyFallback?: ReactNode
}

/** A document's text with its widgets live. Another document needs another `key`. */
export function ReadOnlyTextBody({ doc, emptyFallback }: ReadOnlyTextBodyProps) {
  const text = extractedText(doc)
  const segments = useMemo(() => splitMarkdownByWidgetEnvelopes(text), [text])
  if (segments.some(({ type }) => type === 'widget')) return <ProseWithWidgets slug={doc.slug} segments={segments} />
  if (text.trim() === '') {
    return emptyFallback ?? <FallbackNotice title={READ_ONLY_EMPTY_TITLE} body={READ_ONLY_EMPTY_BODY} />
  }
  return <Markdown variant="document">{text}</Markdown>
}

function ProseWithWidgets({ slug, segments }: { slug: string; segments: readonly BodySegment[] }) {
  const { widgetsById, isLoading } = useDocWidgets(slug, segments)
  const names = usePageLinkNamesStore()
  const [texts, footnotes] = useMemo(() => {
    const pieces = segments.map((segment) => (segment.type === 'markdown' ? segment.text : ''))
    return [withSharedDefinitions(pieces), footnoteNumbers(pieces)]
  }, [segments])
  return (
    <div className={cx(DOCUMENT_MEASURE_CLASS, 'grid grid-cols-1 gap-4')}>
      <PageLinkNamesFeed names={names} />
      {segments.map((segment, at) => {
        if (segment.type === 'markdown') {
          return (
            <Markdown
              // biome-ignore lint/suspicious/noArrayIndexKey: a run of text is known only by its place.
              key={at}
              variant="document"
              pageLinkNames={names}
              footnotes={footnotes}
              className={ROOM_ABOVE_HEADING}
            >
              {texts[at] ?? ''}
            </Markdown>
          )
        }
        const { widgetId } = segment
        const widget = widgetsById.get(widgetId)
        // biome-ignore lint/suspicious/noArrayIndexKey: one widget can stand in a text twice.
        return <WidgetBlock key={`${widgetId}-${at}`} {...{ widgetId, widget, slug }} loading={isLoading} />
      })}
    </div>
  )
}

/** The page may show a kept text first. If the fresh one names other widgets, their records are read too. */
function useDocWidgets(slug: string, segments: readonly BodySegment[]) {
  const requestKey = segments.flatMap((segment) => (segment.type === 'widget' ? segment.widgetId : [])).join()
  const { data, isLoading } = useAsync(() => readWidgets(slug), { requestKey })
  const widgetsById = useMemo(() => new Map(data?.map((widget) => [widget.id, widget])), [data])
  return { widgetsById, isLoading }
}
