import type { Breadcrumb, ErrorEvent } from '@sentry/electron/main'

/** What led to a crash, without what the person did on the web or wrote to the console. */
const KEPT_CATEGORIES = new Set(['app', 'electron', 'child-process'])

/** Words that can tell who someone is or let someone in, wherever in a report they stand. */
const TELLING: readonly (readonly [RegExp, string])[] = [
  [/[\w.+-]+@[\w-]+(\.[\w-]+)+/g, '[e-mail]'],
  [/\beyJ[\w-]+\.[\w-]+\.[\w-]+/g, '[token]'],
  [/(https?:\/\/[^\s?#]+)[?#][^\s"')]*/g, '$1'],
  [/([/\\](?:Users|home)[/\\])[^/\\]+/g, '$1[person]'],
]

export function keepBreadcrumb({ category }: Breadcrumb): boolean {
  return KEPT_CATEGORIES.has(category ?? '')
}

/** The last step before a report leaves the computer. */
export function scrubReport(report: ErrorEvent): ErrorEvent {
  const { user: _user, server_name: _computer, request: _request, release, ...kept } = report
  return { ...(scrub(kept) as ErrorEvent), release } // Only texts change. A release looks like an e-mail address.
}

function scrub(value: unknown): unknown {
  if (typeof value === 'string')
    return TELLING.reduce((text, [telling, instead]) => text.replace(telling, instead), value)
  if (Array.isArray(value)) return value.map(scrub)
  if (value === null || typeof value !== 'object') return value
  return Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, scrub(entry)]))
}
