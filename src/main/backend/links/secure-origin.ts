/** The origin of an address in the build. Null where it can't be trusted with a password or an access token. */
export function secureOrigin(address: string): string | null {
  if (!URL.canParse(address)) return null
  const { protocol, origin } = new URL(address)
  return protocol === 'https:' ? origin : null
}
