/** The whole address of a page of the web app. Null where it would lead anywhere else. */
export function vemraPageLink(href: string, origin: string | null): string | null {
  if (origin === null || !URL.canParse(href, origin)) return null
  const url = new URL(href, origin)
  const isOurs = url.protocol === 'https:' && url.origin === origin && !url.username && !url.password
  return isOurs ? url.href : null
}
