import { useEffect, useEffectEvent, useRef } from 'react'

/** Calls back when the workspace changes, but not when it first becomes known. */
export function useWorkspaceChange(workspace: string | null, onChange: () => void) {
  const before = useRef(workspace)
  const notify = useEffectEvent(onChange)
  useEffect(() => {
    if (before.current !== null && workspace !== null && before.current !== workspace) notify()
    before.current = workspace
  }, [workspace])
}
