import { useCallback, useEffect, useRef, useState } from 'react'
import type { AudioDirection, RecordingDevicesState } from '../../../bridge/recorder/recording-devices-state'
import type { RemoteStateView } from '../../shared/reads/use-remote-state'
import { useWindowReturn } from '../../shared/reads/use-window-return'

export type RecordingDevices = ReturnType<typeof useRecordingDevices>

/** The sound devices. Nothing tells main when one is plugged in, so they are read again on every return to the window. */
export function useRecordingDevices() {
  const [view, setView] = useState<RemoteStateView<RecordingDevicesState>>({ status: 'loading' })
  /** Goes up with every read, push and pick. A read's answer counts only if nothing came after it. */
  const generation = useRef(0)

  const refresh = useCallback(() => {
    const asked = ++generation.current
    vemra.recordingDevices.getState().then(
      (state) => asked === generation.current && setView(state),
      (error) => {
        console.error('recording_devices.load_failed', error)
        if (asked === generation.current) setView((shown) => (shown.status === 'loading' ? { status: 'error' } : shown))
      },
    )
  }, [])

  useEffect(() => {
    const stop = vemra.recordingDevices.onStateChanged((state) => {
      generation.current += 1
      setView(state)
    })
    refresh()
    return () => {
      generation.current += 1
      stop()
    }
  }, [refresh])
  useWindowReturn(refresh)

  return {
    view,
    refresh,
    retry() {
      setView({ status: 'loading' })
      refresh()
    },
    /** Takes a pick that main has accepted. Null is automatic. */
    applyPick(direction: AudioDirection, deviceId: string | null) {
      if (view.status !== 'ready') return
      const chosen = deviceId === null ? null : view[direction].options.find(({ id }) => id === deviceId)
      if (chosen === undefined) return refresh()
      generation.current += 1
      setView((shown) =>
        shown.status === 'ready' ? { ...shown, [direction]: { ...shown[direction], chosen, missing: false } } : shown,
      )
    },
  }
}
