import { readFileSync, rmSync } from 'node:fs'
import { isDeepStrictEqual } from 'node:util'
import { z } from 'zod'
import { Workspace, type WorkspaceChoice } from '../../../bridge/account/workspace-choice'
import { createListeners } from '../../../bridge/create-listeners'
import { errorMessage } from '../error-message'
import type { Log } from '../logger'
import { replaceFile } from '../replace-file'

const EMPTY: WorkspaceChoice = { chosen: null, options: [] }
const SavedChoice = z.object({ chosen: Workspace.nullable(), options: Workspace.array() })

export type WorkspaceChoiceStore = ReturnType<typeof createWorkspaceChoice>
type Options = { readonly filePath: string | null; readonly log: Log }

/** The workspaces that the backend offered, and the chosen one. Without a file it is kept in memory only. */
export function createWorkspaceChoice({ filePath, log }: Options) {
  const listeners = createListeners<WorkspaceChoice>()
  let current = filePath ? readChoice(filePath, log) : EMPTY

  function change(next: WorkspaceChoice) {
    current = next
    try {
      if (filePath) saveChoice(filePath, next)
    } catch (error) {
      // The person has chosen: at worst they choose again after the next start.
      log.error('workspace.choice_not_saved', { error: errorMessage(error) })
    }
    listeners.notify(next)
  }

  return {
    get: () => current.chosen,
    options: () => current.options,
    /** The chosen workspace stays chosen while it is still on offer, under the name it has now. */
    offer(options: readonly Workspace[]) {
      change({ chosen: options.find(({ id }) => id === current.chosen?.id) ?? null, options })
    },
    /** Today's workspaces and their names, read in passing. It never changes the choice. */
    refresh(options: readonly Workspace[]) {
      const { chosen } = current
      const next = { chosen: options.find(({ id }) => id === chosen?.id) ?? chosen, options }
      if (!isDeepStrictEqual(next, current)) change(next)
    },
    choose(workspaceId: string): Workspace {
      const chosen = current.options.find(({ id }) => id === workspaceId)
      if (!chosen) throw new Error('That workspace was not offered')
      change({ ...current, chosen })
      return chosen
    },
    clear: () => change(EMPTY),
    onChanged: listeners.add,
  }
}

function readChoice(filePath: string, log: Log): WorkspaceChoice {
  try {
    return SavedChoice.parse(JSON.parse(readFileSync(filePath, 'utf8')))
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') {
      log.warn('workspace.choice_unreadable', { error: errorMessage(error) })
    }
    return EMPTY
  }
}

function saveChoice(filePath: string, choice: WorkspaceChoice) {
  if (choice.chosen || choice.options.length > 0) replaceFile(filePath, JSON.stringify(choice))
  else rmSync(filePath, { force: true })
}
