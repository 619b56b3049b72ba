import type { ReactNode } from 'react'
import { SegmentedTabs } from '../../shared/controls/segmented-tabs'

export type PaneTab = {
  readonly id: string
  readonly label: string
  /** Several tabs may show one panel. */
  readonly panelId: string
  readonly trailing?: ReactNode
}

/** Without a `label`, a panel is named by its tab. */
type PanePanel = { readonly id: string; readonly label?: string; readonly content: ReactNode }

type Props = {
  readonly tabs: readonly PaneTab[]
  readonly panels: readonly PanePanel[]
  readonly ariaLabel: string
  readonly activeId: string | null
  /** The panel to show while no tab is active. */
  readonly shownPanel: string
  readonly onChange: (tabId: string) => void
  readonly domId: (part: 'tab' | 'panel', id: string) => string
}

/** A tab strip over panels that all stay mounted, so that a hidden one keeps its state. */
export function PaneTabs({ tabs, panels, ariaLabel, activeId, shownPanel, onChange, domId }: Props) {
  const panelOf = (tabId: string | null) => tabs.find(({ id }) => id === tabId)?.panelId ?? shownPanel
  const namingTabId = (panelId: string) => {
    const own = tabs.filter((tab) => tab.panelId === panelId)
    const tab = own.find(({ id }) => id === activeId) ?? own[0]
    return tab && domId('tab', tab.id)
  }
  return (
    <>
      <div className="@container/pane-tabs top-(--call-top-bar) z-10 shrink-0 bg-page pt-2 [@media(min-height:30rem)]:sticky @3xl/call-page:static">
        <SegmentedTabs
          appearance="underline"
          // Five tabs with counts only just fit a pane of half the window.
          className="gap-y-0 @max-lg/pane-tabs:justify-between @max-lg/pane-tabs:gap-x-0.5 @max-[26rem]/pane-tabs:*:gap-0.5 @max-[26rem]/pane-tabs:*:text-xs"
          tabDomId={(id) => domId('tab', id)}
          panelDomId={(id) => domId('panel', panelOf(id))}
          {...{ tabs, activeId, ariaLabel, onChange }}
        />
      </div>
      {panels.map(({ id, label, content }) => (
        <div
          key={id}
          role="tabpanel"
          id={domId('panel', id)}
          aria-label={label}
          aria-labelledby={label ? undefined : namingTabId(id)}
          hidden={id !== panelOf(activeId)}
          // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls the panel from here.
          tabIndex={0}
          // The sides leave room for the rows' hover and for focus rings, which a scroller would clip. Its scroll bar
          // ends before the divider.
          className="relative -mx-2 min-h-0 rounded-control px-2 focus-visible:-outline-offset-2 @3xl/call-page:mr-0 @3xl/call-page:flex-1 @3xl/call-page:overflow-y-auto"
        >
          {content}
        </div>
      ))}
    </>
  )
}
