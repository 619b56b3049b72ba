import { useState } from 'react'
import { parseJson } from '../../../bridge/parse-json'
import type { TaskPageRequest } from '../../../bridge/tasks/task-web-routes'
import type { WebAnswer } from '../../../bridge/web-answer'
import { useToday } from '../../shared/dates/local-day'
import { useReadOnReturn } from '../../shared/reads/use-window-return'
import { useInboxScope } from '../../shared/workspace/use-inbox-scope'
import { type TasksAnswer, type TasksRead, useTasksRead } from '../common/use-tasks-read'

const UNAVAILABLE = { status: 'unavailable', retryAfterMs: null } as const

type PageReadOptions<Data> = {
  readonly userId: string
  /** Names what is read. */
  readonly parts: readonly (string | null)[]
  /** The parts whose change lets the last data stand until the new is there. By default none may change. */
  readonly place?: readonly (string | null)[]
  /** Tasks that `read` leaves out. */
  readonly hiddenIds?: Iterable<string>
  readonly read: () => Promise<TasksAnswer<Data>>
}

/**
 * Reads what a task page starts with, and again on a new day, which the server's figures depend on, when a hidden task
 * is back, and when the person returns to the window after a while.
 */
export function useTaskPageRead<Data>(options: PageReadOptions<Data>): TasksRead<Data> {
  const { userId, parts, place = parts, hiddenIds = [], read } = options
  const scopeKey = useInboxScope(userId).key
  const keyOf = (names: readonly (string | null)[]) => scopeKey && JSON.stringify([scopeKey, ...names])
  const result = useTasksRead(keyOf(parts), keyOf(place), read)

  useReadOnReturn(result.state.status === 'ready' && result.shownRead, result.refresh)
  const basis = [useToday(), ...hiddenIds].join()
  const [readFor, setReadFor] = useState(basis)
  if (basis !== readFor) {
    setReadFor(basis)
    result.refresh()
  }
  return result
}

/** Sends a task page's request without its fetch, so that nothing takes it for a change of the page's own. */
export function askTaskPage(method: TaskPageRequest['method'], path: string): Promise<WebAnswer> {
  return vemra.tasks.webRequest({ method, path, body: null })
}

/** Throws `unreadable` for a body that `read` gives null for. */
export function answerOf<Data>(
  answer: WebAnswer,
  read: (body: unknown) => Data | null,
  unreadable: string,
): TasksAnswer<Data> {
  if (answer.kind !== 'answer') return UNAVAILABLE
  const { status } = answer
  const body = parseJson(answer.body)
  if (status >= 200 && status < 300) {
    const data = read(body)
    if (data === null) throw new Error(unreadable)
    return { status: 'ok', data }
  }
  if (status === 401) return { status: 'signed-out' }
  const code: unknown = typeof body === 'object' && body !== null ? Reflect.get(body, 'error') : null
  if (code === 'workspace_required') return { status: 'needs-workspace', workspaces: [] }
  if (code === 'workspace_archived') return { status: 'workspace-archived' }
  if (status !== 404) return UNAVAILABLE
  return { status: code === 'not_available' ? 'not-available' : 'not-found' }
}

/** For what belongs to no place, and so can't be gone. */
export function neverNotFound<Data>(answer: TasksAnswer<Data>): TasksAnswer<Data> {
  return answer.status === 'not-found' ? UNAVAILABLE : answer
}
