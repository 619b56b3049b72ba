/** The most tasks whose lists one read asks about. */
export const LIST_MEMBERSHIPS_MAX = 100

/** By task id: every list that the task is in. */
export type MembershipsByTask = Readonly<Record<string, readonly { readonly name: string; readonly isHome: boolean }[]>>

export const LINK_KINDS = ['related', 'blocks', 'blocked-by'] as const
export type LinkKind = (typeof LINK_KINDS)[number]

export type TaskLink = {
  readonly id: string
  readonly kind: LinkKind
  /** Null when the person may not see it. */
  readonly other: { readonly id: string; readonly key: string; readonly title: string } | null
}

export type TaskFollower = { readonly userId: string; readonly name: string }

export type TaskShareEntry = {
  readonly id: string
  readonly kind: 'list' | 'person' | 'email'
  readonly name: string | null
  readonly listId: string | null
}

export type TaskShareChange =
  { readonly sharedWithUserId: string } | { readonly sharedWithEmail: string } | { readonly sharedWithListId: string }
