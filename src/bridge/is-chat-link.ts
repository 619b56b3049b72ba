import { isSafeExternalUrl } from './is-safe-external-url'

export const MAX_LINK_LENGTH = 2048

/** Whether a URL from user content may become a link. Credentials are refused: they can disguise the host. */
export function isChatLink(url: string): boolean {
  if (url.length > MAX_LINK_LENGTH || !isSafeExternalUrl(url)) return false
  const { protocol, hostname, username, password } = new URL(url)
  return protocol === 'https:' && hostname !== '' && username === '' && password === ''
}
