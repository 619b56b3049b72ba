/*
 * Renders a document's markdown in the app's own typography, with links and pictures handled by
 * components of its own. The text passes through a memoised parser, while the function that opens
 * documents travels beside it in a context, so that links can reach it without the fixed component
 * table knowing of it. A link becomes a button for another document, an anchor for an accepted
 * outside address, or just its words. Pictures take their source from a hook, not straight from
 * the markdown.
 */
import { createContext, memo, type ReactNode, useContext } from 'react'
import Markdown, { type Components } from 'react-markdown'
import { CORTEX_SLUG_PATTERN } from '../../../../bridge/cortex/cortex-limits'
import { isSafeExternalUrl } from '../../../../bridge/is-safe-external-url'
import { useCortexPicture } from '../../../shared/cortex/cortex-pictures'
import { cx } from '../../../shared/cx'
import {
  COMPONENTS,
  FOOTNOTE_OPTIONS,
  MARKDOWN_LINK_CLASS,
  REMARK_PLUGINS,
} from '../../../shared/markdown/markdown-components'
import { PlainOnError } from '../../../shared/markdown/plain-on-error'
import { DOCUMENT_COPY } from '../document-copy'

/** A document's page in the web app. */
const DOCUMENT_LINK = /^\/cortex\/([^/?#]+)(?:[?#].*)?$/

const BLOCK = 'mb-4 last:mb-0'
/**
 * The `li_&` variants apply to a list inside a list item: a small gap above it and none below.
 */
const LIST = cx(BLOCK, 'measure space-y-1.5 ps-6 marker:text-muted [li_&]:mt-1.5 [li_&]:mb-0')
const HEADING = 'mb-2 text-balance font-semibold first:mt-0'
const CELL = 'px-3 py-2 align-top tabular-nums'

type OpenDocument = (slug: string) => void
/**
 * Without a provider above it, a document link does nothing when pressed.
 */
const OpenDocumentContext = createContext<OpenDocument>(() => {})

/** Headings start at level 3: the page has its own above them. */
const components: Components = {
  ...COMPONENTS,
  // `dir="auto"` lets each paragraph take its direction from its own text. A paragraph with a
  // picture directly in it gives up the reading width, so the picture can be wider than the lines.
  p: ({ children }) => (
    <p dir="auto" className={cx(BLOCK, 'measure has-[>img]:max-w-none')}>
      {children}
    </p>
  ),
  ul: ({ children }) => <ul className={cx(LIST, 'list-disc')}>{children}</ul>,
  // Passing `start` on keeps a list that begins at 3 counting from 3.
  ol: ({ children, start }) => (
    <ol start={start} className={cx(LIST, 'list-decimal')}>
      {children}
    </ol>
  ),
  a: ({ href = '', children }) => <CortexLink href={href}>{children}</CortexLink>,
  img: ({ src, alt = '' }) => <CortexPicture src={src} alt={alt} />,
  pre: ({ children }) => (
    <pre
      className={cx(
        BLOCK,
        'overflow-x-auto rounded-card bg-subtle p-4 text-[0.8125rem] leading-5 [&>code]:p-0 [&>code]:text-[1em]',
      )}
    >
      {children}
    </pre>
  ),
  // Levels 1 and 2 both become h3 and differ only in size and spacing.
  h1: ({ children }) => <h3 className={cx(HEADING, 'mt-10 text-xl')}>{children}</h3>,
  h2: ({ children }) => <h3 className={cx(HEADING, 'mt-8 text-[1.0625rem]/6')}>{children}</h3>,
  h3: ({ children }) => <h4 className={cx(HEADING, 'mt-6')}>{children}</h4>,
  h4: ({ children }) => <h5 className={cx(HEADING, 'mt-6 text-sm')}>{children}</h5>,
  // Levels 5 and 6 share h6, because HTML has no deeper heading.
  h5: ({ children }) => <h6 className={cx(HEADING, 'mt-4 text-sm')}>{children}</h6>,
  h6: ({ children }) => <h6 className={cx(HEADING, 'mt-4 text-secondary text-sm')}>{children}</h6>,
  hr: () => <hr className="my-8 border-border" />,
  blockquote: ({ children }) => (
    <blockquote className={cx(BLOCK, 'measure rounded-card bg-subtle px-4 py-3 text-secondary')}>{children}</blockquote>
  ),
  // The wrapper scrolls sideways, so a wide table doesn't stretch the page.
  table: ({ children }) => (
    <div className={cx(BLOCK, 'overflow-x-auto rounded-card border border-border')}>
      <table className="w-full type-body">{children}</table>
    </div>
  ),
  th: ({ children }) => <th className={cx(CELL, 'bg-subtle text-start font-semibold')}>{children}</th>,
  td: ({ children }) => <td className={cx(CELL, 'border-border border-t')}>{children}</td>,
}

/** A document's text. Raw markup stays text, and nothing is loaded but the document's own pictures, through main. */
export function CortexMarkdown({ children, onOpenDocument }: { children: string; onOpenDocument: OpenDocument }) {
  // A new onOpenDocument reaches the links through the context and renders them again, but the
  // memo below compares only the text, so nothing is parsed again.
  return (
    <OpenDocumentContext value={onOpenDocument}>
      <div className="max-w-3xl text-[0.9375rem]/6 wrap-break-word">
        <ParsedMarkdown text={children} />
      </div>
    </OpenDocumentContext>
  )
}

/** A long text is slow to parse, and the page around it renders for every dialog and every keystroke in one. */
const ParsedMarkdown = memo(function ParsedMarkdown({ text }: { text: string }) {
  return (
    <PlainOnError text={text}>
      <Markdown remarkPlugins={REMARK_PLUGINS} remarkRehypeOptions={FOOTNOTE_OPTIONS} components={components}>
        {text}
      </Markdown>
    </PlainOnError>
  )
})

/**
 * Tries the address as a document first, since a path such as “/cortex/plan” has to open inside
 * the app and not in the browser.
 */
function CortexLink({ href, children }: { href: string; children: ReactNode }) {
  const onOpenDocument = useContext(OpenDocumentContext)
  const slug = cortexLinkSlug(href)
  if (slug !== null) {
    return (
      <button
        type="button"
        data-vemra-href={href} // A copy of it can be pasted into another document as a link.
        onClick={() => onOpenDocument(slug)}
        className={cx(MARKDOWN_LINK_CLASS, 'text-start')}
      >
        {children}
      </button>
    )
  }
  // The words stay readable when the address isn't accepted; only the link is dropped.
  if (!isSafeExternalUrl(href)) return children
  return (
    <a href={href} target="_blank" rel="noopener noreferrer" className={MARKDOWN_LINK_CLASS}>
      {children}
    </a>
  )
}

/**
 * “/cortex/plan?x=1#top” gives “plan”. “/cortex/plan/edit” gives null, because nothing but a query
 * or a hash may follow the slug, and so does a full address with a host. What is captured must
 * also pass the slug pattern. Web parts' links go through the same test in DocumentWebLocation.
 */
export function cortexLinkSlug(href: string): string | null {
  const slug = DOCUMENT_LINK.exec(href)?.[1]
  return slug && CORTEX_SLUG_PATTERN.test(slug) ? slug : null
}

function CortexPicture({ src, alt }: { src: string | undefined; alt: string }) {
  const picture = useCortexPicture(src)
  if (picture.status === 'ready') {
    return (
      <img
        src={picture.src}
        data-vemra-src={src} // A copy of it can be pasted into another document.
        alt={alt}
        className="inline-block max-h-96 max-w-full rounded-card border border-border"
      />
    )
  }
  // 'none' is final and leaves a line of text. Whatever status remains gets the grey box below,
  // which is named by the alt text or, without one, by the loading label.
  if (picture.status === 'none') return <span className="text-muted italic">{DOCUMENT_COPY.imageNotShown(alt)}</span>
  return (
    <span
      role="img"
      aria-label={alt || DOCUMENT_COPY.pictureLoading}
      className="bone inline-block h-24 w-40 rounded-card bg-border"
    />
  )
}
