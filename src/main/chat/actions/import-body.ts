import type { BodyRow, ImportBody, ImportPlan, StatusFieldChoice } from '../../../bridge/chat/proposal-body'
import { counted } from '../../../bridge/counted'
import { countOf, isRecord, listOf, type Payload, recordOf, textOf } from './payload-fields'

const SAMPLE_LIMIT = 5
const ERROR_LIMIT = 3
const UNDO_NOTICE = 'You can undo this import in Vemra after it has run.'

/** The preview of an import from another task tool. */
export function readImportBody(actionType: string, payload: Payload, canUndo: boolean): ImportBody {
  const spaceCount = listOf(recordOf(payload.plan).targetSpaces).length
  const target = spaceCount > 0 ? counted(spaceCount, 'Space') : spaceNameOf(payload)
  return {
    kind: 'import',
    title: `${textOf(payload.sourceLabel) ?? 'Import'} → ${target}`,
    plan: readPlan(actionType, payload, canUndo),
  }
}

/** Only Asana needs to be told which field holds a task's status. */
export function statusFieldOf(actionType: string, payload: Payload): StatusFieldChoice | null {
  if (actionType !== 'propose_import_asana') return null
  const candidates = listOf(recordOf(payload.plan).statusFieldCandidates)
    .map(recordOf)
    .flatMap(({ gid, name }) => (typeof gid === 'string' && typeof name === 'string' ? { gid, name } : []))
  return { candidates, selected: textOf(payload.statusFieldGid) }
}

function readPlan(actionType: string, payload: Payload, canUndo: boolean): ImportPlan | null {
  const { plan } = payload
  if (!isRecord(plan)) return null
  const counts = recordOf(plan.counts)
  const errors = listOf(plan.errors)
  return {
    destination: destinationLine(payload, listOf(plan.targetSpaces).length),
    sourceScope: textOf(payload.sourceScopeName),
    delta: plan.mode === 'delta',
    changedTasks: countOf(plan.changedTaskCount),
    warning: canUndo ? UNDO_NOTICE : textOf(plan.unreversibleWarning),
    counts: countRows(counts, recordOf(plan.estimatedCounts)),
    docsPartial: plan.docsPartial === true,
    oversizedLists: listOf(plan.oversizedLists).length,
    sampleTasks: listOf(plan.sampleTasks)
      .slice(0, SAMPLE_LIMIT)
      .map(recordOf)
      .map(({ title, status }) => ({ title: textOf(title) ?? 'Untitled', status: textOf(status) ?? 'open' })),
    errors: errors.slice(0, ERROR_LIMIT).map(recordOf).map(errorLine),
    moreErrors: Math.max(errors.length - ERROR_LIMIT, 0),
    nothingToImport: !countOf(counts.tasks) && !countOf(counts.docs),
    statusField: statusFieldOf(actionType, payload),
  }
}

function destinationLine(payload: Payload, spaceCount: number): string {
  const space = `Vemra Space "${spaceNameOf(payload)}"`
  if (payload.targetSpaceStrategy === 'reuse') return `existing ${space} — all source Folders flattened into one Space`
  if (payload.targetSpaceStrategy !== 'auto-create-per-source') return space
  if (spaceCount === 0) return 'auto-create per source (no source scopes resolved)'
  return `${counted(spaceCount, 'Vemra Space')} (auto-created per source)`
}

function countRows(counts: Payload, estimated: Payload): BodyRow[] {
  const exact = (label: string, key: string) => ({ label, value: String(countOf(counts[key]) ?? 0) })
  const estimable = (label: string, key: string) => ({
    label,
    value: `${estimated[key] === true ? '~' : ''}${exact(label, key).value}`,
  })
  return [
    exact('Folders', 'folders'),
    exact('Lists', 'lists'),
    exact('Tasks', 'tasks'),
    estimable('Subtasks', 'subtasks'),
    estimable('Comments', 'comments'),
    estimable('Files', 'attachments'),
    ...(countOf(counts.timeEntries) ? [exact('Time', 'timeEntries')] : []),
    // An importer that doesn't read documents has no count, which isn't the same as finding none.
    ...(countOf(counts.docs) === null ? [] : [exact('Docs', 'docs')]),
  ]
}

function errorLine({ kind, reason }: Payload): string {
  const text = textOf(reason) ?? 'unknown error'
  return textOf(kind) ? `${kind}: ${text}` : text
}

const spaceNameOf = (payload: Payload) => textOf(payload.targetSpaceName) ?? '—'
