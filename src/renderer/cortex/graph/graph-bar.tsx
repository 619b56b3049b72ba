/*
 * Draws two controls for the graph: chips that tell the counts and switch kinds of node on and
 * off, and a search field with a list of results. Neither holds the filter or the query itself:
 * both come in as props, and each change goes out through a callback. In the search, the field and
 * the result rows share one way of closing, which empties the query and so takes the list away.
 */
import { type KeyboardEvent, useRef } from 'react'
import { ChoicePill } from '../../shared/controls/chips'
import { SearchField } from '../../shared/fields/search-field'
import { CORTEX_COPY } from '../cortex-copy'
import {
  findInGraph,
  type GraphCounts,
  type GraphData,
  type GraphFilter,
  type GraphIndex,
  type GraphNode,
} from './graph-data'
import { Dot } from './graph-look'
import { whereWords } from './graph-words'

const FIXED_CHIP = 'inline-flex min-h-7 items-center gap-1.5 px-1.5 text-secondary type-caption'

type ShowChipsProps = { counts: GraphCounts; filter: GraphFilter; onFilter: (filter: GraphFilter) => void }

export function ShowChips({ counts, filter, onFilter }: ShowChipsProps) {
  // Hands out a new filter with just this kind flipped: groups and documents both true become
  // groups false, documents true. The workspace and the spaces have fixed chips, as the filter has
  // no key for them.
  const toggle = (kind: keyof GraphFilter, label: string, tone: number) => (
    <ChoicePill chosen={filter[kind]} onClick={() => onFilter({ ...filter, [kind]: !filter[kind] })}>
      <ChipText label={label} count={counts[kind]} tone={tone} faded={!filter[kind]} />
    </ChoicePill>
  )
  return (
    <fieldset aria-label={CORTEX_COPY.show} className="contents">
      <span aria-hidden className="text-secondary type-label">
        {CORTEX_COPY.show}
      </span>
      <span className={FIXED_CHIP}>
        <ChipText label={CORTEX_COPY.graphWorkspace} count={1} tone={null} />
      </span>
      <span className={FIXED_CHIP}>
        <ChipText label={CORTEX_COPY.spaces} count={counts.spaces} tone={0} />
      </span>
      {toggle('groups', CORTEX_COPY.graphGroups, 1)}
      {toggle('documents', CORTEX_COPY.documents, 2)}
    </fieldset>
  )
}

/**
 * The rest of the props, tone and faded, go to the dot as they are.
 */
function ChipText({ label, count, ...dot }: { label: string; count: number; tone: number | null; faded?: boolean }) {
  return (
    <>
      <Dot {...dot} />
      {label} <span className="text-muted tabular-nums">{count.toLocaleString('en')}</span>
    </>
  )
}

type GraphFindProps = {
  graph: GraphData
  index: GraphIndex
  query: string
  onQuery: (query: string) => void
  onPick: (node: GraphNode) => void
}

export function GraphFind({ graph, index, query, onQuery, onPick }: GraphFindProps) {
  const fieldRef = useRef<HTMLInputElement>(null)
  // In graph order, up to the default limit of six. A query of nothing but spaces finds nothing,
  // and the list below is hidden by the same trimmed test.
  const results = findInGraph(graph, query)

  // A focused result row goes away with the list, so the focus is put back into the field.
  function close() {
    onQuery('')
    fieldRef.current?.focus()
  }
  function pick(node: GraphNode) {
    onPick(node)
    close()
  }
  function closeOnEscape(event: KeyboardEvent) {
    // With an empty query there is nothing to close, and Escape keeps its default action.
    if (event.key !== 'Escape' || query === '') return
    event.preventDefault()
    close()
  }
  function onFieldKey(event: KeyboardEvent) {
    // While an input method is composing a word, Enter and Escape belong to it. Without this,
    // confirming a word would pick the first result.
    if (event.nativeEvent.isComposing) return
    const [first] = results
    // Enter without a result goes on to closeOnEscape too, which ignores it.
    if (event.key !== 'Enter' || !first) return closeOnEscape(event)
    event.preventDefault()
    pick(first)
  }

  return (
    <div className="relative ml-auto min-w-48 max-w-80 flex-1">
      <SearchField
        ref={fieldRef}
        label={CORTEX_COPY.findLabel}
        placeholder={CORTEX_COPY.findPlaceholder}
        value={query}
        onChange={onQuery}
        onKeyDown={onFieldKey}
      />
      {query.trim() !== '' && (
        <div className="absolute inset-x-0 top-full z-5 mt-1 rounded-menu border border-border bg-elevated p-1 shadow-float">
          {results.length === 0 ? (
            <p role="status" className="px-2.5 py-1.5 text-secondary wrap-anywhere">
              {CORTEX_COPY.findNothing(query)}
            </p>
          ) : (
            <ul aria-label={CORTEX_COPY.findResults}>
              {results.map((node) => (
                <li key={node.id}>
                  <button
                    type="button"
                    onClick={() => pick(node)}
                    onKeyDown={closeOnEscape}
                    className="list-row grid w-full grid-cols-[auto_1fr] items-center gap-x-2 rounded-control px-2.5 py-1.5 text-start -outline-offset-2"
                  >
                    <Dot tone={node.tone} />
                    <span dir="auto" data-tip-cut className="truncate text-left">
                      {node.name}
                    </span>
                    <span data-tip-cut className="col-start-2 truncate text-muted type-caption">
                      {whereWords(index, node)}
                    </span>
                  </button>
                </li>
              ))}
            </ul>
          )}
        </div>
      )}
    </div>
  )
}
