import type { StatusTone, TaskSwatch } from './task-colors'

/** In UTF-16 code units, for spaces, folders and lists alike. */
export const STRUCTURE_NAME_MAX = 200

export const PLACE_KINDS = ['space', 'folder', 'list'] as const
export type PlaceKind = (typeof PLACE_KINDS)[number]
export type PlaceTarget<Kind extends PlaceKind = PlaceKind> = { readonly kind: Kind; readonly id: string }

/** A lead manages the place and its sharing, a member changes what is in it, a viewer reads. */
export const TASK_ROLES = ['lead', 'member', 'viewer'] as const
export type TaskRole = (typeof TASK_ROLES)[number]

export type TreeList = {
  readonly id: string
  readonly name: string
  readonly icon: string | null
  readonly tone: StatusTone | null
}

export type TreeFolder = {
  readonly id: string
  readonly name: string
  /** False for the holder of the space's own lists, and for a folder of which the person may only see some lists. */
  readonly row: boolean
  readonly tone: StatusTone | null
  readonly swatch: TaskSwatch | null
  readonly role: string | null
  readonly lists: readonly TreeList[]
}

export type TreeSpace = {
  readonly id: string
  readonly name: string
  readonly tone: StatusTone | null
  /** Its icon, else its initial. */
  readonly letter: string
  readonly swatch: TaskSwatch | null
  /** Null when the server names none: it then decides on each change. */
  readonly role: string | null
  /** The server keeps icons for lists. */
  readonly listIcons?: true
  readonly folders: readonly TreeFolder[]
}

/** In the server's order. */
export type SpaceTree = readonly TreeSpace[]

/** Among the siblings. */
export type TreePosition = { readonly beforeId: string } | { readonly afterId: string }

export type NewSpace = {
  readonly name: string
  readonly swatch: TaskSwatch | null
  readonly defaultRole: TaskRole
  readonly isPrivate: boolean
}
export type NewFolder = { readonly spaceId: string; readonly name: string; readonly swatch: TaskSwatch | null }
export type NewList = { readonly spaceId: string; readonly folderId: string | null; readonly name: string }

export type ArchivedSpace = { readonly id: string; readonly name: string; readonly archivedDay: string | null }

export type ShareMember = SharePerson & { readonly role: string | null }
export type SharePerson = { readonly userId: string; readonly name: string; readonly email: string | null }
export type ShareGuest = {
  /** The invitation's. */
  readonly id: string
  readonly email: string
  readonly userId: string | null
  readonly name: string | null
  readonly pending: boolean
}

/** The first whole character of a name in upper case, or `fallback` for a blank name. */
export function initialOf(name: string, fallback: string): string {
  const [first] = name.trim()
  return first?.toLocaleUpperCase() ?? fallback
}

export function spaceLetter(name: string): string {
  return initialOf(name, 'S')
}
