/** For parsing an address where only the path matters. */
export const PLACEHOLDER_ORIGIN = 'https://web.invalid'

/** A place in the web app, written in one way only, so that two can be compared. */
export type AppLocation = { readonly pathname: string; readonly search: string }

export function normalizeAppLocation(pathname: string, search: string): AppLocation {
  const path = new URL(PLACEHOLDER_ORIGIN + (pathname.startsWith('/') ? pathname : `/${pathname}`)).pathname
  return { pathname: path.replace(/(?<=.)\/$/, ''), search: normalizeSearch(search) }
}

/** Without the question mark. */
export function normalizeSearch(search: string): string {
  return new URLSearchParams(search).toString()
}

export function isSameLocation(a: AppLocation | null, b: AppLocation): boolean {
  return a?.pathname === b.pathname && a.search === b.search
}

export function hrefOf({ pathname, search }: AppLocation): string {
  return search ? `${pathname}?${search}` : pathname
}
