import { useEffect, useState } from 'react'
import type { CallsTab } from '../../../bridge/calls/call-list'
import { callsTabDomId } from './tab-strip'

/** The selected tab: one of the library's own, or else the list's. Each rise of `tagsRequests` opens the tags. */
export function useCallsTabs(listTab: CallsTab, selectTab: (tab: CallsTab) => void, tagsRequests: number) {
  const [ownTab, setOwnTab] = useState<'playlists' | 'tags' | null>(null)
  const [newTagRequest, setNewTagRequest] = useState<{ readonly name: string } | null>(null)
  const [focusRequest, setFocusRequest] = useState<{ readonly tab: string } | null>(null)
  const [seenRequests, setSeenRequests] = useState(tagsRequests)

  useEffect(() => {
    if (focusRequest) document.getElementById(callsTabDomId(focusRequest.tab))?.focus()
  }, [focusRequest])

  function onTabChange(tab: string) {
    setNewTagRequest(null)
    setOwnTab(tab === 'playlists' || tab === 'tags' ? tab : null)
    if (tab === 'my' || tab === 'team') selectTab(tab)
  }

  function showAndFocus(tab: string) {
    onTabChange(tab)
    setFocusRequest({ tab })
  }

  if (seenRequests !== tagsRequests) {
    setSeenRequests(tagsRequests)
    showAndFocus('tags')
  }

  return {
    tab: ownTab ?? listTab,
    ownTab,
    onTabChange,
    openTags: () => showAndFocus('tags'),
    showMyCalls: () => showAndFocus('my'),
    newTagRequest,
    createTag(name: string) {
      showAndFocus('tags')
      setNewTagRequest({ name })
    },
    onNewTagRequestSeen: () => setNewTagRequest(null),
  }
}
