import { findExternalReference, SCRIPT_BLOCK_RE } from './external-refs'

const NOTHING_PASTED_MESSAGE = 'Paste some HTML first.'
const NO_BODY_MESSAGE = 'This page has nothing to show. Paste one with content in its <body>, or that content alone.'

/** By its first tag: a fragment's script may well mention "<body>". */
const FULL_DOCUMENT_RE = /^(?:<!--.*?-->\s*)?<(?:!doctype|html|head|body)[\s>]/is
const HEAD_RE = /<head\b[^>]*>?(.*?)(?:<\/head\s*>|<body\b|$)/dis
const BODY_RE = /<body\b[^>]*>?(.*?)(?:<\/body\s*>|$)/dis
/** A script or a comment may well mention "</body>". */
const OPAQUE_RE = /<!--.*?(?:-->|$)|(?<=<(script|style)\b[^>]*>).*?(?=<\/\1\s*>|$)/gis
const STYLE_BLOCK_RE = /<style\b.*?(?:<\/style\s*>|$)/gis

type Preparation = { readonly ok: true; readonly html: string } | { readonly ok: false; readonly message: string }

/** Checks pasted HTML, and unwraps a whole page into the markup that a widget holds. */
export function preparePastedWidgetHtml(raw: string): Preparation {
  const text = raw.trim()
  if (text === '') return { ok: false, message: NOTHING_PASTED_MESSAGE }
  const message = findExternalReference(text)
  if (message !== null) return { ok: false, message }

  const html = FULL_DOCUMENT_RE.test(text) ? unwrapDocument(text) : text
  return html === '' ? { ok: false, message: NO_BODY_MESSAGE } : { ok: true, html }
}

/** The head's scripts come last, where the body that they work on exists. Empty for a page without a body. */
function unwrapDocument(page: string): string {
  const outline = page.replace(OPAQUE_RE, (text) => ' '.repeat(text.length))
  const partOf = (pattern: RegExp) => {
    const range = pattern.exec(outline)?.indices?.[1]
    return range && page.slice(...range)
  }
  const body = partOf(BODY_RE)
  if (body === undefined) return ''
  const head = partOf(HEAD_RE) ?? ''
  const pieces = [...(head.match(STYLE_BLOCK_RE) ?? []), body.trim(), ...(head.match(SCRIPT_BLOCK_RE) ?? [])]
  return pieces.filter((piece) => piece !== '').join('\n')
}
