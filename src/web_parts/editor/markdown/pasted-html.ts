import { pageLinkMarkdown, pageLinkTarget } from '../../../bridge/markdown/page-links'
import {
  CHIP_HREF_ATTRIBUTE,
  MENTION_USER_ID_ATTRIBUTE,
  PAGE_LINK_ID_ATTRIBUTE,
  PAGE_LINK_KIND_ATTRIBUTE,
} from '../dialect/chip-look'
import { pastedAttachmentImagePath } from '../pictures/paste-guard'

/** Holds the markdown of something that the editor has no node for. */
export const SOURCE_BLOCK_ATTRIBUTE = 'data-source-block'

const NEEDS_CARE = /<table|<input|<li|data-vemra-src|data-chip-href|data-mention-user-id|\/cortex\//i
const KEPT_LINK = /^(?:(?:https?|mailto|date|remind|mention):|\/cortex\/)/i
const MARKERS: Readonly<Record<string, string>> = { STRONG: '**', B: '**', EM: '*', I: '*', S: '~~' }
/** A table that is larger than this comes as its text. */
const MAX_CELLS = 100_000
/** What an item may hold, but not begin with. */
const NOT_FIRST_IN_ITEM = 'h1, h2, h3, h4, h5, h6, ul, ol, pre, blockquote, [data-vemra-widget-id]'
const BLOCK_TAGS = new Set(['BR', 'P', 'DIV', 'LI'])

/**
 * Turns pasted markup into what the editor can hold. Tables, from any program, become their markdown. Ticks, chips,
 * pictures and links to other documents that were copied from a document's reading view stay what they are.
 */
export function preparePastedHtml(html: string): string {
  if (!NEEDS_CARE.test(html)) return html
  // The browser puts the page's origin before each path that it copies.
  const markup = html.replaceAll(`"${window.location.origin}/cortex/`, '"/cortex/')
  const page = new DOMParser().parseFromString(markup, 'text/html')
  const { body } = page
  const linkOf = (href: string, text: string) => Object.assign(page.createElement('a'), { href, textContent: text })

  for (const chip of body.querySelectorAll(`[${CHIP_HREF_ATTRIBUTE}]`)) {
    chip.querySelector('.sr-only')?.remove()
    chip.replaceWith(linkOf(chip.getAttribute(CHIP_HREF_ATTRIBUTE) ?? '', `@${chip.textContent}`))
  }
  for (const mention of body.querySelectorAll(`[${MENTION_USER_ID_ATTRIBUTE}]`)) {
    mention.replaceWith(linkOf(`mention:${mention.getAttribute(MENTION_USER_ID_ATTRIBUTE)}`, mention.textContent ?? ''))
  }
  for (const button of body.querySelectorAll<HTMLElement>('button[data-vemra-href^="/cortex/"]')) {
    const link = linkOf(button.dataset.vemraHref ?? '', '')
    link.append(...button.childNodes)
    button.replaceWith(link)
  }
  for (const picture of body.querySelectorAll<HTMLImageElement>('img[data-vemra-src]')) {
    picture.setAttribute('src', picture.dataset.vemraSrc ?? '')
  }
  for (const box of body.querySelectorAll('li input[type=checkbox]')) {
    const isFollowedByBlank = /^\s/.test(box.nextSibling?.textContent ?? '')
    box.replaceWith(`[${box.hasAttribute('checked') ? 'x' : ' '}]${isFollowedByBlank ? '' : ' '}`)
  }
  for (const table of body.querySelectorAll('table')) {
    const markdown = table.querySelector('table') ? null : tableMarkdown(table)
    if (markdown === null) continue // It lays out a page, or holds a single cell.
    const source = Object.assign(page.createElement('pre'), { textContent: markdown })
    source.setAttribute(SOURCE_BLOCK_ATTRIBUTE, '')
    table.replaceWith(source)
  }
  beginItemsWithText(body)
  return body.innerHTML
}

/** An item begins with a paragraph, or its heading, list or code would leave the list. The writer drops an empty one. */
export function beginItemsWithText(page: HTMLElement): void {
  for (const list of page.querySelectorAll('ul, ol')) {
    if (!list.querySelector('p')) list.setAttribute('data-tight', 'true')
  }
  for (const item of page.querySelectorAll('li')) {
    const first = [...item.childNodes].find((node) => node instanceof Element || node.textContent?.trim())
    if (first instanceof Element && first.matches(NOT_FIRST_IN_ITEM))
      item.prepend(page.ownerDocument.createElement('p'))
  }
}

function tableMarkdown(table: HTMLTableElement): string | null {
  const rows = gridOf(table)
  const width = Math.max(0, ...rows.map((row) => row.length))
  const size = width * rows.length
  if (size < 2 || size > MAX_CELLS) return null
  const line = (cells: readonly string[]) =>
    `| ${Array.from({ length: width }, (_, at) => cells[at] ?? '').join(' | ')} |`
  const [head = [], ...body] = rows
  return [line(head), line(Array(width).fill('---')), ...body.map(line)].join('\n')
}

/** A merged cell has its text in its first place, and the others empty, so that what follows stays in its column. */
function gridOf(table: HTMLTableElement): readonly (readonly string[])[] {
  const grid: string[][] = Array.from(table.rows, () => [])
  const widest = Math.max(0, ...Array.from(table.rows, ({ cells }) => cells.length))
  let room = MAX_CELLS
  for (const [at, { cells }] of [...table.rows].entries()) {
    let column = 0
    for (const cell of cells) {
      while (grid[at]?.[column] !== undefined) column++
      const covered = grid.slice(at, at + Math.max(1, cell.rowSpan))
      const span = Math.min(Math.max(1, cell.colSpan), widest)
      room -= covered.length * span
      if (room < 0) return []
      for (const row of covered) for (let next = 0; next < span; next++) row[column + next] ??= ''
      covered[0]?.splice(column, 1, cellMarkdown(cell).trim())
      column += span
    }
  }
  return grid
}

function cellMarkdown(node: Node): string {
  if (node instanceof Text) return node.data.replace(/\s+/g, ' ').replace(/[\\`*<|]|(?<!\w)_|_(?!\w)/g, '\\$&')
  if (!(node instanceof HTMLElement)) return ''
  if (node instanceof HTMLImageElement) {
    const address = pastedAttachmentImagePath(node.dataset.vemraSrc, window.location.origin)
    return address ? `![${node.alt.replace(/[[\]|\\]/g, '\\$&')}](${inCell(address)})` : ''
  }
  const page = pageLinkTarget(node.getAttribute(PAGE_LINK_KIND_ATTRIBUTE), node.getAttribute(PAGE_LINK_ID_ATTRIBUTE))
  if (page) return pageLinkMarkdown(page)
  const code = node.tagName === 'CODE' ? (node.textContent ?? '').replace(/\s+/g, ' ').trim() : ''
  if (code && !code.includes('`')) return `\`${code.replaceAll('|', '\\|')}\`` // Nothing else is escaped in code.
  const text = [...node.childNodes].map(cellMarkdown).join('')
  if (BLOCK_TAGS.has(node.tagName)) return ` ${text} `
  const href = node.getAttribute('href') ?? ''
  if (node.tagName === 'A' && KEPT_LINK.test(href)) return `[${text}](${inCell(href)})`
  const marker = text.trim() === '' ? '' : (MARKERS[node.tagName] ?? '')
  return text.replace(/^(\s*)(.*?)(\s*)$/s, `$1${marker}$2${marker}$3`)
}

/** An address that neither ends its cell nor its link. */
const inCell = (address: string) => address.replace(/[\s|]/g, encodeURIComponent)
