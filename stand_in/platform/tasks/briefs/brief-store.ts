import { randomUUID } from 'node:crypto'
import { HOUR_MS } from '../../../../src/bridge/time/time-units'
import { stableId } from '../../company/stable-id'
import { defineStore, type PlatformState } from '../../state'
import type { Place } from '../task-model'
import { BRIEF_AGENT_NAME, BRIEF_SEEDS, type Finding } from './brief-seeds'

/** One person's saves within this time of their first make one revision. */
const FOLD_MS = 600_000

export type Revision = {
  readonly id: string
  readonly createdAt: string
  /** When the first of the saves that were folded into it was made. */
  readonly begunAt: string
  readonly source: 'edit' | 'agent' | 'restore'
  readonly authorName: string | null
  readonly contentMarkdown: string
  /** They are found by their words, so a mark moves with its text. */
  readonly findings: readonly Finding[]
}

export type Brief = {
  /** Null: the place's name. */
  title: string | null
  lastEditedAt: string | null
  /** Newest first. The first is the current text. */
  readonly revisions: Revision[]
}

type PlaceName = Pick<Place, 'id' | 'name'>

const briefs = defineStore(() => new Map<string, Brief>())

export function briefOf(state: PlatformState, place: PlaceName): Brief {
  const brief = briefs(state).get(place.id) ?? seedBrief(state, place)
  briefs(state).set(place.id, brief)
  return brief
}

export function textOf({ revisions }: Brief): string {
  return revisions[0]?.contentMarkdown ?? ''
}

export function marksOf(brief: Brief) {
  return (brief.revisions[0]?.findings ?? []).map(({ text, confidence, sourceRefs }) => {
    const startOffset = textOf(brief).indexOf(text)
    const agent = { agentId: stableId('agent', BRIEF_AGENT_NAME), agentName: BRIEF_AGENT_NAME }
    const range = { startOffset, endOffset: startOffset + text.length }
    return { id: stableId('mark', text), ...range, ...agent, confidence, sourceRefs }
  })
}

/** Moves `lastEditedAt` on, also within one millisecond, because it is what tells a stale save. */
export function touch({ now }: PlatformState, brief: Brief): string {
  const earliest = brief.lastEditedAt === null ? 0 : Date.parse(brief.lastEditedAt) + 1
  brief.lastEditedAt = new Date(Math.max(now(), earliest)).toISOString()
  return brief.lastEditedAt
}

export function addRevision(state: PlatformState, brief: Brief, made: Omit<Revision, 'id' | 'createdAt' | 'begunAt'>) {
  const createdAt = touch(state, brief)
  const [last] = brief.revisions
  const isSameWriter = made.source === 'edit' && last?.source === 'edit' && last.authorName === made.authorName
  const folded = isSameWriter && Date.parse(createdAt) - Date.parse(last.begunAt) < FOLD_MS ? last : null
  // A folded revision gets a new id too: the app keeps a version's text for good.
  const revision = { ...made, id: randomUUID(), createdAt, begunAt: folded?.begunAt ?? createdAt }
  brief.revisions.splice(0, folded ? 1 : 0, revision)
}

/** A person's save. The marks whose text is gone go with it. */
export function editBrief(state: PlatformState, brief: Brief, authorName: string, contentMarkdown: string) {
  const findings = brief.revisions[0]?.findings.filter(({ text }) => contentMarkdown.includes(text)) ?? []
  addRevision(state, brief, { source: 'edit', authorName, contentMarkdown, findings })
}

function seedBrief({ startedAt }: PlatformState, { id, name }: PlaceName): Brief {
  const { title = null, steps = [] } = (Object.hasOwn(BRIEF_SEEDS, name) ? BRIEF_SEEDS[name] : null) ?? {}
  const revisions: Revision[] = []
  for (const [index, step] of steps.entries()) {
    const { contentMarkdown = '', findings = [] } = revisions[0] ?? {}
    const createdAt = new Date(startedAt - (72 + (steps.length - 1 - index) * 49.3) * HOUR_MS).toISOString()
    const isAgent = 'finding' in step
    revisions.unshift({
      id: stableId('revision', `${id} ${index}`),
      createdAt,
      begunAt: createdAt,
      source: isAgent ? 'agent' : 'edit',
      authorName: isAgent ? BRIEF_AGENT_NAME : step.by.name,
      contentMarkdown: contentMarkdown + (isAgent ? step.before + step.finding.text : step.adds),
      findings: isAgent ? [...findings, step.finding] : findings,
    })
  }
  return { title, lastEditedAt: revisions[0]?.createdAt ?? null, revisions }
}
