import type { Breadcrumb, ErrorEvent } from '@sentry/electron/main'

/** Breadcrumbs to keep: not network requests, and not console output. */
const KEPT_CATEGORIES = new Set(['app', 'electron', 'child-process'])

/** Patterns that identify a person or grant access, wherever they occur in a report. */
const SENSITIVE_PATTERNS: readonly (readonly [RegExp, string])[] = [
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
  return { ...(scrub(kept) as ErrorEvent), release } // Only strings change. The release would match as an e-mail address.
}

function scrub(value: unknown): unknown {
  if (typeof value === 'string')
    return SENSITIVE_PATTERNS.reduce((text, [pattern, replacement]) => text.replace(pattern, replacement), value)
  if (Array.isArray(value)) return value.map(scrub)
  if (value === null || typeof value !== 'object') return value
  return Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, scrub(entry)]))
}
