import { createContext, useContext, useState } from 'react'
import { isRefusedRequest } from '../../../bridge/refused-request'
import { STRUCTURE_NAME_MAX } from '../../../bridge/tasks/space-tree'
import { beginUndoableChange } from '../../shared/undo-offers'
import { useSayIfGone } from '../common/use-say-if-gone'
import { type Entity, STRUCTURE_COPY } from './structure-copy'

export type Answer = { readonly status: string }

/** Each change as a verb and as its past participle. */
const CHANGE_VERBS = {
  create: ['create', 'created'],
  rename: ['rename', 'renamed'],
  recolor: ['recolor', 'recolored'],
  icon: ['change the icon of', 'changed'],
  archive: ['archive', 'archived'],
  delete: ['delete', 'deleted'],
  restore: ['restore', 'restored'],
  move: ['move', 'moved'],
  reorder: ['reorder', 'reordered'],
} as const
export type Change = keyof typeof CHANGE_VERBS

/** No answer came, or none that could be read: the change may have been made. */
const UNANSWERED = { status: 'unavailable', retryAfterMs: null, mayBeDone: true } as const

/** After these, the tree on screen may be out of date. */
const OUT_OF_DATE: ReadonlySet<string> = new Set(['unavailable', 'not-found'])

/** Reads the tree again after a change that may have been made or that met a newer tree, so that the person can check. */
export const RefreshTreeContext = createContext<(() => void) | null>(null)

/**
 * Sends one change of a space, folder or list for a panel or dialog. The caller checks `busy` before it calls `run`.
 * `name` is that of the thing, for a failure that comes once the panel has gone.
 */
export function useStructureRun(name?: string) {
  const refreshTree = useContext(RefreshTreeContext)
  const sayIfGone = useSayIfGone()
  const [busy, setBusy] = useState(false)
  const [error, setError] = useState<string | null>(null)

  /** Gives the "ok" answer, or null. `ownFailure` may word a refusal in place of `structureFailure`. */
  async function run<Sent extends Answer>(
    send: () => Promise<Sent>,
    entity: Entity,
    change: Change,
    ownFailure?: (answer: Sent | typeof UNANSWERED) => string | null,
  ) {
    beginUndoableChange()
    setBusy(true)
    setError(null)
    const answer = await send().catch(structureThrew('tasks.structure_failed'))
    setBusy(false)
    if (answer && isDone(answer)) return answer

    const message = (answer && ownFailure?.(answer)) ?? structureFailure(answer, entity, change)
    setError(message)
    sayIfGone(message, name)
    if (!answer || OUT_OF_DATE.has(answer.status)) refreshTree?.()
    return null
  }

  return { busy, error, setError, run }
}

function isDone<Sent extends Answer>(answer: Sent): answer is Extract<Sent, { status: 'ok' }> {
  return answer.status === 'ok'
}

/** The `catch` of a change. Null: the server refused it. */
export function structureThrew(event: string) {
  return (error: unknown) => {
    console.error(event, error)
    return isRefusedRequest(error) ? null : UNANSWERED
  }
}

/** `answer` is null for a refusal that no status names. */
export function structureFailure(answer: Answer | null, entity: Entity, change: Change): string {
  const [verb, done] = CHANGE_VERBS[change]
  const failed = `Couldn’t ${verb} the ${entity}.`
  switch (answer?.status) {
    case 'name-taken':
      return `A ${entity} with this name already exists.`
    case 'refused':
      return `${failed} You don’t have access to do this.`
    case 'not-found':
      return `${failed} It may have been removed.`
    case 'not-available':
      return `${failed} ${STRUCTURE_COPY.needsNewerVemra}`
    case 'unavailable':
      return `We couldn’t reach Vemra, so the ${entity} may or may not have been ${done}. Check Spaces before trying again.`
    case 'signed-out':
      return `${failed} Sign in again to continue.`
    default:
      return `${failed} Try again.`
  }
}

/** Why a trimmed name can't be sent, or null. */
export function nameProblem(name: string): string | null {
  if (name === '') return STRUCTURE_COPY.nameRequired
  return name.length > STRUCTURE_NAME_MAX ? STRUCTURE_COPY.nameTooLong : null
}
