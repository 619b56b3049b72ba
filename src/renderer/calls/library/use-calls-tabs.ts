import { useState } from 'react'
import type { CallsTab } from '../../../bridge/calls/call-list'

/** The selected tab: one of the library's own, or else the list's. */
export function useCallsTabs(listTab: CallsTab, selectTab: (tab: CallsTab) => void) {
  const [ownTab, setOwnTab] = useState<'playlists' | null>(null)

  function onTabChange(tab: string) {
    setOwnTab(tab === 'playlists' ? tab : null)
    if (tab === 'my' || tab === 'team') selectTab(tab)
  }
  return { tab: ownTab ?? listTab, ownTab, onTabChange }
}
