/*
 * Provides the fixed parts around the transcript: the heading with its toggles, the search field,
 * and the notice about a shortened agents' copy. None of them holds state of its own: whether the
 * transcript is open, whether the search is shown and what the query is come from the parent, and
 * presses and typing go back through callbacks.
 */
import { useEffect, useRef } from 'react'
import { IconButton } from '../../shared/controls/icon-button'
import { cx } from '../../shared/cx'
import { SearchField } from '../../shared/fields/search-field'
import { takesEscape } from '../../shared/fields/typing-keys'
import { CallIcon } from '../../shared/icons/call-icon'
import { TRANSCRIPT_COPY, transcriptLinesLabel } from './transcript-copy'

/**
 * open and searchShown are separate: this bar doesn't link the two, so their owner decides how one
 * affects the other.
 */
type BarProps = {
  readonly headingId: string
  readonly rowCount: number
  readonly open: boolean
  readonly onToggle: () => void
  readonly searchShown: boolean
  readonly onSearchToggle: () => void
}

/** The heading that expands and collapses the transcript, and its search. */
export function TranscriptBar({ headingId, rowCount, open, onToggle, searchShown, onSearchToggle }: BarProps) {
  // With no rows there is nothing to expand or search, so the heading is plain text and the count
  // and the search button are left out.
  return (
    <div className="flex min-h-8 items-center gap-2">
      <h3 id={headingId} className="type-heading">
        {rowCount === 0 ? (
          TRANSCRIPT_COPY.heading
        ) : (
          <button
            type="button"
            aria-expanded={open}
            onClick={onToggle}
            className="touch-target -ml-1 flex items-center gap-1 rounded-control py-1 pr-1.5 hover:bg-hover"
          >
            <CallIcon
              name="chevronRight"
              className={cx('size-4 text-secondary transition-transform duration-80', open && 'rotate-90')}
            />
            {TRANSCRIPT_COPY.heading}
          </button>
        )}
      </h3>
      {rowCount > 0 && (
        <>
          <span className="flex-1 type-caption text-muted tabular-nums">{transcriptLinesLabel(rowCount)}</span>
          <IconButton
            label={TRANSCRIPT_COPY.searchToggle}
            data-tip={TRANSCRIPT_COPY.searchTitle}
            aria-expanded={searchShown}
            onClick={onSearchToggle}
          >
            <CallIcon name="search" className="size-4" />
          </IconButton>
        </>
      )}
    </div>
  )
}

type FieldProps = {
  readonly query: string
  readonly onQueryChange: (query: string) => void
  readonly takesFocus: boolean
}

/**
 * Escape clears a query that has text. With an empty field the key isn't handled here, so handlers
 * further out can still act on it.
 */
export function TranscriptSearchField({ query, onQueryChange, takesFocus }: FieldProps) {
  const field = useRef<HTMLInputElement>(null)
  // Runs at mount and when takesFocus changes, not on typing. A field that mounts with it false
  // leaves the focus where it is.
  useEffect(() => {
    if (takesFocus) field.current?.focus()
  }, [takesFocus])

  return (
    <SearchField
      ref={field}
      label={TRANSCRIPT_COPY.searchLabel}
      placeholder={TRANSCRIPT_COPY.searchLabel}
      value={query}
      onChange={onQueryChange}
      onKeyDown={(event) => query !== '' && takesEscape(event) && onQueryChange('')}
    />
  )
}

/** Only the agents' copy is cut short, so the body can wait until the transcript is read. */
export function TruncatedNotice({ open }: { open: boolean }) {
  // The title shows even when the transcript is collapsed; only the explanation depends on open.
  return (
    <div className="flex gap-2 rounded-control bg-subtle px-3 py-2 text-secondary">
      <span className="flex h-[1lh] items-center">
        <CallIcon name="info" className="size-4" />
      </span>
      <div>
        <p className="type-strong">{TRANSCRIPT_COPY.truncatedTitle}</p>
        {open && <p>{TRANSCRIPT_COPY.truncatedBody}</p>}
      </div>
    </div>
  )
}
