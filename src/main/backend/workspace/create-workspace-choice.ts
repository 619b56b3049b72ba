import { readFileSync, rmSync } from 'node:fs'
import { isDeepStrictEqual } from 'node:util'
import { z } from 'zod'
import { Workspace, type WorkspaceChoice } from '../../../bridge/account/workspace-choice'
import { createListeners } from '../../../bridge/create-listeners'
import type { ApiAnswer, ApiRequest } from '../api/api-answer'
import { errorMessage } from '../error-message'
import type { Log } from '../logger'
import { replaceFile, START_LIMIT_MS, whenFreeSync } from '../replace-file'

const EMPTY: WorkspaceChoice = { chosen: null, options: [] }
const SavedChoice = z.object({
  chosen: Workspace.nullable(),
  options: Workspace.array(),
  lost: Workspace.optional(),
})

export type WorkspaceChoiceStore = ReturnType<typeof createWorkspaceChoice>
type Send = (request: ApiRequest) => Promise<ApiAnswer>
type Options = { readonly filePath: string | null; readonly log: Log }

/**
 * The workspaces that the backend offered, and the chosen one. Without a file it is kept in memory only.
 *
 * "None chosen" and "the chosen one was lost" differ: a request without a workspace goes to the only one that the person
 * has, and after a loss that is another company. Only `clear`, at a sign-out, forgets a loss without a new choice.
 */
export function createWorkspaceChoice({ filePath, log }: Options) {
  const listeners = createListeners<WorkspaceChoice>()
  let current = filePath ? readChoice(filePath, log) : EMPTY
  /** One request serves all refusals that arrive meanwhile. */
  let check: { readonly workspaceId: string; readonly isLost: Promise<boolean> } | null = null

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

  /** The chosen workspace stays chosen while it is still on offer, under the name it has now. */
  function offered(options: readonly Workspace[]): WorkspaceChoice {
    const { chosen: before, lost } = current
    const chosen = options.find(({ id }) => id === before?.id) ?? null
    const gone = before ?? lost
    return { chosen, options, ...(!chosen && gone && { lost: gone }) }
  }

  /** The other offers stay, so that one of them can be chosen. */
  function lose(workspaceId: string) {
    const { chosen, options } = current
    if (chosen?.id === workspaceId) {
      change({ chosen: null, options: options.filter(({ id }) => id !== workspaceId), lost: chosen })
    }
  }

  return {
    get: () => current.chosen,
    options: () => current.options,
    lost: () => current.lost,
    current: () => current,
    offer: (options: readonly Workspace[]) => change(offered(options)),
    /** Today's workspaces and their names, read in passing: tells nobody if they are the same. */
    refresh(options: readonly Workspace[]) {
      const next = offered(options)
      if (!isDeepStrictEqual(next, current)) change(next)
    },
    lose,
    /** After a 403, which may concern the whole workspace or a single page of it. Answers whether it was lost. */
    loseIfClosed(workspaceId: string, send: Send): Promise<boolean> {
      if (check?.workspaceId === workspaceId) return check.isLost
      async function ask() {
        const isClosed = await isClosedTo(workspaceId, send)
        if (check !== started) return false // Somebody else may be signed in by now.
        check = null
        if (isClosed) lose(workspaceId)
        return isClosed
      }
      const started = { workspaceId, isLost: Promise.resolve().then(ask) }
      check = started
      return started.isLost
    },
    choose(workspaceId: string): Workspace {
      const chosen = current.options.find(({ id }) => id === workspaceId)
      if (!chosen) throw new Error('That workspace was not offered')
      change({ chosen, options: current.options })
      return chosen
    },
    clear() {
      check = null
      change(EMPTY)
    },
    onChanged: listeners.add,
  }
}

const CLOSED_CODES: ReadonlySet<string | null> = new Set(['forbidden', 'workspace_archived'])

/** Every member may read their own profile. */
async function isClosedTo(workspaceId: string, send: Send): Promise<boolean> {
  const answer = await send({ method: 'GET', path: '/api/desktop/me', query: { merchantId: workspaceId } })
  return answer.kind === 'refused' && (answer.status === 403 || CLOSED_CODES.has(answer.code))
}

function readChoice(filePath: string, log: Log): WorkspaceChoice {
  try {
    const text = whenFreeSync(() => readFileSync(filePath, 'utf8'), { limitMs: START_LIMIT_MS })
    return SavedChoice.parse(JSON.parse(text))
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') {
      log.warn('workspace.choice_unreadable', { error: errorMessage(error) })
    }
    return EMPTY
  }
}

function saveChoice(filePath: string, choice: WorkspaceChoice) {
  if (choice.chosen || choice.lost || choice.options.length > 0) replaceFile(filePath, JSON.stringify(choice))
  else whenFreeSync(() => rmSync(filePath, { force: true }))
}
