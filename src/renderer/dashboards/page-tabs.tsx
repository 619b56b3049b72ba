/*
 * Draws the pages of a dashboard as a row of buttons, marks the current one and reports a choice
 * by its id; the parent holds which page is current.
 */
import type { DashboardDetail } from '../../bridge/dashboards/dashboards'
import { passFocusOn } from '../shared/focus/pass-focus-on'
import { DASHBOARDS_COPY } from './dashboards-copy'

type PageTabsProps = {
  readonly pages: DashboardDetail['pages']
  /** Null while the first page is being read. */
  readonly currentId: string | null
  /**
   * Also called for the page that is already current, as its button stays enabled.
   */
  readonly onChoose: (pageId: string) => void
}

/** The pages of a dashboard. Many of them scroll sideways. */
export function PageTabs({ pages, currentId, onChoose }: PageTabsProps) {
  // These are buttons with aria-current and not ARIA tabs, so no arrow keys need handling. While
  // currentId is null, no button is marked.
  return (
    <nav
      ref={passFocusOn}
      aria-label={DASHBOARDS_COPY.pages}
      className="flex gap-5 overflow-x-auto border-border border-b [scrollbar-width:none]"
    >
      {pages.map(({ id, name }) => (
        <button
          key={id}
          type="button"
          aria-current={id === currentId ? 'page' : undefined}
          onClick={() => onChoose(id)}
          className="min-h-9 shrink-0 border-transparent border-b-2 text-secondary -outline-offset-2 transition-colors duration-80 type-strong hover:text-primary aria-[current=page]:border-primary aria-[current=page]:text-primary any-pointer-coarse:min-h-11"
        >
          {name}
        </button>
      ))}
    </nav>
  )
}
