import { useCallback, useEffect, useRef, useState } from 'react'
import { useReadOnReturn } from '../../../renderer/shared/reads/use-window-return'
import { useLatest } from '../../../renderer/shared/use-latest'
import { listAutomations, messageOf } from '../recipe/automation-requests'
import type { AutomationLocation, AutomationRule } from '../recipe/recipe'

/** The rules of one place, read when it mounts and when the person returns to the window after a while. */
export function useRules(location: AutomationLocation) {
  const [rules, setRules] = useState<readonly AutomationRule[] | null>(null)
  const [error, setError] = useState<string | null>(null)
  const [reading, setReading] = useState(true)
  const latestLocation = useLatest(location)
  const reads = useRef({ newest: 0 }).current

  /** Resolves when the read has ended, with the failure's message or null. What was read before stays. */
  const read = useCallback(async (): Promise<string | null> => {
    const number = ++reads.newest
    const isNewest = () => number === reads.newest
    setReading(true)
    try {
      const answer = await listAutomations(latestLocation.current)
      if (!isNewest()) return null
      setRules(answer)
      setError(null)
      return null
    } catch (failure) {
      if (isNewest()) setError(messageOf(failure))
      return messageOf(failure)
    } finally {
      if (isNewest()) setReading(false)
    }
  }, [latestLocation, reads])

  useEffect(() => {
    void read()
    return () => {
      reads.newest += 1
    }
  }, [read, reads])
  useReadOnReturn(rules, () => void read())
  return { rules, error, reading, read }
}
