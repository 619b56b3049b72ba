/*
 * Holds, for each workspace, its tags and the ids of calls still waiting for one, and decides by
 * role who may use or manage them. The seed fills a single workspace from the call store; tagsOf
 * adds an empty record for another workspace when it is first asked for. The menu options are read
 * through tagsOf and cut down to the plain tag fields.
 */
import type { Workspace } from '../../company/create-company'
import type { Caller } from '../../route'
import { defineStore, type PlatformState } from '../../state'
import { CLIENT_BOARD } from '../analyzer/call-scores'
import { callStore } from '../call-store'
import { CALL_TAGS, type Tag } from '../create-call-history'

export type StoredTag = Tag & { readonly description: string; readonly dashboard: string | null }
type WorkspaceTags = {
  tags: readonly StoredTag[]
  /** The calls that are still to be looked at for a tag, newest first. */
  olderCallIds: readonly string[]
}

const SEEDED_OLDER_CALLS = 30

const SEEDED_TAGS: readonly StoredTag[] = [
  { ...CALL_TAGS.project, description: 'Work with a client on a running project.', dashboard: CLIENT_BOARD.name },
  { ...CALL_TAGS.sales, description: 'First talks, offers and tenders.', dashboard: null },
  { ...CALL_TAGS.team, description: 'Meetings among ourselves, with no client present.', dashboard: null },
  { ...CALL_TAGS.site, description: 'Planning or reviewing measurements in the room itself.', dashboard: null },
]

const tagStore = defineStore((state) => {
  const untagged = callStore(state)
    .all()
    .filter(({ tag, live }) => !tag && !live)
  // A negative slice counts from the end: of 40 untagged calls the first 10 are dropped, while 30
  // or fewer all stay.
  const olderCallIds = untagged.slice(-SEEDED_OLDER_CALLS).map(({ id }) => id)
  return new Map<Workspace, WorkspaceTags>([[state.company.workspaces.tidewell, { tags: SEEDED_TAGS, olderCallIds }]])
})

export function tagsOf(state: PlatformState, workspace: Workspace): WorkspaceTags {
  const held = tagStore(state).get(workspace) ?? { tags: [], olderCallIds: [] }
  // Stores the fallback too, so an unseeded workspace has a record in the map from its first read
  // on.
  tagStore(state).set(workspace, held)
  return held
}

export const summaryOfTag = ({ id, name, defaultKind }: Tag): Tag => ({ id, name, defaultKind })

const mayTag = ({ role }: Caller) => role !== 'guest'
export const mayManageTags = ({ role }: Caller) => role === 'owner' || role === 'admin'

/** Null for a person who may not tag: the app then offers no menu. */
export function tagOptionsFor(state: PlatformState, caller: Caller): readonly Tag[] | null {
  // A workspace without tags gives an empty list, which differs from the null for guests.
  return mayTag(caller) ? tagsOf(state, caller.workspace).tags.map(summaryOfTag) : null
}
