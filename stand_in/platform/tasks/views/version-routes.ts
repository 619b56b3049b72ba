// A timeline's versions are derived from its tasks' histories, so they hold every date change, from whatever route.
import { z } from 'zod'
import type { TimelineChange } from '../../../../src/bridge/tasks/saved-views'
import { json, type ProductRoute, refuse, withBody } from '../../route'
import { defineStore, type PlatformState } from '../../state'
import { hasRole, NOT_ALLOWED, NOT_FOUND, TASKS } from '../task-access'
import type { Change, Place, StoredTask } from '../task-model'
import { changeTask } from '../writes/task-changes'
import { type ViewScope, withScope } from './view-scope'

const VERSIONS = `${TASKS}/timeline-versions`
/** A longer pause between two changes starts a new version. */
const PAUSE_MS = 10 * 60_000
/**
 * Pairs the name that the app gets for a date with the key under which a task stores it.
 */
const DAY_FIELDS = [
  ['start', 'startDay'],
  ['due', 'dueDay'],
] as const

type DateChange = { readonly seq: number; readonly task: StoredTask; readonly change: Change }
/** Ends a version at a change, whatever follows it. */
type Mark = { readonly name?: string | null; readonly restoredFromAt?: string }

/**
 * Numbers belong to the change objects themselves, so a change keeps its number as long as the
 * history holds the same object. Marks are kept for each place, under the number of the change
 * that they end a version at.
 */
const versionStore = defineStore(() => ({
  seqs: new Map<Change, number>(),
  marks: new Map<Place, Map<number, Mark>>(),
}))

export function versionRoutes(state: PlatformState): ProductRoute[] {
  function marksOf(place: Place) {
    const { marks } = versionStore(state)
    const ofPlace = marks.get(place) ?? new Map<number, Mark>()
    marks.set(place, ofPlace)
    return ofPlace
  }
  function mark(place: Place, seq: number, added: Mark) {
    // Merges with an earlier mark, so naming a restored version keeps its `restoredFromAt`.
    marksOf(place).set(seq, { ...marksOf(place).get(seq), ...added })
  }
  // Versions are worked out again on each call, so they include changes and marks made a moment
  // before. `restore` relies on this.
  const versionsIn = (scope: ViewScope) => versionsOf(dateChanges(state, scope), marksOf(scope.place))

  function name(scope: ViewScope, { versionId, name }: { versionId: string; name: string }) {
    if (!hasRole(scope.request, scope.place, 'member')) return NOT_ALLOWED
    if (!versionsIn(scope).some(({ id }) => id === versionId)) return NOT_FOUND
    // An empty name becomes null, which clears the name. The mark itself stays, so the version
    // still ends at this change.
    mark(scope.place, Number(versionId), { name: name || null })
    return json({ versionId, name: name || null })
  }

  function restore(scope: ViewScope, { versionId, basedOnSeq }: { versionId: string; basedOnSeq: number }) {
    if (!hasRole(scope.request, scope.place, 'member')) return NOT_ALLOWED
    const versions = versionsIn(scope)
    // The request must be based on the newest version. Any date change since then raises `lastSeq`
    // and gives a 409, so a restore can't undo work that the person hasn't seen. A plan without
    // versions is refused here too.
    if (versions[0]?.lastSeq !== basedOnSeq) return refuse(409, 'changed_since')
    const version = versions.find(({ id }) => id === versionId)
    if (!version) return NOT_FOUND
    if (version === versions[0]) return refuse(400, 'version_is_current')

    // Collects the days that each task had when the version ended, by undoing later changes from
    // newest to oldest. If a due date went from the 1st to the 5th and then to the 9th, undoing
    // both sets the 5th first and then the 1st.
    const then = new Map<StoredTask, Pick<StoredTask, 'startDay' | 'dueDay'>>()
    for (const { seq, task, change } of dateChanges(state, scope).toReversed()) {
      if (seq <= version.lastSeq) break
      // Starts from the task's present days, because a change may hold only one of the two dates
      // and the other must stay as it is.
      const { startDay, dueDay } = { ...(then.get(task) ?? task), ...change.values?.before }
      then.set(task, { startDay, dueDay })
    }
    // All lists are checked before the first write, so a missing role can't leave the plan half
    // restored.
    if ([...then.keys()].some(({ list }) => !hasRole(scope.request, list, 'member'))) return NOT_ALLOWED
    const changed = [...then].filter(([task, days]) => changeTask(state, scope.request, task, days)).length
    if (changed > 0) {
      // Closes the version that was current before the restore. Without this mark, the restore's
      // own changes could join it if it ended less than ten minutes ago.
      mark(scope.place, basedOnSeq, {})
      // The writes have added to the histories, so the newest version is looked up again and now
      // ends with the restore's last change.
      mark(scope.place, versionsIn(scope)[0]?.lastSeq ?? 0, { restoredFromAt: version.at })
    }
    return json({ restored: changed > 0, changed })
  }

  return [
    {
      method: 'GET',
      path: VERSIONS,
      answer: withScope(state, (scope) =>
        json({ versions: versionsIn(scope), changes: dateChanges(state, scope).flatMap(changesJson) }),
      ),
    },
    {
      method: 'PUT',
      path: `${VERSIONS}/name`,
      answer: withBody(z.object({ versionId: z.string(), name: z.string() }), (request) =>
        withScope(state, (scope) => name(scope, request.body))(request),
      ),
    },
    {
      method: 'POST',
      path: `${VERSIONS}/restore`,
      answer: withBody(z.object({ versionId: z.string(), basedOnSeq: z.number() }), (request) =>
        withScope(state, (scope) => restore(scope, request.body))(request),
      ),
    },
  ]
}

