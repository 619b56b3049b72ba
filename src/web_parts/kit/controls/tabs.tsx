/*
 * Shows a strip of tabs and, below it, the panel of the active one. The active id is the caller's
 * `activeId` if that tab can be selected, and otherwise the id held in state. The strip and the
 * panels get the same id functions, which is what ties each tab to its panel.
 */
import { type ReactNode, useEffect, useState } from 'react'
import { SegmentedTabs, type Tab } from '../../../renderer/shared/controls/segmented-tabs'
import { cx } from '../../../renderer/shared/cx'
import { FADING_SCROLLER_CLASS, useScrollEdges } from './use-scroll-edges'

export type TabItem = Tab & { readonly panel: ReactNode }

interface TabsProps {
  readonly tabs: readonly TabItem[]
  readonly ariaLabel: string
  readonly tabDomId?: (id: string) => string
  readonly panelDomId?: (id: string) => string
  readonly defaultTabId?: string
  /** Given when the caller holds the choice. */
  readonly activeId?: string
  readonly onTabChange?: (id: string) => void
  /** At the end of the strip. It stays in sight while the tabs scroll. */
  readonly trailing?: ReactNode
  /** Scrolls sideways instead of wrapping. */
  readonly scrollable?: boolean
  readonly listClassName?: string
  readonly tabClassName?: string
  readonly panelClassName?: string
}

/** A tab strip with its panels. All panels stay mounted. */
export function Tabs(props: TabsProps) {
  // The default DOM ids come from the tab id alone, so two strips on one page that share a tab id
  // need their own functions.
  const { tabs, scrollable = false, tabDomId = (id) => `tab-${id}`, panelDomId = (id) => `tabpanel-${id}` } = props
  const selectable = tabs.filter((tab) => !tab.disabled)
  // A missing, unknown or disabled id gives `undefined`, so that the `??` chains below move on to
  // the next choice.
  const ifSelectable = (id: string | undefined) => selectable.find((tab) => tab.id === id)?.id
  // Read on mount only. With "a" disabled and "b" enabled, a default of "a" starts on "b". If all
  // are disabled, the first tab is shown anyway.
  const [heldId, setHeldId] = useState(ifSelectable(props.defaultTabId) ?? (selectable[0] ?? tabs[0])?.id ?? '')
  const activeId = ifSelectable(props.activeId) ?? heldId
  const { ref, edges, onScroll } = useScrollEdges<HTMLDivElement>(scrollable)

  const activeDomId = tabDomId(activeId)
  // Also brings the first active tab into view on mount. "nearest" scrolls nothing when the tab is
  // in sight already.
  useEffect(() => {
    // Optional call: unit tests run without layout.
    if (scrollable) document.getElementById(activeDomId)?.scrollIntoView?.({ block: 'nearest', inline: 'nearest' })
  }, [scrollable, activeDomId])

  return (
    <>
      <div className={cx('flex items-center gap-3 inset-shadow-[0_-1px_var(--border)]', props.listClassName)}>
        <div
          ref={ref}
          onScroll={onScroll}
          data-scroll-fade-start={edges.start ? '' : undefined}
          data-scroll-fade-end={edges.end ? '' : undefined}
          className={cx('self-end', scrollable && FADING_SCROLLER_CLASS)}
        >
          <SegmentedTabs
            {...{ activeId, tabDomId, panelDomId }}
            tabs={tabs.map((tab) => (tab.disabled ? tab : { ...tab, disabledReason: null }))}
            ariaLabel={props.ariaLabel}
            appearance="underline"
            wraps={!scrollable}
            tabClassName={cx(scrollable && 'focus-visible:-outline-offset-2', props.tabClassName)}
            onChange={(id) => {
              // Held even when the caller controls the choice, so the last click counts if
              // `activeId` stops naming a selectable tab.
              setHeldId(id)
              props.onTabChange?.(id)
            }}
          />
        </div>
        {props.trailing}
      </div>
      {tabs.map(({ id, panel }) => (
        <div
          key={id}
          role="tabpanel"
          id={panelDomId(id)}
          aria-labelledby={tabDomId(id)}
          hidden={id !== activeId}
          tabIndex={id === activeId ? 0 : undefined}
          className={props.panelClassName ?? 'mt-4'}
        >
          {panel}
        </div>
      ))}
    </>
  )
}
