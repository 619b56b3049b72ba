/*
 * Keeps contents in memory under random tokens and serves them by token. sign stores the content
 * and returns its address; the route later looks the token up and does not ask who is calling, so
 * holding the link is enough.
 */
import { randomUUID } from 'node:crypto'
import { file, type Route, refuse } from '../../route'
import { defineStore, type PlatformState } from '../../state'

const SIGNED = '/storage/v1/object/sign/cortex'
const LINK_LIFE_MS = 3_600_000

export type FileContent = { readonly bytes: Buffer; readonly mimeType: string }

/** Links into the storage, which expire after an hour. */
export const signedFiles = defineStore(({ backendUrl, now }) => {
  const links = new Map<string, FileContent & { readonly expiresAt: number }>()
  return {
    // Another origin changes just the host in the address; the token is found in the same map.
    sign(content: FileContent, origin = backendUrl): string {
      const token = randomUUID()
      links.set(token, { ...content, expiresAt: now() + LINK_LIFE_MS })
      return `${origin}${SIGNED}/file?token=${token}`
    },
    find(token: string | null) {
      const link = links.get(token ?? '')
      // Expired and unknown tokens look the same to the route, and a link is already over at
      // expiresAt itself.
      return link && link.expiresAt > now() ? link : undefined
    },
  }
})

export function signedFileRoutes(state: PlatformState): Route[] {
  return [
    {
      method: 'GET',
      path: `${SIGNED}/file`,
      answer({ query }) {
        const found = signedFiles(state).find(query.get('token'))
        return found ? file(found.bytes, found.mimeType) : refuse(400, 'link_expired')
      },
    },
  ]
}
