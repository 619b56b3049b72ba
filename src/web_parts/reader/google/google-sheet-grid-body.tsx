/*
 * Reads a Google sheet tab by tab from the server's export and shows it as a grid with a tab bar.
 * A click or key in the bar changes the requested index; the hook answers from its cache or
 * fetches, and the card draws the view that came back. Indices count from 0 here, while the
 * server's tab numbers count from 1. A failed read of the wanted tab, or a source address without
 * a sheet id, leads to the text fallback, where no further tab is read.
 */
import { type KeyboardEvent, useEffect, useId, useMemo, useState } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { exportSheetHref } from '../../editor/viewer/document-addresses'
import { SHEET_EMPTY_TAB, SHEET_LOADING, SHEET_TABS_LABEL, sheetCapNote } from '../../editor/viewer/grid-copy'
import { reportFailure } from '../../runtime/failures/describe-failure'
import { RequestFailure } from '../../runtime/failures/request-failure'
import { webFetch } from '../../runtime/relay/web-fetch'
import { DocReaderCsvGrid } from '../csv/doc-reader-csv-grid'
import type { BodyProps, DocBodyContext, ReaderFetch } from '../doc-body-context'
import { VIEWER_CARD_CLASS, ViewerNote } from '../viewer-pieces'
import { extractGoogleDocId } from './google-addresses'
import { GoogleHeader, GoogleTextFallback } from './google-header'
import { carriedViews, parseSheetView, type SheetView, sheetColumnLabels } from './sheet-view'

/**
 * The child rules pass the fixed height down to the grid's own elements, so that a short tab fills
 * the panel as a long one does.
 */
const PANEL_WITH_TABS = 'h-[max(12rem,min(60vh,100vh-22rem))] *:h-full [&_section]:h-full'

type SheetState =
  | { readonly status: 'loading' | 'fallback' }
  /** `index` is the tab that was asked for. The server may have answered with another. */
  | { readonly status: 'ready'; readonly view: SheetView; readonly index: number }

/** A Google sheet as a grid, one tab at a time. After a failure it shows the sheet's text for good. */
export function GoogleSheetGridBody({ ctx }: BodyProps) {
  const [requestedTab, setRequestedTab] = useState(0)
  const state = useSheetTab(ctx, requestedTab)
  if (state.status === 'loading') return <ViewerNote>{SHEET_LOADING}</ViewerNote>
  if (state.status !== 'ready') return <GoogleTextFallback ctx={ctx} kind="google-sheet" />
  // Compares what was asked for, not `view.tabNumber`. If the server answers a request for index 4
  // with tab 1, the request is still settled, and comparing tab numbers would leave the card busy.
  const isBusy = state.index !== requestedTab
  return <SheetCard url={ctx.doc.sourceUrl ?? ''} view={state.view} isBusy={isBusy} onSelect={setRequestedTab} />
}

/** The previous tab stays while the next one is read. */
function useSheetTab({ doc: { slug, sourceUrl }, sheetFetch = webFetch }: DocBodyContext, index: number): SheetState {
  // Lives as long as the component is mounted and is keyed by tab index alone. Writing to it
  // causes no render; `setState` does that.
  const [tabCache] = useState(() => new Map<number, SheetView>())
  const [state, setState] = useState<SheetState>(() => ({
    status: extractGoogleDocId(sourceUrl, 'google-sheet') ? 'loading' : 'fallback',
  }))
  // A boolean and not the whole state, because the effect depends on it: with `state` as a
  // dependency, each finished read would run the effect again.
  const hasFallenBack = state.status === 'fallback'

  useEffect(() => {
    if (hasFallenBack) return
    const cached = tabCache.get(index)
    if (cached) return setState({ status: 'ready', view: cached, index })
    // Cleared when the tab changes or the component unmounts. The request itself runs on, but its
    // answer is dropped, so a slow earlier tab can't replace a later one, and its failure can't
    // cause the fallback.
    let isWanted = true
    readSheetTab(slug, index + 1, sheetFetch).then(
      (view) => {
        if (!isWanted) return
        // Stored first under the index that was asked for, so the loop below can't replace it.
        // Asked for index 4 and answered with tab 1, the view goes under 4 and, if that is still
        // free, under 0. Choosing index 4 again then needs no second request.
        tabCache.set(index, view)
        for (const [otherIndex, other] of [[view.tabNumber - 1, view] as const, ...carriedViews(view)]) {
          // Tabs that came along are kept only where nothing is stored yet, so opening one later
          // shows it without a request.
          if (!tabCache.has(otherIndex)) tabCache.set(otherIndex, other)
        }
        setState({ status: 'ready', view, index })
      },
      (error) => {
        if (!isWanted) return
        reportFailure(error, { context: 'cortex.reader.sheet_load' })
        setState({ status: 'fallback' })
      },
    )
    return () => {
      isWanted = false
    }
  }, [slug, index, sheetFetch, tabCache, hasFallenBack])

  return state
}

