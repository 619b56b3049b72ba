import { type ComponentProps, createContext, memo, useContext, useMemo, useState } from 'react'
import ReactMarkdown, { type Components, type ExtraProps, type UrlTransform } from 'react-markdown'
import { cortexPictureOf } from '../../bridge/cortex/cortex-picture'
import { isPageLinkHref, pageLinkTargetFromHref } from '../../bridge/markdown/page-links'
import { cx } from '../../renderer/shared/cx'
import {
  COMPONENTS,
  FOOTNOTE_OPTIONS,
  imageNotShown,
  REMARK_PLUGINS,
} from '../../renderer/shared/markdown/markdown-components'
import { PlainOnError } from '../../renderer/shared/markdown/plain-on-error'
import { ordinaryLink } from '../editor/chat-markdown'
import { PageLinkChip, pageLinkDataAttributes } from '../editor/chips/page-link-chip'
import {
  dateChipOrNull,
  keepChipHrefs,
  keepMentionHrefs,
  keepPageHrefs,
  mentionOrNull,
  pageLinkOrNull,
} from '../editor/dialect/dialect-links'
import {
  DOCUMENT_BODY_CLASS,
  DOCUMENT_MEASURE_CLASS,
  DOCUMENT_TABLE_SCROLL_CLASS,
  MARKDOWN_IMAGE_ATTRIBUTE,
} from '../editor/document-body'
import { PageLinkNamesFeed } from '../editor/names/page-link-names-feed'
import { type PageLinkNamesStore, usePageLinkNamesStore } from '../editor/names/page-link-names-store'
import { decodeSegment } from '../runtime/relay/request-family'

const MARKDOWN_BODY_CLASS = 'min-w-0 wrap-break-word'
const DEFAULT_CLASS_NAME = 'text-primary text-sm leading-relaxed'
const DROPPED_PICTURE_ELEMENTS = ['img']

const EVERYDAY_COMPONENTS: Components = { ...COMPONENTS, a: MarkdownLink }
/** Everything else takes the document's typography. */
const DOCUMENT_COMPONENTS: Components = {
  a: MarkdownLink,
  img: DocumentPicture,
  input: COMPONENTS.input,
  li: FootnoteOrItem,
  p: ({ node, children }) => <p data-figure={holdsOnlyPicture(node) || undefined}>{children}</p>,
  section: COMPONENTS.section,
  table: ({ children }) => (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls a wide table from here.
    <div tabIndex={0} className={DOCUMENT_TABLE_SCROLL_CLASS}>
      <table>{children}</table>
    </div>
  ),
}

type ReferenceOptions = {
  readonly renderLinksAsText?: boolean
  readonly names?: PageLinkNamesStore
  /** For a piece of a text: the numbers that its footnotes have in the whole. */
  readonly footnotes?: ReadonlyMap<string, number>
}
const ReferenceContext = createContext<ReferenceOptions>({})

type TextProps = {
  readonly children: string
  readonly className?: string
  /** Mentions, chips and page links stay as they are. */
  readonly renderLinksAsText?: boolean
  readonly urlTransform?: UrlTransform
  /** For the document variant. The everyday one shows no picture anyway. */
  readonly dropPictures?: boolean
}

type MarkdownProps = TextProps & {
  /** "default" is for short text that an agent wrote, "document" for a document's body. */
  readonly variant?: 'default' | 'document'
  readonly pageLinkNames?: PageLinkNamesStore
  readonly footnotes?: ReferenceOptions['footnotes']
}

/** Text in the documents' dialect, read-only. Raw markup stays text. */
export function Markdown({ variant = 'default', pageLinkNames, ...props }: MarkdownProps) {
  if (variant === 'document') return <DocumentMarkdown {...props} sharedNames={pageLinkNames} />
  const { className = DEFAULT_CLASS_NAME, dropPictures, footnotes, ...text } = props
  return (
    <div className={cx(MARKDOWN_BODY_CLASS, className)}>
      <ParsedText {...text} components={EVERYDAY_COMPONENTS} />
    </div>
  )
}

