import { useRef, useState } from 'react'
import { useSayAfterLeaving } from '../../shared/navigation/late-notes'

const START_FAILED = "Couldn't start recording. Try again."

export type ByHandStart = ReturnType<typeof useRecordByHand>

/** Starts a recording by hand. If the engine then fails, the recorder's state says so, not this hook. */
export function useRecordByHand() {
  const isOut = useRef(false)
  const [starting, setStarting] = useState(false)
  const [error, setError] = useState<string | null>(null)
  const sayAfterLeaving = useSayAfterLeaving()

  /** Whether the recording was asked for. */
  async function start(): Promise<boolean> {
    if (isOut.current) return false
    isOut.current = true
    setError(null)
    setStarting(true)
    try {
      await vemra.recorder.recordByHand()
      return true
    } catch (reason) {
      console.error('recorder.record_by_hand_failed', reason)
      setError(START_FAILED)
      sayAfterLeaving(START_FAILED) // Or the person would think that they are being recorded.
      return false
    } finally {
      isOut.current = false
      setStarting(false)
    }
  }

  return { starting, error, start, clearError: () => setError(null) }
}
