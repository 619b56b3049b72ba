import { useState } from 'react'
import type { RecorderView } from '../../shared/reads/use-remote-state'

export type NoticeClosing = {
  readonly closed: boolean
  /** Absent while the notice can't be closed. */
  readonly close?: () => void
}

/**
 * A closed notice stays closed until the recorder has been in any other state. The frame holds this, so that it
 * outlasts a visit to another area. Closing answers nothing: the recorder keeps waiting for a noticed call.
 */
export function useNoticeClosing(state: RecorderView): NoticeClosing {
  const key = closableNotice(state)
  const [closedKey, setClosedKey] = useState<string | null>(null)
  if (closedKey !== null && closedKey !== key) setClosedKey(null)
  return key === null ? { closed: false } : { closed: key === closedKey, close: () => setClosedKey(key) }
}

function closableNotice(state: RecorderView): string | null {
  switch (state.status) {
    case 'call-detected':
    case 'preparing':
      return `${state.status}:${state.meeting.id}`
    case 'skipped':
    case 'failed':
      return `${state.status}:${state.meeting.id}:${state.message}`
    case 'error':
    case 'unavailable':
      return state.status
    default:
      return null
  }
}