/** Oldest first. A change gets its number when it is first seen. */
function dateChanges(state: PlatformState, { lists, tasksOf }: ViewScope): DateChange[] {
  // Unseen changes are numbered in order of time, and the final sort goes by number. A change that
  // is first seen late gets a higher number even if it is older, so numbers already given out
  // never shift. They are shared by all places, so one place's numbers can have gaps.
  const { seqs } = versionStore(state)
  return lists
    .flatMap(tasksOf)
    .flatMap((task) => task.changes.map((change) => ({ task, change })))
    .filter(({ change }) => DAY_FIELDS.some(([, key]) => change.values?.before[key] !== undefined))
    .sort((a, b) => a.change.at - b.change.at)
    .map(({ task, change }) => {
      // Numbers start at 1, which leaves 0 for the plan before any change.
      const seq = seqs.get(change) ?? seqs.size + 1
      seqs.set(change, seq)
      return { seq, task, change }
    })
    .sort((a, b) => a.seq - b.seq)
}

function changesJson({ seq, task, change }: DateChange): TimelineChange[] {
  return DAY_FIELDS.flatMap(([field, key]) => {
    const before = change.values?.before[key]
    // Only undefined means that the date wasn't part of the change. A null is kept, as it says
    // that the task had no such date before.
    return before === undefined ? [] : [{ seq, taskId: task.id, field, before }]
  })
}

/** Newest first. The oldest version is the plan before any change. */
function versionsOf(changes: readonly DateChange[], marks: ReadonlyMap<number, Mark>) {
  const version = (lastSeq: number, at: number, people: Iterable<string>) => ({
    ...{ id: String(lastSeq), lastSeq, at: new Date(at).toISOString(), people: [...people] },
    ...{ name: null, restoredFromAt: null, ...marks.get(lastSeq) },
  })
  // The oldest version has no change of its own, so it is dated one pause before the first change.
  // Without changes there are no versions at all.
  const versions = changes[0] ? [version(0, changes[0].change.at - PAUSE_MS, [])] : []
  const people = new Set<string>()
  for (const [index, { seq, change }] of changes.entries()) {
    people.add(change.actorName)
    const next = changes[index + 1]
    // The version goes on if the next change follows within the pause and no mark ends it here.
    // Changes at minutes 0, 4, 13 and 30 give versions that end at 13 and 30, since only the last
    // gap reaches ten minutes.
    if (next && !marks.has(seq) && next.change.at - change.at < PAUSE_MS) continue
    versions.unshift(version(seq, change.at, people))
    // `version` has already copied the names into an array, so the set can be emptied for the next
    // version.
    people.clear()
  }
  return versions
}
