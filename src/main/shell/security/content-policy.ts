/** What pages may load: their own files, and pictures and recordings from the backend's storage. */
export function contentPolicy(storageOrigin: string | null): string {
  const storage = storageOrigin ? ` ${storageOrigin}` : ''
  return [
    "default-src 'none'",
    "script-src 'self'",
    "style-src 'self'",
    "font-src 'self'",
    `img-src 'self' data: blob:${storage}`,
    `media-src 'self' blob:${storage}`,
    "connect-src 'self'",
    "base-uri 'none'",
    "form-action 'none'",
    "frame-ancestors 'none'",
  ].join('; ')
}
