import { MAX_LINK_LENGTH } from '../../../bridge/is-chat-link'

/** `isRecordingLink` for this build's storage. `Backend` has it, and services take it from there. */
export type IsStorageAddress = (address: string) => boolean

const LOCAL_HOSTS = new Set(['localhost', '127.0.0.1', '[::1]'])

/** Validates every storage address that the backend sends, recordings and pictures alike. */
export function isRecordingLink(link: string, storageOrigin: string | null, { dev }: { dev: boolean }): boolean {
  if (storageOrigin === null || link.length > MAX_LINK_LENGTH || !URL.canParse(link)) return false
  const { protocol, hostname, origin, username, password } = new URL(link)
  const isSecure = protocol === 'https:' || (dev && protocol === 'http:' && LOCAL_HOSTS.has(hostname))
  return isSecure && origin === storageOrigin && !username && !password
}
