import type { CortexCopyPlace, CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import type { CortexPins } from '../tree/use-marks'

/** What the page shows. A node's key may also be `CLIENTS_KEY`. */
export type CortexOpenTarget =
  | { readonly kind: 'home' }
  | { readonly kind: 'node'; readonly key: string }
  /** With `copyPlace`, it was opened in a place that shows it besides its own folder. */
  | { readonly kind: 'document'; readonly slug: string; readonly copyPlace?: CortexCopyPlace | null }

export type FolderCallbacks = {
  /** The scope of the web parts' queries. */
  readonly workspaceId: string
  /** A write was sent, so the tree may have changed. */
  readonly onChanged: () => void
  readonly onFolderDeleted: () => void
}

/** What the page hands to each of its views. */
export type CortexBrowse = {
  readonly nodes: readonly CortexTreeNode[]
  /** Ages are told against this time. */
  readonly now: number
  readonly pins: CortexPins
  readonly pinned: readonly CortexTreeNode[]
  readonly truncated: boolean
  readonly places: FolderCallbacks
  readonly openHome: () => void
  readonly openNode: (node: CortexTreeNode) => void
  readonly openKey: (key: string) => void
  readonly openDocument: (slug: string) => void
}

export type Pin = { readonly pinned: boolean; readonly onToggle: () => void }

export const pinOf = (pins: CortexPins, key: string): Pin => ({
  pinned: pins.has(key),
  onToggle: () => pins.toggle(key),
})
