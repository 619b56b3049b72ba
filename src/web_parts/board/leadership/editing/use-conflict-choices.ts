import { useEffect, useState } from 'react'
import { useToast } from '../../../kit/overlays/toasts'
import { createConflictChoices, type ResolveConflict } from './create-conflict-choices'
import type { SaveOverrides, SavesHost } from './create-override-saves'
import type { OverrideStore } from './override-store'

/** `store` is the one that is drawn, and `host` reaches the newest. All but `store` has to be stable. */
export function useConflictChoices(
  { conflicts, batches }: OverrideStore,
  host: Pick<SavesHost, 'store' | 'editing' | 'update'>,
  save: SaveOverrides,
): ResolveConflict {
  const { showToast } = useToast()
  const [choices] = useState(() =>
    createConflictChoices({ ...host, save, showInfo: (message) => showToast({ message, tone: 'info' }) }),
  )
  // biome-ignore lint/correctness/useExhaustiveDependencies: a batch can be abandoned whenever one of these changes.
  useEffect(() => choices.closeAbandoned(), [choices, conflicts, batches])
  return choices.resolveConflict
}
