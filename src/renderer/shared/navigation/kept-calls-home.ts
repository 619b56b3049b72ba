import { createKeptSlot } from '../reads/create-kept-slot'
import type { KeptPages } from '../reads/kept-pages'
import { workspaceToRead } from '../workspace/use-workspaces'

/** What the calls library shows: one of its column's views, or all calls with one client. */
export type CallsHome =
  | { readonly view: 'upcoming' | 'recent' | 'my' | 'team' }
  | { readonly view: 'client'; readonly clientId: string; readonly name: string }

export const keptCallsHome = () => createKeptSlot<CallsHome>()

/** For other areas: sets what the calls area shows when it opens next. */
export function openCallsAt(kept: KeptPages | null, home: CallsHome) {
  const workspace = kept && workspaceToRead(kept.workspaces)
  if (workspace !== null) kept?.of(keptCallsHome).keep(workspace, home)
}