/** Whoever passes `sharedNames` also renders their feed, so that a body of several pieces reads each name once. */
function DocumentMarkdown({
  sharedNames,
  className,
  ...text
}: TextProps & Pick<MarkdownProps, 'footnotes'> & { sharedNames?: PageLinkNamesStore }) {
  const ownNames = usePageLinkNamesStore()
  return (
    <div className={cx(MARKDOWN_BODY_CLASS, DOCUMENT_BODY_CLASS, DOCUMENT_MEASURE_CLASS, className)}>
      {!sharedNames && <PageLinkNamesFeed names={ownNames} />}
      <ParsedText {...text} names={sharedNames ?? ownNames} components={DOCUMENT_COMPONENTS} />
    </div>
  )
}

/** A long text is slow to parse, and the page around it renders often. */
const ParsedText = memo(function ParsedText(props: TextProps & ReferenceOptions & { components: Components }) {
  const { children, components, urlTransform, dropPictures, renderLinksAsText, names, footnotes } = props
  return (
    <ReferenceContext value={{ renderLinksAsText, names, footnotes }}>
      <PlainOnError text={children}>
        <ReactMarkdown
          remarkPlugins={REMARK_PLUGINS}
          remarkRehypeOptions={FOOTNOTE_OPTIONS}
          components={components}
          urlTransform={keepMentionHrefs(keepPageHrefs(keepChipHrefs(urlTransform)))}
          disallowedElements={dropPictures ? DROPPED_PICTURE_ELEMENTS : undefined}
        >
          {children}
        </ReactMarkdown>
      </PlainOnError>
    </ReferenceContext>
  )
})

function MarkdownLink({ href = '', node, children }: ComponentProps<'a'> & ExtraProps) {
  const { renderLinksAsText, names, footnotes } = useContext(ReferenceContext)
  if (node?.properties.dataFootnoteRef) return footnotes?.get(footnoteLabel(href)) ?? children
  if (names && isPageLinkHref(href)) return <PageLinkReadOnly href={href} names={names} />
  const chip = pageLinkOrNull(href) ?? dateChipOrNull(href, node) ?? mentionOrNull(href, node)
  return chip ?? (renderLinksAsText ? children : ordinaryLink(href, children))
}

function FootnoteOrItem({ id = '', className, children }: ComponentProps<'li'>) {
  const { footnotes } = useContext(ReferenceContext)
  return (
    <li className={className} value={footnotes?.get(footnoteLabel(id))}>
      {children}
    </li>
  )
}

/** The renderer makes a footnote's id and the link to it out of its label. */
function footnoteLabel(idOrHref: string): string {
  const label = /^#?user-content-fn-(.+)/.exec(idOrHref)?.[1]
  return label === undefined ? '' : `^${decodeSegment(label)}`
}

function PageLinkReadOnly({ href, names }: { href: string; names: PageLinkNamesStore }) {
  const target = useMemo(() => pageLinkTargetFromHref(href), [href])
  if (!target) return pageLinkOrNull(href)
  return (
    <span {...pageLinkDataAttributes(target)}>
      <PageLinkChip target={target} names={names} />
    </span>
  )
}

/** Only the knowledge base's own pictures are loaded, by `showCortexPictures`, which finds them by `data-vemra-src`. */
function DocumentPicture({ src, alt = '', title }: ComponentProps<'img'>) {
  const [failedSrc, setFailedSrc] = useState<string>()
  const isStored = cortexPictureOf(src) !== null
  if (!isStored || src === failedSrc) {
    return <span className="text-muted italic">{imageNotShown(isStored ? alt : src)}</span>
  }
  return (
    <img
      key={src}
      {...{ [MARKDOWN_IMAGE_ATTRIBUTE]: '', title }}
      data-vemra-src={src}
      alt={alt}
      decoding="async"
      onError={() => setFailedSrc(src)}
    />
  )
}

function holdsOnlyPicture(paragraph: ExtraProps['node']): boolean {
  const [first, second] = paragraph?.children ?? []
  return first?.type === 'element' && first.tagName === 'img' && !second
}
