import { isSafeExternalUrl } from '../../../bridge/is-safe-external-url'

const MAX_LINK_LENGTH = 2048

/** Whether an address that someone wrote may become a link. A user name in it could pass for the site's own. */
export function isChatLink(url: string): boolean {
  if (url.length > MAX_LINK_LENGTH || !isSafeExternalUrl(url)) return false
  const { protocol, hostname, username, password } = new URL(url)
  return protocol === 'https:' && hostname !== '' && username === '' && password === ''
}
