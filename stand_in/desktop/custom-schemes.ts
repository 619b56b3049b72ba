/**
 * Plain Chromium can't seek, fetch or navigate on custom schemes. So pages use made-up https URLs, which are mapped back
 * for the main process: vemra://app/a is https://app.vemra.invalid/a.
 * A page can notice this in `location` and in a `src` that it reads back. XMLHttpRequest and CSS URLs are not mapped.
 */
export const customSchemes = new Set<string>()

export function toWebUrl(address: string): string {
  return address.replace(/^([a-z][a-z0-9+.-]*):\/\/([^/?#]+)/i, (start, scheme, host) =>
    customSchemes.has(scheme.toLowerCase()) ? `https://${host}.${scheme}.invalid`.toLowerCase() : start,
  )
}

export function toAppUrl(address: string): string {
  return address.replace(/^https:\/\/([^/?#]+)\.([^./?#]+)\.invalid/, (start, host, scheme) =>
    customSchemes.has(scheme) ? `${scheme}://${host}` : start,
  )
}

/** Maps the custom schemes among a content security policy's sources. */
export function toWebPolicy(policy: string): string {
  return policy.replace(/(?<=\s)([a-z][a-z0-9+.-]*):(?:\/\/([^\s;/]+))?(?=[\s;/]|$)/g, (source, scheme, host) =>
    customSchemes.has(scheme) ? `https://${host ?? '*'}.${scheme}.invalid` : source,
  )
}
