import { type KeyboardEvent, useId, useLayoutEffect, useRef, useState } from 'react'
import { IconButton } from '../../shared/controls/icon-button'
import { cx } from '../../shared/cx'
import { AreaIcon } from '../../shared/icons/area-icon'
import { CallIcon } from '../../shared/icons/call-icon'
import { AREAS, type AreaId } from '../../shared/navigation/areas'
import { nextRovingIndex } from '../../shared/overlays/next-roving-index'
import { matches, searchKey } from '../../shared/search-text'

const SEARCH_COPY = {
  title: 'Search Vemra',
  close: 'Close',
  results: 'Results',
  goTo: 'Go to',
  noResults: (query: string) => `Nothing matches “${query}”.`,
  resultCount: (count: number) => (count === 1 ? '1 result' : `${count} results`),
}

type PaletteBodyProps = { titleId: string; onChoose: (area: AreaId) => void; onClose: () => void }

export function PaletteBody({ titleId, onChoose, onClose }: PaletteBodyProps) {
  const [query, setQuery] = useState('')
  const [activeId, setActiveId] = useState<AreaId | null>(null)
  const baseId = useId()
  const activeRef = useRef<HTMLDivElement>(null)

  const rows = AREAS.filter(({ label }) => matches(searchKey(query), label))
  const active = rows.find(({ id }) => id === activeId) ?? rows[0]
  const rowId = (id: AreaId) => `${baseId}-${id}`

  useLayoutEffect(() => {
    if (active) activeRef.current?.scrollIntoView?.({ block: 'nearest' })
  }, [active])

  function onKeyDown(event: KeyboardEvent) {
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Enter') {
      event.preventDefault()
      if (active) onChoose(active.id)
    } else if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
      event.preventDefault()
      const next = nextRovingIndex(event.key, active ? rows.indexOf(active) : -1, rows.length)
      if (next !== null) setActiveId(rows[next]?.id ?? null)
    }
  }

  return (
    <>
      <h2 id={titleId} className="sr-only">
        {SEARCH_COPY.title}
      </h2>
      <div className="flex h-12 items-center gap-3 border-border border-b pr-2 pl-4">
        <CallIcon name="search" className="size-4.5 shrink-0 text-secondary" />
        <input
          data-autofocus
          type="text"
          role="combobox"
          aria-label={SEARCH_COPY.title}
          aria-expanded={rows.length > 0}
          aria-controls={`${baseId}-results`}
          aria-autocomplete="list"
          aria-activedescendant={active && rowId(active.id)}
          autoComplete="off"
          spellCheck={false}
          placeholder={SEARCH_COPY.title}
          className="min-w-0 flex-1 self-stretch bg-transparent outline-hidden placeholder:text-muted"
          value={query}
          onChange={(event) => {
            setQuery(event.target.value)
            setActiveId(null)
          }}
          onKeyDown={onKeyDown}
        />
        <IconButton label={SEARCH_COPY.close} onClick={onClose}>
          <CallIcon name="x" className="size-4" />
        </IconButton>
      </div>
      {/* Limited in a short window, so that the search field never scrolls away. */}
      <div
        id={`${baseId}-results`}
        role="listbox"
        aria-label={SEARCH_COPY.results}
        className="max-h-[min(27rem,100dvh-11.25rem)] overflow-y-auto"
      >
        {rows.length > 0 && (
          <fieldset aria-label={SEARCH_COPY.goTo} className="p-2">
            <div aria-hidden className="type-label px-2 pt-1 pb-1.5 text-muted">
              {SEARCH_COPY.goTo}
            </div>
            {rows.map(({ id, label }) => (
              // biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/useFocusableInteractive: the field keeps the focus and takes the keys.
              <div
                key={id}
                ref={id === active?.id ? activeRef : null}
                id={rowId(id)}
                role="option"
                aria-selected={id === active?.id}
                className={cx(
                  'flex items-center gap-3 rounded-control px-2 py-1.5 text-secondary',
                  id === active?.id && 'bg-selected text-primary',
                )}
                onMouseDown={(event) => event.preventDefault()}
                onPointerMove={() => setActiveId(id)}
                onClick={() => onChoose(id)}
              >
                <AreaIcon area={id} />
                {label}
              </div>
            ))}
          </fieldset>
        )}
      </div>
      {rows.length === 0 && (
        <p className="px-4 py-6 text-center text-secondary">{SEARCH_COPY.noResults(query.trim())}</p>
      )}
      <p role="status" className="sr-only">
        {query.trim() && SEARCH_COPY.resultCount(rows.length)}
      </p>
    </>
  )
}
