const PLAIN_HOST_NAME = /^[a-z0-9.-]+$/

/** Where the hosted backend keeps files, or null for an address that can't be trusted with that. */
export function storageOrigin(backendAddress: string): string | null {
  const address = backendAddress.trim()
  if (!URL.canParse(address)) return null
  const { protocol, username, password, hostname, origin } = new URL(address)
  return protocol === 'https:' && !username && !password && PLAIN_HOST_NAME.test(hostname) ? origin : null
}
