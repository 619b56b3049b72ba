import type { Refusal } from '../service-answer'

export const NODE_KINDS = ['scope', 'folder', 'drive-folder', 'sublink', 'memory', 'brand-kit', 'document'] as const
export const SCOPE_KINDS = ['company', 'space', 'client'] as const
/** "link" is an outside document, "web" a page of the web app, "container" the node's own page in the library. */
export const NODE_OPENS = ['document', 'link', 'web', 'pane', 'calls', 'container'] as const

/** Where something is added: a folder, a client's scope, or the company's (`agencyClientId` null). */
export type CortexPlace = { readonly folderId: string } | { readonly agencyClientId: string | null }

/** A place that shows a document besides its own folder: an extra placement, or a client's today place. */
export type CortexCopyPlace = { readonly placementId: string } | { readonly agencyClientId: string }

export type CortexTreeNode = {
  /** A document that stands in two places has the same key in both. */
  readonly key: string
  readonly kind: (typeof NODE_KINDS)[number]
  readonly scopeKind: (typeof SCOPE_KINDS)[number] | null
  readonly name: string
  readonly children: readonly CortexTreeNode[]
  readonly opens: (typeof NODE_OPENS)[number]
  /** For "link" and "web" nodes, where a safe link can be made. */
  readonly webLink: string | null
  readonly slug: string | null
  readonly folderId: string | null
  readonly agencyClientId: string | null
  /** Documents, files and links may be added here. */
  readonly canAdd: boolean
  readonly canAddSubfolder: boolean
  readonly canReceiveMove: boolean
  readonly fileKind: string | null
  readonly updatedAt: string | null
  readonly count: number | null
  /** What `count` counts; documents when null. */
  readonly countUnit: string | null
  /** The folder that a document is filed in; null directly under the company or a client. */
  readonly placementFolderId: string | null
  /** Set where this row is not the document's own place, and it can be removed from here. */
  readonly copyPlace: CortexCopyPlace | null
}

export type CortexTree = {
  readonly nodes: readonly CortexTreeNode[]
  /** The platform cut the tree short. */
  readonly truncated: boolean
}

export type CortexTreeRead =
  | {
      readonly status: 'ok'
      readonly tree: CortexTree
      readonly webLink: string | null
      /** Empty when no workspace was chosen. */
      readonly workspaceId: string
      readonly canManageMemory: boolean
    }
  /** The platform has no knowledge base for this app. */
  | { readonly status: 'not-available'; readonly webLink?: string | null }
  | Refusal
