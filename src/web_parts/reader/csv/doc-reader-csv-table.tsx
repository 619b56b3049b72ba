/*
 * Loads a CSV document's file, passes on its row count and shows its first rows in a grid with a
 * search field and a download link. The outer component deals with loading, failure and an empty
 * file, so the searchable part can rely on a header. There the query is normalized and deferred,
 * each row becomes one string to search, and the matches go to the grid as positions. The memoized
 * steps keep the arrays the same while a letter is typed, so the memoized grid can wait for the
 * deferred search.
 */
import { useDeferredValue, useEffect, useEffectEvent, useId, useMemo, useState } from 'react'
import { SearchField } from '../../../renderer/shared/fields/search-field'
import { takesEscape } from '../../../renderer/shared/fields/typing-keys'
import { plainName } from '../../../renderer/shared/search-text'
import {
  CSV_DOWNLOAD_LABEL,
  CSV_EMPTY,
  CSV_ERROR,
  CSV_LOADING,
  CSV_NO_ACCESS,
  CSV_SEARCH_LABEL,
  CSV_SEARCH_PLACEHOLDER,
  csvCapNote,
  csvCapSearchNote,
  csvColumnCapNote,
  csvFilteredShapeLabel,
  csvShapeLabel,
} from '../../editor/viewer/grid-copy'
import type { DocBodyContext } from '../doc-body-context'
import { ReadOnlyTextBody } from '../read-only-text-body'
import { hasText } from '../reader-view'
import {
  isKeptFileAccessLost,
  type KeptFileOptions,
  reportKeptFileFailure,
  useKeptDocumentFile,
} from '../use-kept-document-file'
import { DownloadLink, VIEWER_CARD_CLASS, ViewerNote } from '../viewer-pieces'
import { DocReaderCsvGrid } from './doc-reader-csv-grid'
import { CSV_ROW_CAP, type CsvRows, readCsv } from './parse-csv'

/** Thousands of columns would freeze the window. */
const CSV_COLUMN_CAP = 500

type CsvTableProps = Pick<DocBodyContext, 'doc' | 'fileAccess' | 'canDownloadSource' | 'csvFetch' | 'onCsvRowCount'>

/** A CSV file's first rows, with a search over them. */
export function DocReaderCsvTable({ doc, fileAccess, canDownloadSource, csvFetch, onCsvRowCount }: CsvTableProps) {
  const { slug } = doc
  const { data, isLoading, error } = useKeptCsv({ doc, access: fileAccess, fetchSource: csvFetch })
  // Null while there is no data, and also for a file too long to count.
  const rowCount = data?.rowCount ?? null

  // An effect event calls the newest `onCsvRowCount` without being a dependency, so a parent that
  // passes a new function on each render isn't told the same count again.
  const tellRowCount = useEffectEvent((of: string, count: number | null) => onCsvRowCount?.(of, count))
  useEffect(() => {
    tellRowCount(slug, rowCount)
  }, [slug, rowCount])
  // In an effect, so that an error is reported when it appears and not on each render that still
  // carries it.
  useEffect(() => {
    if (error) reportKeptFileFailure(error, 'cortex.reader.csv_fetch')
  }, [error])

  if (isLoading) return <ViewerNote>{CSV_LOADING}</ViewerNote>
  // This asks for the data and not for the error, so rows that were loaded stay on the screen even
  // if an error comes with them.
  if (!data) {
    return (
      <div className="grid grid-cols-1 gap-6">
        <ViewerNote role="alert" size="max-w-3xl">
          {isKeptFileAccessLost(error) && !canDownloadSource ? CSV_NO_ACCESS : CSV_ERROR}
        </ViewerNote>
        {hasText(doc) && <ReadOnlyTextBody doc={doc} />}
      </div>
    )
  }
  // Only an empty text gives no rows at all. A single line break already gives a header with one
  // empty field, and so a grid.
  const [header] = data.rows
  if (!header) return <ViewerNote>{CSV_EMPTY}</ViewerNote>
  return <SearchableGrid {...{ slug, canDownloadSource, header }} fileRows={data.rows} />
}

const useKeptCsv = (options: KeptFileOptions) => useKeptDocumentFile(options, readCsv)

type SearchableGridProps = {
  readonly slug: string
  readonly canDownloadSource: boolean
  readonly header: readonly string[]
  /** Beginning with the header. */
  readonly fileRows: CsvRows
}

