/*
 * Stores task files in memory and serves them through signed URLs, one kind for reading and one
 * for uploading. `signedUrl` puts a token made from the use and the path into the address, and the
 * routes work out the same token again to compare. No list of issued URLs is needed for that.
 */
import { stableId } from '../../company/stable-id'
import { file, json, type Route, refuse } from '../../route'
import { defineStore, type PlatformState } from '../../state'

const OBJECTS = { read: '/storage/v1/object/sign/task-files', write: '/storage/v1/object/upload/sign/task-files' }

type Use = keyof typeof OBJECTS

/** Attached files and the pictures of comments, by path. */
export const taskFiles = defineStore(() => new Map<string, { readonly bytes: Buffer; readonly mimeType: string }>())

const tokenFor = (use: Use, path: string) => stableId(`task-file-${use}`, path)

export function signedUrl({ backendUrl }: PlatformState, use: Use, path: string): string {
  return `${backendUrl}${OBJECTS[use]}/${path}?token=${tokenFor(use, path)}`
}

export function taskStorageRoutes(state: PlatformState): Route[] {
  return [
    {
      method: 'GET',
      path: `${OBJECTS.read}/*`,
      answer({ params: { rest: path = '' }, query }) {
        // The token is tested before the lookup, so a wrong one gets 400 whether or not the file
        // exists.
        if (query.get('token') !== tokenFor('read', path)) return refuse(400, 'invalid_signature')
        const found = taskFiles(state).get(path)
        return found ? file(found.bytes, found.mimeType) : refuse(404, 'not_found')
      },
    },
    {
      method: 'PUT',
      path: `${OBJECTS.write}/*`,
      answer({ params: { rest: path = '' }, query, headers, bytes }) {
        if (query.get('token') !== tokenFor('write', path)) return refuse(400, 'invalid_signature')
        // A path is written once: a second upload gets 409 and the first bytes stay.
        if (taskFiles(state).has(path)) return refuse(409, 'already_exists')
        taskFiles(state).set(path, { bytes, mimeType: headers['content-type'] ?? 'application/octet-stream' })
        return json({ path })
      },
    },
  ]
}