async function readSheetTab(slug: string, tabNumber: number, sheetFetch: ReaderFetch): Promise<SheetView> {
  const response = await sheetFetch(exportSheetHref(slug, tabNumber))
  if (!response.ok) throw await RequestFailure.fromResponse(response)
  // A body that isn't JSON becomes null, fails the parse and ends in the same error as a wrong
  // shape.
  const view = parseSheetView(await response.json().catch(() => null))
  if (!view) throw new Error('sheet export: unexpected shape')
  return view
}

type SheetCardProps = {
  readonly url: string
  readonly view: SheetView
  /** Another tab is being read. */
  readonly isBusy: boolean
  readonly onSelect: (index: number) => void
}

function SheetCard({ url, view, isBusy, onSelect }: SheetCardProps) {
  const { sheetNames, tabNumber, rows, totalRows, totalColumns } = view
  const id = useId()
  // One label for each column of the widest row: rows of 3, 5 and 2 cells give "A" to "E". Without
  // rows there are none.
  const header = useMemo(() => sheetColumnLabels(rows.reduce((most, row) => Math.max(most, row.length), 0)), [rows])
  // Nothing is filtered here, so each row is visible: 3 rows give 0, 1, 2.
  const visibleIndices = useMemo(() => [...rows.keys()], [rows])

  const panelId = `${id}-panel`
  const tabId = (index: number) => `${id}-tab-${index}`
  const hasTabs = sheetNames.length > 1
  // Kept within the names, since `tabNumber` is only known to be a number. With 3 names, tab 5
  // gives index 2 and tab 0 gives index 0.
  const activeIndex = Math.max(0, Math.min(tabNumber, sheetNames.length) - 1)
  // Compares the tab's full size with what is drawn, which may be a part of it.
  const capNote = sheetCapNote({ totalRows, totalColumns, renderedRows: rows.length, renderedColumns: header.length })
  return (
    <div className={cx(VIEWER_CARD_CLASS, 'divide-y divide-border')}>
      <GoogleHeader kind="google-sheet" url={url} />
      <div
        id={panelId}
        {...(hasTabs && { role: 'tabpanel', 'aria-labelledby': tabId(activeIndex) })}
        aria-busy={isBusy}
        // With tabs below it, its height is the same for every tab, or they would move away from the pointer.
        className={cx('transition-opacity aria-busy:opacity-60 aria-busy:delay-150', hasTabs && PANEL_WITH_TABS)}
      >
        <DocReaderCsvGrid
          key={tabNumber}
          {...{ header, rows, visibleIndices }}
          tableId={`${id}-table`}
          variant="spreadsheet"
          capped={totalRows > rows.length}
          filtering={false}
          emptyBodyMessage={SHEET_EMPTY_TAB}
        />
      </div>
      {hasTabs && <SheetTabBar {...{ sheetNames, activeIndex, panelId, tabId, onSelect }} />}
      {capNote && <p className="px-3 py-2 text-muted type-caption">{capNote}</p>}
    </div>
  )
}

type SheetTabBarProps = {
  readonly sheetNames: readonly string[]
  readonly activeIndex: number
  readonly panelId: string
  readonly tabId: (index: number) => string
  readonly onSelect: (index: number) => void
}

function SheetTabBar({ sheetNames, activeIndex, panelId, tabId, onSelect }: SheetTabBarProps) {
  function onKeyDown(event: KeyboardEvent) {
    const count = sheetNames.length
    // Arrows wrap around, counted from the tab that is shown. With 3 tabs, right from index 2
    // gives 3 % 3 = 0, and left from index 0 gives 2 % 3 = 2. Adding `count` keeps the left step
    // from going negative.
    const targets: Partial<Record<string, number>> = {
      ArrowRight: (activeIndex + 1) % count,
      ArrowLeft: (activeIndex + count - 1) % count,
      Home: 0,
      End: count - 1,
    }
    const target = targets[event.key]
    if (target === undefined) return
    // Only for the handled keys, which would otherwise scroll the bar or the page as well.
    event.preventDefault()
    onSelect(target)
    // Focus moves at once, before the tab is read. The button is already there, and `tabIndex` -1
    // takes it out of the Tab order but still lets a script focus it.
    document.getElementById(tabId(target))?.focus()
  }

  return (
    <div
      role="tablist"
      aria-label={SHEET_TABS_LABEL}
      onKeyDown={onKeyDown}
      className="flex gap-1 overflow-x-auto bg-subtle p-1"
    >
      {sheetNames.map((name, index) => (
        <button
          key={tabId(index)}
          id={tabId(index)}
          type="button"
          role="tab"
          aria-selected={index === activeIndex}
          aria-controls={panelId}
          tabIndex={index === activeIndex ? 0 : -1}
          onClick={() => onSelect(index)}
          className="min-h-7 shrink-0 rounded-control border border-transparent px-3 text-secondary -outline-offset-2 type-strong hover:text-primary aria-selected:border-border aria-selected:bg-elevated aria-selected:text-primary any-pointer-coarse:min-h-11"
        >
          {name}
        </button>
      ))}
    </div>
  )
}
