// The states of a clip in the making, which main owns and the small clip windows follow.
import type { ClipAreaState } from '../../bridge/clips/clip-area'
import type { DesktopApi } from '../../bridge/contract'
import { useRemoteState } from '../shared/reads/use-remote-state'

const recorder = ({ clips }: DesktopApi) => clips
const area = ({ clips }: DesktopApi) => ({ getState: clips.getArea, onStateChanged: clips.onAreaChanged })
const panelView = ({ clips }: DesktopApi) => ({
  getState: clips.getPanelView,
  onStateChanged: clips.onPanelViewChanged,
})

export const useClipRecorder = () => useRemoteState(recorder)
export const usePanelView = () => useRemoteState(panelView)

/** "none" until it is known. */
export function useArea(): ClipAreaState {
  const state = useRemoteState(area)
  return state.status === 'loading' || state.status === 'error' ? { status: 'none' } : state
}
