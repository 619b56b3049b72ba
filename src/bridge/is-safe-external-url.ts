const EXTERNAL_PROTOCOLS = new Set(['https:', 'mailto:'])

/** Whether an address may leave the app for the system's browser or mail program. */
export function isSafeExternalUrl(url: string): boolean {
  return URL.canParse(url) && EXTERNAL_PROTOCOLS.has(new URL(url).protocol)
}
