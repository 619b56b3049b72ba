import { useEffect, useEffectEvent, useMemo } from 'react'
import type { ListViewData, TaskScope } from '../../../bridge/tasks/task-view'
import { plainCondition, type TaskFilters, toDraft } from '../filters/use-task-filters'
import { scopeKey } from '../screen/placed-scope'
import { type ListColumn, listColumns } from './list-columns'
import { listLayout } from './list-layout'
import { useColumnWidths, useListProgressMode } from './list-preferences'
import type { HeldView } from './stored-list-view'
import { useListFields } from './use-list-fields'
import { useSavedListView } from './use-saved-list-view'
import type { TaskListSettings } from './use-task-list-view'
import { VIEW_COPY } from './view-copy'

export type ListViewModel = ReturnType<typeof useListViewModel>

type ListViewModelOptions = {
  readonly userId: string
  readonly scope: TaskScope
  readonly settings: TaskListSettings
  readonly filters: TaskFilters
  /** Null unless it is this place's list. `settled`: no newer read is on its way. */
  readonly read: { readonly data: ListViewData | null; readonly settled: boolean; readonly refresh: () => void }
  readonly say: (text: string) => void
}

/** The one record through which the list, its heads and its controls read and change the view's settings. */
export function useListViewModel({ userId, scope, settings, filters, read, say }: ListViewModelOptions) {
  const { view } = settings
  const solo = scope.listId !== null
  const { widths, resize } = useColumnWidths(userId, scopeKey(scope))
  const progress = useListProgressMode(userId, scopeKey(scope))
  const fields = read.data?.fields
  const { details, newField, refresh: refreshDetails } = useListFields(userId, scope.listId, fields)

  const columns = useMemo(() => (fields ? listColumns(fields, details) : []), [fields, details])
  const layout = useMemo(() => listLayout(columns, solo, view, widths), [columns, solo, view, widths])

  // A field that was added, here or by somebody else, comes with the view before its details do.
  const unknownFields = newField.offered
    ? fields?.filter(({ id }) => !details.some((detail) => detail.id === id)).length
    : 0
  const readDetails = useEffectEvent(refreshDetails)
  useEffect(() => {
    if (unknownFields) readDetails()
  }, [unknownFields])

  // Until the fields are known no draft counts as complete, and a saved view's conditions would look removed.
  const conditions = filters.fields.length > 0 ? filters.ready.map(({ condition }) => condition) : filters.drafts
  const current: HeldView = { view, conditions }
  function apply(next: HeldView) {
    settings.apply(next.view)
    filters.setDrafts(next.conditions.map(toDraft))
  }
  const { baseline, offer } = useSavedListView({
    ...{ userId, scope, columns, current, apply, say },
    touched: settings.touched,
    keepsFilter: settings.applied || filters.drafts.length > 0,
    onSave: settings.markApplied,
  })

  const statuses = read.data?.lists.flatMap((list) => list.statuses) ?? []
  return {
    view,
    layout,
    solo,
    changed: columns.length > 0 && signatureOf(current, columns, solo) !== signatureOf(baseline, columns, solo),
    change: settings.change,
    reset: () => apply(baseline),
    newField,
    fieldAdded: read.refresh,
    save: offer,
    subtasksOff: subtasksOffReason(solo, view.subtasks === 'expanded', read),
    hiddenKeys: settings.hidden,
    hiddenStatuses: settings.hidden.map((key) => ({
      key,
      label: statuses.find((status) => status.key === key)?.label ?? key,
    })),
    hideStatus: settings.hideStatus,
    showStatuses: settings.showStatuses,
    resizeColumn: resize,
    progress,
  }
}

/** Equal for two views that show the same, such as one whose column was moved away and back. */
function signatureOf({ view, conditions }: HeldView, columns: readonly ListColumn[], solo: boolean): string {
  const { all, shown, sort, group } = listLayout(columns, solo, view)
  const keys = [all, shown].map((some) => some.map(({ key }) => key))
  return JSON.stringify([
    keys,
    sort?.field,
    sort?.dir,
    group,
    view.density,
    view.subtasks,
    conditions.map(plainCondition),
  ])
}

function subtasksOffReason(solo: boolean, isExpanded: boolean, { data, settled }: ListViewModelOptions['read']) {
  if (!solo) return VIEW_COPY.subtasksOneList
  const cameWithout = isExpanded && settled && data?.sections.every(({ subtasks }) => !subtasks)
  return cameWithout ? VIEW_COPY.subtasksNotAvailable : null
}
