/*
 * Builds the calls service for tests over a fake server that notes each request and gives one
 * fixed answer. The workspace store is a real one kept in memory, and its workspace is chosen
 * before the requests are built on it. accepted and refused make answers to pass in.
 */
import type { ApiAnswer, ApiRequest } from '../backend/api/api-answer'
import { createCallsRequests } from '../backend/api/create-calls-requests'
import { isRecordingLink } from '../backend/links/is-recording-link'
import type { Log } from '../backend/logger'
import { createWorkspaceChoice } from '../backend/workspace/create-workspace-choice'
import { createCalls } from './create-calls'

const SILENT: Log = { debug() {}, info() {}, warn() {}, error() {} }
export const STORAGE = 'https://storage.example.com'
export const HARBOUR = { id: '0f0d1c9e-1111-4111-8111-000000000001', name: 'Harbour' }
/**
 * Looked up by avatar address: 'mara' has a picture, and other addresses give null.
 */
export const PHOTOS: Readonly<Record<string, string>> = { mara: 'data:image/png;base64,bWFyYQ==' }

/** For tests: the calls service over a server that gives the same answer to every request. */
export function callsAnswering(answer: ApiAnswer) {
  const sent: ApiRequest[] = []
  const workspace = createWorkspaceChoice({ filePath: null, log: SILENT })
  // The offer has to come first, since choose throws for a workspace that was not offered.
  workspace.offer([HARBOUR])
  workspace.choose(HARBOUR.id)
  const vemra = {
    async send(request: ApiRequest) {
      sent.push(request)
      return answer
    },
  }
  const requests = createCallsRequests({ vemra, workspace, log: SILENT })
  const calls = createCalls({
    requests,
    isStorageAddress: (address) => isRecordingLink(address, STORAGE, { dev: false }),
    vemraOrigin: 'https://app.example.com',
    photos: { get: async (avatarUrl) => PHOTOS[String(avatarUrl)] ?? null, clear() {} },
    log: SILENT,
  })
  calls.setActive(true)
  // sent is the live array, so a test also sees requests made after this return.
  return { calls, requests, sent, workspace }
}

export const accepted = (body: unknown): ApiAnswer => ({ kind: 'ok', status: 200, body })

/**
 * more is spread last, so it can add fields to the body or replace error.
 */
export const refused = (status: number, code: string | null, more: object = {}): ApiAnswer => ({
  kind: 'refused',
  status,
  code,
  retryAfterMs: null,
  body: { error: code, ...more },
})
