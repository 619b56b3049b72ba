/**
 * Plain Chromium can't seek, fetch or navigate on schemes of our own. So pages live on https addresses that exist
 * nowhere, and everybody who looks at an address sees ours: vemra://app/a is https://app.vemra.invalid/a.
 * What a page can still notice: `location`, and a `src` that it reads back. Not turned round: XMLHttpRequest and CSS.
 */
export const ownSchemes = new Set<string>()

export function toWebAddress(address: string): string {
  return address.replace(/^([a-z][a-z0-9+.-]*):\/\/([^/?#]+)/i, (start, scheme, host) =>
    ownSchemes.has(scheme.toLowerCase()) ? `https://${host}.${scheme}.invalid`.toLowerCase() : start,
  )
}

export function toOwnAddress(address: string): string {
  return address.replace(/^https:\/\/([^/?#]+)\.([^./?#]+)\.invalid/, (start, host, scheme) =>
    ownSchemes.has(scheme) ? `${scheme}://${host}` : start,
  )
}

/** A content policy names our schemes as sources. */
export function toWebPolicy(policy: string): string {
  return policy.replace(/(?<=\s)([a-z][a-z0-9+.-]*):(?:\/\/([^\s;/]+))?(?=[\s;/]|$)/g, (source, scheme, host) =>
    ownSchemes.has(scheme) ? `https://${host ?? '*'}.${scheme}.invalid` : source,
  )
}
