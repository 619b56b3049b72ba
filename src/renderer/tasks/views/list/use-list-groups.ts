/*
 * Holds the folds of a task list and the one group whose quick add is open, all in component
 * state. Sections fold by list id alone, while a group's fold is stored under a string that begins
 * with the grouping. Switching the grouping therefore shows other folds, and switching back finds
 * the earlier ones again.
 */
import { useCallback, useState } from 'react'
import { toggledSet } from '../../../shared/toggled'
import type { ListGrouping } from '../../controls/list-layout'

type GroupOfList = { readonly listId: string; readonly groupKey: string }

export type ListGroups = ReturnType<typeof useListGroups>

/** Which sections and groups are folded, and the one group whose quick add is open. Each grouping has its own folds. */
export function useListGroups(grouping: ListGrouping) {
  const [collapsedSections, setCollapsedSections] = useState<ReadonlySet<string>>(new Set())
  const [folded, setFolded] = useState<ReadonlySet<string>>(new Set())
  const [addingIn, setAddingIn] = useState<GroupOfList | null>(null)
  const foldKey = useCallback(({ listId, groupKey }: GroupOfList) => `${grouping} ${listId} ${groupKey}`, [grouping])

  return {
    collapsedSections,
    toggleSection: (listId: string) => setCollapsedSections((now) => toggledSet(now, listId)),
    isFolded: useCallback((group: GroupOfList) => folded.has(foldKey(group)), [folded, foldKey]),
    toggleGroup: (group: GroupOfList) => setFolded((now) => toggledSet(now, foldKey(group))),
    collapseAll: (groups: readonly GroupOfList[]) => setFolded((now) => new Set([...now, ...groups.map(foldKey)])),
    addingIn,
    openAdd(group: GroupOfList) {
      setFolded((now) => (now.has(foldKey(group)) ? toggledSet(now, foldKey(group)) : now))
      setAddingIn(group)
    },
    // Clears the state only if this group is still the open one, so a late close from group A
    // leaves a quick add just opened in B alone.
    closeAdd: ({ listId, groupKey }: GroupOfList) =>
      setAddingIn((now) => (now?.listId === listId && now.groupKey === groupKey ? null : now)),
  }
}
