/*
 * Supplies the building blocks that the proposal bodies are made of: labelled rows, quotes, lists,
 * notes, warnings and headed groups. They take finished text or nodes and keep no state. Rows and
 * lists draw nothing when they are empty, so callers can pass optional data without a test of
 * their own. Rows also read the card look from context, and lay themselves out differently in the
 * panel.
 */
import { Fragment, type ReactNode } from 'react'
import { cx } from '../../../shared/cx'
import { useCardLook } from '../proposals/proposal-frame'

export const INSET_CLASS = 'flex flex-col gap-0.5 rounded-control bg-subtle px-3 py-2'

type Content = { readonly children: ReactNode }
type RowsProps = {
  readonly rows: readonly { readonly label: string; readonly value: string | null }[]
  readonly label?: string
}

/** A row without a value is left out. */
export function BodyRows({ rows, label }: RowsProps) {
  const inPanel = useCardLook() === 'panel'
  // Drops empty strings as well as null, but keeps the text "0".
  const shown = rows.filter(({ value }) => value)
  // An empty dl would still take up a gap in the card.
  if (shown.length === 0) return null
  return (
    <dl aria-label={label} className={cx('flex flex-col', inPanel ? 'gap-2' : 'gap-1')}>
      {shown.map((row) => (
        <div key={row.label} className="flex gap-3">
          <dt className={cx('shrink-0 text-muted', !inPanel && 'w-18')}>{row.label}</dt>
          <dd className={cx('min-w-0 grow', inPanel && 'text-end')}>
            <bdi>{row.value && <BreakableText>{row.value}</BreakableText>}</bdi>
          </dd>
        </div>
      ))}
    </dl>
  )
}

/** Lets an email address break after "@" and after a dot, before it breaks inside a word. */
function BreakableText({ children }: { readonly children: string }) {
  // Other values stay whole, so a figure such as "2.5" gets no break point.
  if (!children.includes('@')) return children
  return children.split(/(?<=[@.])(?=\S)/).map((part, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the parts are one text, and keep no state.
    <Fragment key={index}>
      {index > 0 && <wbr />}
      {part}
    </Fragment>
  ))
}

/**
 * Line breaks are kept for plain strings only. Rendered markdown brings its own blocks, and the
 * white space between them must not show.
 */
export function BodyQuote({ label, children }: Content & { readonly label: string }) {
  return (
    <blockquote
      aria-label={label}
      dir="auto"
      className={cx('min-w-0 border-border border-s-2 ps-3', typeof children === 'string' && 'whitespace-pre-wrap')}
    >
      {children}
    </blockquote>
  )
}

type ListProps = { readonly label: string; readonly lines: readonly ReactNode[]; readonly marker?: 'number' | 'bullet' }

/**
 * Without a marker the list is a ul with no bullet or indent classes. Numbers call for an ol, so
 * that the order is also in the markup.
 */
export function BodyList({ label, lines, marker }: ListProps) {
  if (lines.length === 0) return null
  const List = marker === 'number' ? 'ol' : 'ul'
  return (
    <List
      aria-label={label}
      className={cx(
        'space-y-1 marker:text-muted',
        marker === 'number' && 'list-decimal ps-6',
        marker === 'bullet' && 'list-disc ps-5',
      )}
    >
      {lines.map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: lines may be equal, and never move.
        <li key={index}>{line}</li>
      ))}
    </List>
  )
}

export const BodyWarning = ({ children }: Content) => <p className="tone-amber rounded-control px-3 py-2">{children}</p>

export const BodyNote = ({ children }: Content) => <p className="text-muted type-caption">{children}</p>

export function BodyHeading({ heading, children }: Content & { readonly heading: string }) {
  return (
    <div className="flex flex-col gap-1">
      <BodyNote>{heading}</BodyNote>
      {children}
    </div>
  )
}