function SearchableGrid({ slug, canDownloadSource, header, fileRows }: SearchableGridProps) {
  const tableId = useId()
  const [query, setQuery] = useState('')
  // The letter shows first, and the rows follow.
  const needle = useDeferredValue(plainName(query.trim()))
  // `readCsv` keeps up to 502 rows: the header, 500 to show and one spare. Positions 1 to 500 are
  // taken here, which leaves out the header and the spare.
  const rows = useMemo(() => fileRows.slice(1, CSV_ROW_CAP + 1), [fileRows])
  // Built from the full rows and not from the cut ones, so a match in column 501 still brings up
  // its row, although that cell isn't drawn.
  const haystacks = useMemo(() => buildCsvRowHaystacks(rows), [rows])
  // Every string contains the empty needle, so without a search all rows pass. The positions stay
  // in file order.
  const visibleIndices = useMemo(
    () => haystacks.flatMap((haystack, index) => (haystack.includes(needle) ? index : [])),
    [haystacks, needle],
  )
  // Independent of the query, so the grid gets the same `header` and `rows` during a search and
  // only the positions change.
  const drawn = useMemo(() => ({ header: firstColumns(header), rows: rows.map(firstColumns) }), [header, rows])
  // A header with 500 data rows makes 501 and just fits. The spare row makes 502, and then the
  // file is longer than what is shown.
  const capped = fileRows.length > CSV_ROW_CAP + 1
  // Taken from the deferred needle and not from `query`, so the count and the notes change
  // together with the rows they describe.
  const filtering = needle !== ''

  return (
    <div className="grid grid-cols-1 gap-2">
      <DocReaderCsvToolbar
        {...{ slug, canDownloadSource, tableId, query, capped }}
        onQueryChange={setQuery}
        matchCount={filtering ? visibleIndices.length : null}
        rowCount={rows.length}
        columnCount={header.length}
      />
      <div className={VIEWER_CARD_CLASS}>
        <DocReaderCsvGrid {...{ tableId, visibleIndices, capped, filtering }} {...drawn} />
      </div>
      {capped && (
        <p className="text-muted type-caption">{filtering ? csvCapSearchNote(CSV_ROW_CAP) : csvCapNote(CSV_ROW_CAP)}</p>
      )}
      {fileRows.some((cells) => cells.length > CSV_COLUMN_CAP) && (
        <p className="text-muted type-caption">{csvColumnCapNote(CSV_COLUMN_CAP)}</p>
      )}
    </div>
  )
}

const firstColumns = (cells: readonly string[]) => cells.slice(0, CSV_COLUMN_CAP)

/** A search field takes no line break, so no match runs across two cells. */
function buildCsvRowHaystacks(rows: CsvRows): string[] {
  return rows.map((cells) => plainName(cells.join('\n')))
}

type CsvToolbarProps = {
  readonly slug: string
  readonly canDownloadSource: boolean
  readonly tableId: string
  readonly query: string
  readonly onQueryChange: (query: string) => void
  /** Null while nothing is searched for. */
  readonly matchCount: number | null
  /**
   * The rows held for display, at most 500, and not the count of the whole file.
   */
  readonly rowCount: number
  /**
   * The full width of the header, also where the grid draws only the first 500 columns.
   */
  readonly columnCount: number
  readonly capped: boolean
}

/**
 * Escape clears a query. When the field is already empty, `takesEscape` isn't called at all, so
 * this handler leaves the key alone.
 */
function DocReaderCsvToolbar(props: CsvToolbarProps) {
  const { slug, canDownloadSource, tableId, query, onQueryChange, matchCount, rowCount, columnCount, capped } = props

  return (
    <div className="flex items-center gap-3">
      <SearchField
        label={CSV_SEARCH_LABEL}
        placeholder={CSV_SEARCH_PLACEHOLDER}
        aria-controls={tableId}
        value={query}
        onChange={onQueryChange}
        onKeyDown={(event) => query !== '' && takesEscape(event) && onQueryChange('')}
        className="min-w-32 max-w-64 flex-1"
      />
      <p aria-live="polite" data-tip-cut className="mr-auto truncate text-muted tabular-nums type-caption">
        {matchCount === null
          ? csvShapeLabel(rowCount, columnCount, capped)
          : csvFilteredShapeLabel(matchCount, rowCount, columnCount, capped)}
      </p>
      <DownloadLink {...{ slug, canDownloadSource }}>{CSV_DOWNLOAD_LABEL}</DownloadLink>
    </div>
  )
}
