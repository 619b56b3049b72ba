import { createContext, type ReactNode, useContext } from 'react'
import type { Components, Options } from 'react-markdown'
import remarkBreaks from 'remark-breaks'
import remarkGfm from 'remark-gfm'
import { cx } from '../cx'
import { TickBox } from '../fields/tick-box'
import { remarkDefinitions } from './remark-definitions'
import { remarkRawMarkup } from './remark-raw-markup'

const MARKDOWN_COPY = { imageNotShown: 'Image not shown', done: 'Done', toDo: 'To do' }

export const MARKDOWN_LINK_CLASS = 'wrap-anywhere text-accent underline underline-offset-2 hover:text-primary'

export const imageNotShown = (src: string | undefined) =>
  src ? `${MARKDOWN_COPY.imageNotShown}: ${src}` : MARKDOWN_COPY.imageNotShown

/** "A date takes 5~8 bytes, a time 4~7" has nothing struck out: that takes two tildes. */
export const REMARK_PLUGINS = [
  [remarkGfm, { singleTilde: false }],
  remarkRawMarkup,
  remarkBreaks,
  remarkDefinitions,
] satisfies Options['remarkPlugins']

/**
 * A footnote has no link back to its place in the text, which would only show as a dead arrow. The hidden label of the
 * notes is no heading, or a document's outline would list it.
 */
export const FOOTNOTE_OPTIONS = { footnoteBackContent: () => [], footnoteLabelTagName: 'div' }

/** Renders a call timestamp, such as "4:05". */
export const MomentContext = createContext<(moment: string) => ReactNode>((moment) => moment)

const BLOCK = 'mb-2 last:mb-0'
const HEADING = 'mt-4 mb-2 font-semibold first:mt-0'
const CELL = 'border-border border-b px-2 py-1.5 align-top first:ps-0'

/** How markdown elements are rendered. Nothing navigates or loads: a link renders as its text, an image as its URL. */
export const COMPONENTS: Components = {
  p: ({ children }) => <p className={BLOCK}>{children}</p>,
  ul: ({ children }) => <ul className={cx(BLOCK, 'list-disc space-y-1 ps-5')}>{children}</ul>,
  ol: ({ children, start }) => (
    <ol start={start} className={cx(BLOCK, 'list-decimal space-y-1 ps-6')}>
      {children}
    </ol>
  ),
  li: ({ children }) => (
    <li className="leading-relaxed has-[>span>input]:list-none [&>span:has(input)]:-ms-5 [&>span:has(input)]:me-1 [&>span:has(input)]:align-text-bottom">
      {children}
    </li>
  ),
  input: ({ checked }) => (
    <TickBox
      checked={Boolean(checked)}
      onChange={() => {}}
      disabled
      aria-label={checked ? MARKDOWN_COPY.done : MARKDOWN_COPY.toDo}
    />
  ),
  strong: ({ children }) => <strong className="font-semibold">{children}</strong>,
  em: ({ children }) => <em className="italic">{children}</em>,
  a: ({ children }) => children,
  img: ({ src }) => imageNotShown(src),
  code: ({ children, className }) =>
    className?.startsWith('language-') ? (
      // biome-ignore lint/a11y/noNoninteractiveTabindex: focusable so that long lines can be scrolled by keyboard.
      <code tabIndex={0} className="block overflow-x-auto whitespace-pre font-mono">
        {children}
      </code>
    ) : (
      <code className="rounded-tick bg-subtle px-1 py-0.5 font-mono text-[0.9em]">{children}</code>
    ),
  pre: ({ children }) => (
    <pre
      className={cx(
        BLOCK,
        'overflow-x-auto rounded-control bg-subtle p-3 text-[0.8125rem] leading-5 [&>code]:p-0 [&>code]:text-[1em]',
      )}
    >
      {children}
    </pre>
  ),
  h1: ({ children }) => <h1 className={cx(HEADING, 'text-base')}>{children}</h1>,
  h2: ({ children }) => <h2 className={HEADING}>{children}</h2>,
  h3: ({ children }) => <h3 className={HEADING}>{children}</h3>,
  time: ({ children }) => useContext(MomentContext)(typeof children === 'string' ? children : ''),
  hr: () => <hr className="my-4 border-border" />,
  /** The footnotes. */
  section: ({ children }) => (
    <section className="mt-6 border-border border-t pt-3 text-[0.875em] text-secondary [&>ol]:my-0">{children}</section>
  ),
  blockquote: ({ children }) => (
    <blockquote className={cx(BLOCK, 'border-border border-s-2 ps-3 text-secondary')}>{children}</blockquote>
  ),
  table: ({ children }) => (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls a wide table from here.
    <div tabIndex={0} className={cx(BLOCK, 'overflow-x-auto')}>
      <table>{children}</table>
    </div>
  ),
  th: ({ children }) => <th className={cx(CELL, 'text-start font-semibold')}>{children}</th>,
  td: ({ children }) => <td className={CELL}>{children}</td>,
}
