const A2UI_HEADING_CAPTION_MAX = 160
const LINE_BREAK_RE = /\r\n|\r|\n/
const HEADING_LINE = /^#{1,6}\s+\S/
const LIST_ITEM = /^(?:[-*+]|\d{1,9}[.)])\s/

/** Whether a text is only a heading, with at most one short line under it. */
export function a2uiTextIsHeading(text: string): boolean {
  const lines = text.split(LINE_BREAK_RE).filter((line) => line.trim() !== '')
  if (lines.length > 2 || lines.some(isIndentedCode)) return false
  const [heading = '', caption] = lines.map((line) => line.trim())
  if (!HEADING_LINE.test(heading)) return false
  if (caption === undefined) return true
  return caption.length <= A2UI_HEADING_CAPTION_MAX && !LIST_ITEM.test(caption) && !caption.startsWith('#')
}

function isIndentedCode(line: string): boolean {
  return /^(?: {4}|\t)/.test(line)
}
