// Tells an author about references that the sandbox would never load. It is a courtesy: the frame's policy is the guard.

import { collapseWhiteSpace } from '../collapse-white-space'
import type { WidgetCode } from '../cortex/cortex-widget'

const SANDBOX_EXPLAINER = 'Widgets run in a sandbox with no network access, so it would never load.'
const USE_INLINE = `. Use inline content or data: URIs instead. ${SANDBOX_EXPLAINER}`
const SNIPPET_MAX_CHARS = 80
const SNIPPET_CUT_CHARS = 77
const MAX_CODE_POINT = 0x10ffff

/** An unclosed element runs to the end of the text, as it does in a browser. */
export const SCRIPT_BLOCK_RE = /<script\b.*?(?:<\/script\s*>|$)/gis

/**
 * A `pattern` takes all that it has read, closed or not, so that no text is read twice: hostile input would otherwise
 * take quadratic time. `within` then picks the offending part out of that candidate, if there is one.
 */
type Rule = { readonly pattern: RegExp; readonly within?: RegExp; readonly message: (found: string) => string }

/** An optional quote has the blanks after it in its own group, or the two runs of blanks would backtrack. */
const OUTSIDE = String.raw`\s*(?:["']\s*)?(?:https?:)?//`
const ADDRESS_VALUE = String.raw`\s*=${OUTSIDE}[^\s"'>]*`
const QUOTED_ADDRESS = String.raw`\s*["'\x60](?:https?:|wss?:)?//[^\s"'\x60]+["'\x60]?`
const CLOSED_TAG = /^.*>$/s

const externalResource = (found: string) =>
  `External resources aren't allowed — remove the reference ${found}${USE_INLINE}`

const CSS_EXTERNAL_REF_RULES: readonly Rule[] = [
  {
    pattern: /@import\b[^;{]*/gi,
    message: (found) =>
      `CSS @import isn't allowed — remove ${found} and paste the styles inline instead. ${SANDBOX_EXPLAINER}`,
  },
  {
    pattern: new RegExp(String.raw`url\(${OUTSIDE}[^)]*\)?`, 'gi'),
    within: /^.*\)$/s,
    message: (found) => `External URLs in CSS aren't allowed — remove ${found}${USE_INLINE}`,
  },
]

const HTML_EXTERNAL_REF_RULES: readonly Rule[] = [
  {
    pattern: /<script\b[^>]*>?/gi,
    within: /^(?=.*>$).*?\bsrc\s*=.*/is,
    message: (found) =>
      `External scripts aren't allowed — remove ${found} and paste the script inline instead. ${SANDBOX_EXPLAINER}`,
  },
  {
    pattern: /<link\b[^>]*>?/gi,
    within: CLOSED_TAG,
    message: (found) =>
      `Linked stylesheets and resources aren't allowed — remove ${found} and paste the styles inside a <style> tag instead. ${SANDBOX_EXPLAINER}`,
  },
  {
    pattern: new RegExp(
      String.raw`[\s"'](?:src|srcset|poster|data|action|formaction|ping|background)${ADDRESS_VALUE}`,
      'gi',
    ),
    message: externalResource,
  },
  {
    pattern: /<(?:image|use|feimage)\b[^>]*/gi,
    within: new RegExp(`^.*?href${ADDRESS_VALUE}`, 'is'),
    message: externalResource,
  },
  {
    pattern: /<base\b[^>]*>?/gi,
    within: CLOSED_TAG,
    message: (found) => `A <base> tag isn't allowed inside a widget — remove ${found}.`,
  },
  {
    pattern: /<meta\b[^>]*>?/gi,
    within: /^(?=.*>$).*?http-equiv\s*=\s*(?:["']\s*)?refresh.*/is,
    message: (found) => `Meta refresh isn't allowed inside a widget — remove ${found}.`,
  },
  ...CSS_EXTERNAL_REF_RULES,
]

/** Only an address that is plainly loaded. One that is merely mentioned, such as the SVG namespace, is fine. */
const JS_EXTERNAL_REF_RULES: readonly Rule[] = [
  {
    pattern: new RegExp(
      String.raw`\b(?:fetch|import|importScripts|sendBeacon|WebSocket|EventSource|Worker)\s*\(${QUOTED_ADDRESS}`,
      'gi',
    ),
    message: (found) => `Network requests aren't allowed — remove ${found}. ${SANDBOX_EXPLAINER}`,
  },
  {
    pattern: new RegExp(String.raw`(?:\.src\s*=|\bimport|\bfrom)${QUOTED_ADDRESS}`, 'gi'),
    message: externalResource,
  },
]

export type WidgetViolation = { readonly buffer: keyof WidgetCode; readonly message: string }

/** At most one violation for each of the three texts, the markup's first. */
export function findWidgetExternalRefs({ html, css, js }: WidgetCode): WidgetViolation[] {
  const findings = [
    ['html', findHtmlExternalRef(html)],
    ['css', firstMatch(css, CSS_EXTERNAL_REF_RULES)],
    ['js', firstMatch(js, JS_EXTERNAL_REF_RULES)],
  ] as const
  return findings.flatMap(([buffer, message]) => (message === null ? [] : { buffer, message }))
}

/** For pasted markup, whose scripts become the widget's script and must pass its rules too. */
export function findExternalReference(text: string): string | null {
  const scripts = text.match(SCRIPT_BLOCK_RE) ?? []
  return findHtmlExternalRef(text) ?? firstMatch(scripts.join('\n'), JS_EXTERNAL_REF_RULES)
}

function findHtmlExternalRef(html: string): string | null {
  return firstMatch(decodeEntitiesForScan(html), HTML_EXTERNAL_REF_RULES)
}

function firstMatch(text: string, rules: readonly Rule[]): string | null {
  for (const { pattern, within, message } of rules) {
    for (const [candidate] of text.matchAll(pattern)) {
      const found = within ? within.exec(candidate)?.[0] : candidate
      if (found) return message(snippet(found))
    }
  }
  return null
}

/** Twice, to find a reference that hides behind one "&amp;". */
function decodeEntitiesForScan(html: string): string {
  return decodeEntities(decodeEntities(html))
}

function decodeEntities(html: string): string {
  const character = (code: number) => (code > MAX_CODE_POINT ? '\uFFFD' : String.fromCodePoint(code))
  return html
    .replace(/&#x([0-9a-f]+);/gi, (_, digits) => character(Number.parseInt(digits, 16)))
    .replace(/&#(\d+);/g, (_, digits) => character(Number(digits)))
    .replace(/&sol;/gi, '/')
    .replace(/&colon;/gi, ':')
    .replace(/&amp;/gi, '&')
}

function snippet(match: string): string {
  const line = collapseWhiteSpace(match)
  return line.length > SNIPPET_MAX_CHARS ? `${line.slice(0, SNIPPET_CUT_CHARS)}…` : line
}
