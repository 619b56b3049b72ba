/*
 * Renders the library's views as navigation buttons, in two layouts that share the same list
 * items: a bar of tabs, or a scrolling column that also holds the analyzer section and the
 * clients. A press on a view or a client goes to onPick as a new CallsHome. Nothing is stored
 * here, so the current mark follows the `home` and `listShown` props.
 */
import { cx } from '../../../shared/cx'
import { COLUMN_ROW_CLASS } from '../../../shared/layout/column-row-class'
import type { CallsHome } from '../../../shared/navigation/kept-calls-home'
import { CallAnalyzerSection } from '../../analyzer/call-analyzer-section'
import { CALLS_COPY } from '../calls-copy'
import { type CallsViewId, VIEWS } from '../calls-home'
import type { Client } from '../reads/use-calls-home-reads'
import { CallsClientsSection } from './calls-clients-section'

type CallsViewsColumnProps = {
  home: CallsHome
  /**
   * Null hides the number, while a count of 0 is shown.
   */
  counts: Readonly<Record<CallsViewId, number | null>>
  /**
   * Null leaves out the clients section; an empty list does too, since the section then renders
   * nothing.
   */
  clients: readonly Client[] | null
  /** No view is current while a call page is open. */
  listShown: boolean
  onPick: (home: CallsHome) => void
  place: 'column' | 'bar'
}

/** The views of the library: in the area's column, or as tabs across the top of the page. */
export function CallsViewsColumn({ home, counts, clients, listShown, onPick, place }: CallsViewsColumnProps) {
  const inBar = place === 'bar'
  const views = VIEWS.map(({ id, label }) => {
    const isCurrent = listShown && home.view === id
    return (
      <li key={id}>
        <button
          type="button"
          id={callsViewDomId(id)}
          aria-current={isCurrent || undefined}
          onClick={() => onPick({ view: id })}
          className={inBar ? barTabClass(isCurrent) : COLUMN_ROW_CLASS}
        >
          <span className="flex-1 truncate">{label}</span>
          {counts[id] !== null && <span className="text-muted tabular-nums type-caption">{counts[id]}</span>}
        </button>
      </li>
    )
  })
  // Returns before the column's extra sections, so `clients` has no effect in the bar.
  if (inBar) {
    return (
      <nav aria-label={CALLS_COPY.tabsLabel}>
        <ul className="flex gap-1">{views}</ul>
      </nav>
    )
  }
  // A client is marked as current only while the list is shown in the client view. Picking one
  // passes its name along with its id, so the receiver has the name without a lookup.
  return (
    <div className="min-h-0 flex-1 overflow-y-auto px-2 pt-3 pb-4">
      <nav aria-label={CALLS_COPY.tabsLabel}>
        <p aria-hidden="true" className="px-2 pb-1 text-secondary type-label">
          {CALLS_COPY.title}
        </p>
        <ul>{views}</ul>
      </nav>
      <CallAnalyzerSection />
      {clients && (
        <CallsClientsSection
          clients={clients}
          currentId={listShown && home.view === 'client' ? home.clientId : null}
          onPick={({ id, name }) => onPick({ view: 'client', clientId: id, name })}
        />
      )}
    </div>
  )
}

/**
 * Both cases keep the bottom border and change only its colour, so the tabs don't shift when the
 * current one changes.
 */
function barTabClass(isCurrent: boolean): string {
  return cx(
    'flex min-h-8 items-center gap-1.5 whitespace-nowrap border-b-2 px-2 type-strong -outline-offset-2 any-pointer-coarse:min-h-11',
    isCurrent ? 'border-primary text-primary' : 'border-transparent text-secondary hover:text-primary',
  )
}

/**
 * The column and the bar build the same id for a view, so the ids are unique only while one of the
 * two is mounted.
 */
const callsViewDomId = (id: CallsViewId) => `calls-view-${id}`
