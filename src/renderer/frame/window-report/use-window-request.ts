import { useEffect, useEffectEvent } from 'react'
import type { DesktopApi } from '../../../bridge/contract'

type WindowRequest<What> = {
  /** False or null when nothing waits. */
  readonly take: () => Promise<What | false | null>
  readonly onAsked: (listener: () => void) => () => void
  /** The event under which a failed take is logged. */
  readonly failed: string
}

const settingsRequest = ({ app }: DesktopApi) => ({
  take: app.takeSettingsRequest,
  onAsked: app.onSettingsRequest,
  failed: 'app.take_settings_request_failed',
})
const liveCallRequest = ({ app }: DesktopApi) => ({
  take: app.takeLiveCallRequest,
  onAsked: app.onLiveCallRequest,
  failed: 'app.take_live_call_request_failed',
})
const clipToShow = ({ clips }: DesktopApi) => ({
  take: clips.takeClipToShow,
  onAsked: clips.onClipToShow,
  failed: 'clips.take_clip_to_show_failed',
})

export const useSettingsAsked = (show: () => void) => useWindowRequest(settingsRequest, show)
export const useLiveCallAsked = (show: () => void) => useWindowRequest(liveCallRequest, show)
export const useClipToShow = (show: (clipId: string) => void) => useWindowRequest(clipToShow, show)

/** Handles a request from main to show something: one that was waiting when the window opened, and each later one. */
function useWindowRequest<What>(select: (bridge: DesktopApi) => WindowRequest<What>, show: (what: What) => void) {
  const showNewest = useEffectEvent(show)
  useEffect(() => {
    const { take, onAsked, failed } = select(vemra)
    const takeRequest = () =>
      void take().then(
        (waited) => waited && showNewest(waited),
        (error) => console.error(failed, error),
      )
    takeRequest()
    return onAsked(takeRequest)
  }, [select])
}
