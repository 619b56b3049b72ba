import { useState, useSyncExternalStore } from 'react'
import { createListeners } from '../../../bridge/create-listeners'
import { useKeptPages } from '../../../renderer/shared/reads/kept-pages'
import { useHeldText } from '../../../renderer/shared/unsent/held-texts'
import { workspaceToRead } from '../../../renderer/shared/workspace/use-workspaces'
import type { FactsDraft } from './edit/facts-draft'
import type { BrandKitFacts } from './record/brand-kit-facts'

/** The open form: the facts that it opened on, and what has been made of them. */
export type OpenForm = { readonly facts: BrandKitFacts; readonly draft: FactsDraft }

type Work = {
  /** The generation under way, or one that took too long. `from` is the version that it began on. */
  readonly run: { readonly from: number; readonly timedOut: boolean } | null
  readonly uploadingCount: number
  /** It waits until it is saved or cancelled. */
  readonly form: OpenForm | null
  /** How many pieces of work have ended after their pane had gone. */
  readonly endedUnseen: number
}

const NO_WORK: Work = { run: null, uploadingCount: 0, form: null, endedUnseen: 0 }

/** What is under way for the brand kit of each workspace. It outlives the pane, and shows on the return to it. */
function createBrandKitWork() {
  const works = new Map<string, Work>()
  const listeners = createListeners()
  const of = (workspaceId: string) => works.get(workspaceId) ?? NO_WORK
  return {
    of,
    subscribe: listeners.add,
    change(workspaceId: string, change: (work: Work) => Partial<Work>) {
      works.set(workspaceId, { ...of(workspaceId), ...change(of(workspaceId)) })
      listeners.notify()
    },
    holdsText: () => [...works.values()].some(({ form }) => form !== null),
    keepOnly() {}, // Work goes on in the workspace where it began.
  }
}

export function useBrandKitWork() {
  const kept = useKeptPages()
  const [own] = useState(createBrandKitWork)
  const store = kept?.of(createBrandKitWork) ?? own
  useHeldText(store.holdsText)
  const workspaceId = (kept && workspaceToRead(kept.workspaces)) ?? ''
  const work = useSyncExternalStore(store.subscribe, () => store.of(workspaceId))
  return { work, changeWork: (change: (work: Work) => Partial<Work>) => store.change(workspaceId, change) }
}
