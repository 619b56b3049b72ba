export const MAX_SCRUB_STRING_LENGTH = 2_000
const MAX_DEPTH = 6

const KEY_BEARING_QUERY_PARAM_RE =
  /([?&#][\w.-]*(?:key|token|secret|password|signature|sig|credential|auth|code)=)[^&#\s"']+/gi
const SLACK_TOKEN_RE = /\b(?:xox[a-z]|xapp)-[\w-]+/g
const BEARER_RE = /\bBearer\s+[\w.~+/=-]+/gi
/** Also takes a token whose end was cut off. */
const JWT_RE = /\beyJ[\w-]{8,}(?:\.[\w-]+){0,2}/g
const CREDENTIAL_URL_RE = /\b[a-z][a-z\d+.-]*:\/\/[^\s/:@]*:[^\s/@]+@\S+/gi
const PG_URL_RE = /\bpostgres(?:ql)?:\/\/\S+/gi
const STRIPE_KEY_RE = /\b(?:[spr]k_(?:live|test)|whsec)_\w+/g
const SK_DASH_KEY_RE = /\bsk-[\w-]{16,}/g
const GITHUB_TOKEN_RE = /\b(?:gh[pousr]|github_pat)_\w{16,}/g
const AWS_ACCESS_KEY_RE = /\b(?:AKIA|ASIA)[A-Z\d]{16}\b/g
const GOOGLE_API_KEY_RE = /\bAIza[\w-]{30,}/g
/** Keeps the first letter, unless that is the whole name. In an address the at sign is percent-encoded. */
const EMAIL_RE = /(?<![\p{L}\d_.%+-])([\p{L}\d]?)[\p{L}\d_.%+-]+(?:@|%40)([\p{L}\d-]+(?:\.[\p{L}\d-]+)+)/gu

/** In this order: a password in an address would otherwise pass for an e-mail address. */
const REDACTIONS: readonly (readonly [RegExp, string])[] = [
  [KEY_BEARING_QUERY_PARAM_RE, '$1[redacted]'],
  [SLACK_TOKEN_RE, '[redacted-slack-token]'],
  [BEARER_RE, 'Bearer [redacted]'],
  [JWT_RE, '[redacted-jwt]'],
  [CREDENTIAL_URL_RE, '[redacted-credential-url]'],
  [PG_URL_RE, '[redacted-db-url]'],
  [STRIPE_KEY_RE, '[redacted-api-key]'],
  [SK_DASH_KEY_RE, '[redacted-api-key]'],
  [GITHUB_TOKEN_RE, '[redacted-api-key]'],
  [AWS_ACCESS_KEY_RE, '[redacted-api-key]'],
  [GOOGLE_API_KEY_RE, '[redacted-api-key]'],
  [EMAIL_RE, '$1…@$2'],
]

const DENIED_ANYWHERE = ['password', 'secret', 'authorization', 'cookie', 'credentials', 'jwt', 'api_key', 'apikey']
/** `accessToken` is a secret, `tokenCount` is not. */
const DENIED_AT_TAIL = ['token', 'tokens', 'key', 'credential', 'signature']

/** A copy of the value that is safe to log. */
export function scrubValue(value: unknown, depth = 0, visited = new Set<object>()): unknown {
  if (typeof value === 'string') return scrubString(value)
  if (typeof value !== 'object' || value === null) return value
  if (depth >= MAX_DEPTH) return '[max-depth]'
  if (visited.has(value)) return '[circular]'
  visited.add(value)

  const scrubInner = (inner: unknown) => scrubValue(inner, depth + 1, visited)
  if (Array.isArray(value)) return value.map(scrubInner)
  return Object.fromEntries(
    Object.entries(value).map(([key, inner]) => [
      scrubString(key),
      isDenylistedKey(key) ? '[redacted]' : scrubInner(inner),
    ]),
  )
}

export function scrubString(text: string): string {
  let scrubbed = text.length > MAX_SCRUB_STRING_LENGTH ? `${text.slice(0, MAX_SCRUB_STRING_LENGTH)}…[truncated]` : text
  for (const [pattern, mark] of REDACTIONS) scrubbed = scrubbed.replace(pattern, mark)
  return scrubbed
}

function isDenylistedKey(key: string): boolean {
  const snakeCase = key.replace(/(?<=[a-z\d])(?=[A-Z])|[-.\s]/g, '_').toLowerCase()
  const segments = `_${snakeCase}_`
  return (
    DENIED_ANYWHERE.some((entry) => segments.includes(`_${entry}_`)) ||
    DENIED_AT_TAIL.some((entry) => segments.endsWith(`_${entry}_`))
  )
}
