// What the small windows ask of main about windows. Every press is sent, and clears the last failure.
import { useState } from 'react'
import { ACTION_FAILED_COPY } from '../../bridge/recorder/recorder-copy'
import type { CloseRequest } from './offer-card'

/**
 * Typing aside, these are only the labels and the close failure; the failure copy for opening
 * Vemra and for the live call comes from ACTION_FAILED_COPY.
 */
const WINDOW_COPY = {
  close: 'Close',
  closeFailed: "Couldn't close this window. Try again.",
  open: 'Open Vemra',
}

/**
 * Derived from the hook, so a change to what it returns reaches the users of this type.
 */
export type OpenRequest = ReturnType<typeof useOpenVemra>

export function useOpenVemra() {
  const { send, error } = useRequest(vemra.app.openMainWindow, ACTION_FAILED_COPY.open, 'floating.open_main_failed')
  return { label: WINDOW_COPY.open, onOpen: send, error }
}

/**
 * Returns no label, unlike the other hooks here, so the caller brings its own wording.
 */
export function useShowLiveCall() {
  const failed = ACTION_FAILED_COPY.showLiveCall
  const { send, error } = useRequest(vemra.app.showLiveCall, failed, 'floating.show_live_call_failed')
  return { onShow: send, error }
}

/** Closes the full window or the pill. The recording goes on. */
export const useCloseRecordingWindow = () =>
  useCloseWith(vemra.floating.close, WINDOW_COPY.closeFailed, 'floating.close_failed')

export const useCloseOffer = () =>
  useCloseWith(vemra.floating.closeOffer, WINDOW_COPY.closeFailed, 'floating.close_offer_failed')

/**
 * Renames send to onClose, so that the result has the shape of CloseRequest.
 */
function useCloseWith(close: () => Promise<unknown>, failed: string, logName: string): CloseRequest {
  const { send, error } = useRequest(close, failed, logName)
  return { label: WINDOW_COPY.close, onClose: send, error }
}

/**
 * Calls request bare, without its object, so it must not depend on this. A rejection is caught
 * here: the reason goes to the console and the fixed copy in failed becomes error.
 */
function useRequest(request: () => Promise<unknown>, failed: string, logName: string) {
  const [error, setError] = useState<string | null>(null)
  function send() {
    setError(null)
    request().catch((reason) => {
      console.error(logName, reason)
      setError(failed)
    })
  }
  return { send, error }
}
