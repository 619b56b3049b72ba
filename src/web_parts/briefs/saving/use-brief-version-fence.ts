import { useRef, useState } from 'react'

export type BriefVersionFence = ReturnType<typeof useBriefVersionFence>

/** The version that the next save builds on, and the queue that keeps a brief's writes from racing each other. */
export function useBriefVersionFence(lastEditedAtISO: string | null, fenceSaves: boolean) {
  const [lastSavedISO, setLastSavedISO] = useState(lastEditedAtISO)
  const baseRef = useRef(lastEditedAtISO)
  const tail = useRef<Promise<unknown>>(Promise.resolve())

  return {
    lastSavedISO,
    /** Read it when a write starts, not when it is queued. */
    baseRef,

    /** Never moves backwards, so a late answer can't make the next save name an older base. */
    adoptVersion(version: string | null): void {
      baseRef.current = laterISO(baseRef.current, version)
      setLastSavedISO(baseRef.current)
    },

    inOrder<Result>(task: () => Promise<Result>): Promise<Result> {
      if (!fenceSaves) return task()
      const result = tail.current.then(task)
      tail.current = result.catch(() => {}) // The caller gets the failure. The queue goes on.
      return result
    },
  }
}

/** Compares instants: the texts of two times with different offsets don't sort. */
function laterISO(a: string | null, b: string | null): string | null {
  if (a === null || b === null) return a ?? b
  return Date.parse(b) > Date.parse(a) ? b : a
}
