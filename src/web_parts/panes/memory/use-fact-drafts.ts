import { useState } from 'react'
import { useKeptPages } from '../../../renderer/shared/reads/kept-pages'
import { useHeldText } from '../../../renderer/shared/unsent/held-texts'
import { workspaceToRead } from '../../../renderer/shared/workspace/use-workspaces'

/** By the fact's id. */
export type FactDrafts = Map<string, string>

/** The key of a fact that is being added. */
export const NEW_FACT = 'new'

/** What is typed into the facts' forms and not saved. It outlasts the pane, until the person signs out. */
export function useFactDrafts(): FactDrafts {
  const kept = useKeptPages()
  const [own] = useState(createFactDrafts)
  const store = kept?.of(createFactDrafts) ?? own
  useHeldText(store.holdsText)
  return store.of((kept && workspaceToRead(kept.workspaces)) ?? '')
}

function createFactDrafts() {
  const byWorkspace = new Map<string, FactDrafts>()
  return {
    of(workspace: string): FactDrafts {
      const drafts = byWorkspace.get(workspace) ?? new Map()
      byWorkspace.set(workspace, drafts)
      return drafts
    },
    holdsText: () => [...byWorkspace.values()].some(({ size }) => size > 0),
    keepOnly() {}, // They wait until the person is back in their workspace.
  }
}
