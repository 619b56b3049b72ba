import type { ReactNode } from 'react'
import { SegmentedTabs } from '../../../../../renderer/shared/controls/segmented-tabs'

const COCKPIT_TABS_LABEL = 'Cockpit'
const COCKPIT_TAB_LABEL = 'Overview'

// One cockpit is a whole page, so these are never there twice.
const TAB_ID = 'cockpit-tab'
const PANEL_ID = 'cockpit-panel'

/** The frame around a cockpit's body. Its one tab has nothing to switch to. */
export function CockpitShell({ children }: { readonly children: ReactNode }) {
  return (
    <div className="grid min-w-0 gap-4">
      <SegmentedTabs
        tabs={[{ id: TAB_ID, label: COCKPIT_TAB_LABEL }]}
        activeId={TAB_ID}
        onChange={() => {}}
        ariaLabel={COCKPIT_TABS_LABEL}
        tabDomId={() => TAB_ID}
        panelDomId={() => PANEL_ID}
        appearance="underline"
      />
      <div role="tabpanel" id={PANEL_ID} aria-labelledby={TAB_ID} className="min-w-0">
        {children}
      </div>
    </div>
  )
}
