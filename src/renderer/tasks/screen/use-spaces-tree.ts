/*
 * Reads the tree of spaces through one kept store, for the hook that shows it and for a prefetch
 * that asks ahead. Both use the same store factory, key function and reader, so a prefetched tree
 * is kept under the key the hook looks up.
 */
import { useEffect } from 'react'
import type { SpaceTree } from '../../../bridge/tasks/space-tree'
import { createKeptReads } from '../../shared/reads/create-kept-reads'
import { type KeptPages, useKeptStore } from '../../shared/reads/kept-pages'
import { type TasksAnswer, type TasksRead, tasksVerdict, useTasksRead } from '../common/use-tasks-read'

const taskTree = () => createKeptReads<SpaceTree>()

/**
 * As JSON the parts can't run together: "a" with "bc" and "ab" with "c" give different keys.
 */
const treeKey = (userId: string, workspace: string) => JSON.stringify([userId, workspace, 'tree'])

/** The spaces, folders and lists that the person can see. Read again when the window gets the focus back. */
export function useSpacesTree(userId: string): TasksRead<SpaceTree> {
  const kept = useKeptStore(taskTree)
  // The key needs a workspace, so it stays null until the store has one.
  const key = kept.workspace === null ? null : treeKey(userId, kept.workspace)
  const read = useTasksRead(key, key, readTree, kept)
  const { refresh } = read
  useEffect(() => {
    window.addEventListener('focus', refresh)
    return () => window.removeEventListener('focus', refresh)
  }, [refresh])
  return read
}

export function prefetchSpacesTree(kept: KeptPages, workspace: string, userId: string) {
  return kept.of(taskTree).ask(workspace, treeKey(userId, workspace), readTree, tasksVerdict)
}

/**
 * Only a success is reshaped, its spaces becoming the data. Other answers pass through unchanged.
 */
async function readTree(): Promise<TasksAnswer<SpaceTree>> {
  const answer = await vemra.tasks.tree()
  return answer.status === 'ok' ? { status: 'ok', data: answer.spaces } : answer
}
