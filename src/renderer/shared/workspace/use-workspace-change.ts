import { useEffect, useEffectEvent, useRef } from 'react'

/** Tells when one workspace has taken another's place. The first to become known has not. */
export function useWorkspaceChange(workspace: string | null, onChange: () => void) {
  const before = useRef(workspace)
  const tell = useEffectEvent(onChange)
  useEffect(() => {
    if (before.current !== null && workspace !== null && before.current !== workspace) tell()
    before.current = workspace
  }, [workspace])
}
