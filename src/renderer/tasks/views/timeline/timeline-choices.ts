/*
 * Keeps a person's choices for the timeline: sort, layers and folded lists. Layers and folded
 * lists are read from the page's stored preferences when the key changes and written back with
 * each toggle, while the sort lives in state alone. Stored text is checked piece by piece on the
 * way in, so damaged parts fall back to their defaults. The sorting of tasks is here too, next to
 * the options it follows.
 */
import { useMemo, useState } from 'react'
import { TASK_PRIORITIES, type Task } from '../../../../bridge/tasks/task'
import { cmpYmd } from '../../../shared/dates/day-text'
import { readPreference, writePreference } from '../../../shared/page-preference'
import { toggled } from '../../../shared/toggled'
import { isId, readStoredObject } from '../../screen/tasks-place'

export const TIMELINE_SORT_OPTIONS = [
  { key: 'manual', label: 'Manual order' },
  { key: 'start', label: 'Sort by start date' },
  { key: 'due', label: 'Sort by due date' },
  { key: 'priority', label: 'Sort by priority' },
] as const

export const TIMELINE_LAYERS = [
  { key: 'weekends', label: 'Weekends' },
  { key: 'todayLine', label: 'Today line' },
] as const

/**
 * Both key types are derived from the option lists, so a new entry there also asks for its value
 * in `ALL_LAYERS` or its own case in the sorting.
 */
type TimelineSort = (typeof TIMELINE_SORT_OPTIONS)[number]['key']
type LayerKey = (typeof TIMELINE_LAYERS)[number]['key']
export type TimelineLayers = Readonly<Record<LayerKey, boolean>>
export type TimelineChoices = ReturnType<typeof useTimelineChoices>
/** `collapsed` holds list ids, the one folded last at the end. */
type KeptTimeline = { readonly layers: TimelineLayers; readonly collapsed: readonly string[] }

const ALL_LAYERS: TimelineLayers = { weekends: true, todayLine: true }
const NOTHING_KEPT: KeptTimeline = { layers: ALL_LAYERS, collapsed: [] }
/**
 * Limits what is stored. With 201 folded lists the one folded longest ago is dropped and opens
 * again.
 */
const COLLAPSED_MAX = 200

/** The layers and the folded lists are stored for each person and space. The sort lasts as long as the screen. */
export function useTimelineChoices(userId: string, spaceId: string | null) {
  const key = spaceId === null ? null : `vemra.tasks.timeline.v1.${userId}.${spaceId}`
  const [sort, setSort] = useState<TimelineSort>('manual')
  const [held, setHeld] = useState(() => readPlace(key))
  // Setting state during the render makes React start over before it shows anything, so one
  // space's folded lists don't flash up in another.
  if (held.key !== key) setHeld(readPlace(key))

  return useMemo(() => {
    const { layers, collapsed } = held.kept
    function keep(kept: KeptTimeline) {
      // Without a space there is no key to store under, and a toggle then changes nothing, not
      // even on screen.
      if (held.key === null) return
      setHeld({ key: held.key, kept })
      writePreference(held.key, JSON.stringify(kept), 'tasks.timeline_choices_not_kept')
    }
    return {
      ...{ sort, setSort, layers },
      collapsed: new Set(collapsed),
      // Layers and folded lists are saved as one object, so each toggle has to pass the other half
      // along.
      toggleLayer: (layer: LayerKey) => keep({ collapsed, layers: { ...layers, [layer]: !layers[layer] } }),
      toggleList(listId: string) {
        const next = toggled(collapsed, listId)
        keep({ layers, collapsed: next.slice(-COLLAPSED_MAX) })
      },
    }
  }, [sort, held])
}

function readPlace(key: string | null) {
  const kept = key === null ? NOTHING_KEPT : readKeptTimeline(readPreference(key, 'tasks.timeline_choices_unreadable'))
  return { key, kept }
}

/**
 * Unknown layers are skipped and a value that isn't a boolean is ignored. Stored layers of `{
 * weekends: false, todayLine: "no" }` give weekends off and the today line on.
 */
export function readKeptTimeline(text: string | null): KeptTimeline {
  const stored = readStoredObject(text)
  const storedLayers = new Map(Object.entries(stored.layers ?? {}))
  const layers = { ...ALL_LAYERS }
  for (const { key } of TIMELINE_LAYERS) {
    const value = storedLayers.get(key)
    if (typeof value === 'boolean') layers[key] = value
  }
  const ids = Array.isArray(stored.collapsed) ? stored.collapsed.filter(isId) : []
  // Duplicates are removed before the cut, so they don't use up places.
  return { layers, collapsed: [...new Set(ids)].slice(-COLLAPSED_MAX) }
}

/** Ties keep the manual order. */
export function sortTimelineTasks(tasks: readonly Task[], sort: TimelineSort): Task[] {
  // `toSorted` makes a copy, so the sorts below may change it in place without touching the
  // caller's list. They are stable, which is what keeps ties in this order.
  const manual = tasks.toSorted((a, b) => a.position - b.position)
  if (sort === 'manual') return manual
  if (sort === 'priority') return manual.sort((a, b) => priorityRank(a) - priorityRank(b))
  // A missing day is replaced by the other one, so a task with only a due day of the 5th also
  // sorts by start as the 5th. With neither, the key is an empty string.
  const dayOf = ({ startDay, dueDay }: Task) => (sort === 'start' ? (startDay ?? dueDay) : (dueDay ?? startDay)) ?? ''
  return manual.sort((a, b) => cmpYmd(dayOf(a), dayOf(b)))
}

const priorityRank = ({ priority }: Task) => TASK_PRIORITIES.indexOf(priority)
