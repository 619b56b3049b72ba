/*
 * Draws a sticky row of tabs above a single panel, and links the two through ids derived from the
 * tab's id. The caller owns the selected tab and passes in the content that belongs to it.
 */
import type { ReactNode } from 'react'
import { SegmentedTabs } from '../../shared/controls/segmented-tabs'
import { CALLS_COPY } from './calls-copy'

/**
 * The panel is labelled by this id, so the tab button and `aria-labelledby` must both get it from
 * here.
 */
export const callsTabDomId = (tab: string) => `calls-tab-${tab}`
const panelDomId = (tab: string) => `calls-tabpanel-${tab}`

type TabStripProps = {
  /**
   * A count of 0 is left out, so the tab shows its label alone.
   */
  tabs: readonly { readonly id: string; readonly label: string; readonly count: number }[]
  tab: string
  onTabChange: (tab: string) => void
  /** Tools for what the tab shows, in the same row. */
  after: ReactNode
  /**
   * The content of the selected tab only: the one panel changes its id along with `tab`.
   */
  children: ReactNode
}

/** It stays at the top while the calls scroll below it. */
export function TabStrip({ tabs, tab, onTabChange, after, children }: TabStripProps) {
  return (
    <div data-share-root>
      <div className="sticky top-0 z-20 flex min-h-12 flex-wrap items-center gap-x-5 bg-page px-4 inset-shadow-[0_-1px_var(--border)] sm:px-8">
        <SegmentedTabs
          tabs={tabs.map(({ id, label, count }) => ({ id, label, trailing: count > 0 ? count : undefined }))}
          activeId={tab}
          onChange={onTabChange}
          ariaLabel={CALLS_COPY.tabsLabel}
          tabDomId={callsTabDomId}
          panelDomId={panelDomId}
          appearance="underline"
          className="self-stretch"
        />
        {after}
      </div>
      <div
        role="tabpanel"
        id={panelDomId(tab)}
        aria-labelledby={callsTabDomId(tab)}
        tabIndex={-1}
        className="px-4 outline-hidden sm:px-8"
      >
        {children}
      </div>
    </div>
  )
}
