/*
 * Builds a real tasks service on top of a scripted transport, so tests exercise the actual
 * request, refusal and workspace code without a network. Requests made by the service are recorded
 * in `sent` and its log entries in `logged`, both of which the caller inspects together with the
 * live workspace choice.
 */
import type { ApiAnswer, ApiRequest } from '../backend/api/api-answer'
import { createCallsRequests } from '../backend/api/create-calls-requests'
import { createWorkspaceChoice } from '../backend/workspace/create-workspace-choice'
import type { AttachmentDeps } from './conversation/create-task-attachments'
import { createTasks } from './create-tasks'

const WORKSPACE = { id: '0f0d1c9e-1111-4111-8111-000000000001', name: 'Harbour' }

/** For tests: a computer on which no file is picked and nothing opens. */
export const NO_ATTACHMENTS: AttachmentDeps = {
  pickFile: async () => ({ status: 'cancelled' }),
  openExternal: async () => {},
  isStorageAddress: () => false,
  fetch: () => Promise.reject(new Error('No storage')),
}

/** For tests: the tasks service of a server that gives these answers in turn, and the last one from then on. */
export function tasksAnswering(first: ApiAnswer, ...later: ApiAnswer[]) {
  const sent: ApiRequest[] = []
  const logged: [event: string, context: object][] = []
  const write = (event: string, context = {}) => void logged.push([event, context])
  const log = { debug: write, info: write, warn: write, error: write }
  const workspace = createWorkspaceChoice({ filePath: null, log })
  workspace.offer([WORKSPACE])
  workspace.choose(WORKSPACE.id)
  const answers = [first, ...later]
  // Takes `merchantId` out before recording, so expected queries need not repeat the workspace. A
  // request without a query is recorded with an empty one.
  async function send({ query: { merchantId: _, ...query } = {}, ...request }: ApiRequest) {
    sent.push({ ...request, query })
    // The request is already counted here: with two answers, the first request takes index 0, and
    // the second and third both take index 1.
    return answers[Math.min(sent.length, answers.length) - 1] ?? first
  }
  const tasks = createTasks({
    createRequests: (options) => createCallsRequests({ vemra: { send }, workspace, ...options }),
    pictures: { has: () => true, get: async ({ id }) => `picture of ${id}`, clear() {} },
    agentPictures: { get: async (avatarUrl) => `face at ${avatarUrl}`, clear() {} },
    attachments: NO_ATTACHMENTS,
    log,
  })
  tasks.setActive(true)
  // Drops what the setup logged. The array is emptied in place because `write` and the caller
  // share it.
  logged.length = 0
  return { tasks, sent, logged, workspace }
}

export const accepted = (body: unknown): ApiAnswer => ({ kind: 'ok', status: 200, body })

export const refused = (status: number, code: string | null, details: object = {}): ApiAnswer => ({
  kind: 'refused',
  status,
  code,
  retryAfterMs: null,
  body: { error: code, ...details },
})
