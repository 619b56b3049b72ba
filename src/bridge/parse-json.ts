/** Undefined for a text that is missing or isn't JSON. The parser's own error would quote the text. */
export function parseJson(text: string | null | undefined): unknown {
  try {
    return JSON.parse(text ?? '')
  } catch {
    return undefined
  }
}
