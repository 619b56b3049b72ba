import { randomUUID } from 'node:crypto'
import { PEOPLE } from '../../company/people'
import { stableId } from '../../company/stable-id'
import { defineStore, type PlatformState } from '../../state'
import type { Place } from '../task-model'

const DAY_MS = 86_400_000

export type Revision = {
  readonly id: string
  readonly createdAt: string
  readonly source: 'edit' | 'agent' | 'restore'
  readonly authorName: string | null
  readonly contentMarkdown: string
}

export type Brief = {
  /** Null: the place's name. */
  title: string | null
  lastEditedAt: string | null
  /** Newest first. The first is the current text. */
  readonly revisions: Revision[]
}

/** By the name of the place. Every other brief starts empty. */
const SEEDED_TEXTS: Readonly<Record<string, string>> = {
  Projects: '## What this space is for\n\nOne folder for each client, and one list for each room that we work on.',
  'Harbour Hall': 'A concert hall of 1,400 seats in Bergen. Beyond row ten, the balcony throws the sound back late.',
}

const briefs = defineStore(() => new Map<string, Brief>())

export function briefOf(state: PlatformState, place: Place): Brief {
  const brief = briefs(state).get(place.id) ?? seedBrief(state, place)
  briefs(state).set(place.id, brief)
  return brief
}

export function textOf({ revisions }: Brief): string {
  return revisions[0]?.contentMarkdown ?? ''
}

/** Moves `lastEditedAt` on, also within one millisecond, because it is what tells a stale save. */
export function touch({ now }: PlatformState, brief: Brief): string {
  const earliest = brief.lastEditedAt === null ? 0 : Date.parse(brief.lastEditedAt) + 1
  brief.lastEditedAt = new Date(Math.max(now(), earliest)).toISOString()
  return brief.lastEditedAt
}

export function addRevision(state: PlatformState, brief: Brief, revision: Omit<Revision, 'id' | 'createdAt'>) {
  brief.revisions.unshift({ ...revision, id: randomUUID(), createdAt: touch(state, brief) })
}

function seedBrief({ startedAt }: PlatformState, { id, name }: Place): Brief {
  const contentMarkdown = Object.hasOwn(SEEDED_TEXTS, name) ? SEEDED_TEXTS[name] : undefined
  if (contentMarkdown === undefined) return { title: null, lastEditedAt: null, revisions: [] }
  const createdAt = new Date(startedAt - 3 * DAY_MS).toISOString()
  const authorName = PEOPLE.noor.name
  const revision: Revision = { id: stableId('revision', id), createdAt, source: 'edit', authorName, contentMarkdown }
  return { title: null, lastEditedAt: createdAt, revisions: [revision] }
}
