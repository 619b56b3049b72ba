import { pageLinkMarkdown, pageLinkTarget } from '../../../bridge/markdown/page-links'
import {
  CHIP_HREF_ATTRIBUTE,
  MENTION_USER_ID_ATTRIBUTE,
  PAGE_LINK_ID_ATTRIBUTE,
  PAGE_LINK_KIND_ATTRIBUTE,
} from '../dialect/chip-look'

/** Holds the markdown of something that the editor has no node for. */
export const SOURCE_BLOCK_ATTRIBUTE = 'data-source-block'

const NEEDS_CARE = /<table|<input|data-vemra-src|data-chip-href|data-mention-user-id/i
const KEPT_LINK = /^(?:https?|mailto|date|remind|mention):/i
const MARKERS: Readonly<Record<string, string>> = { STRONG: '**', B: '**', EM: '*', I: '*', CODE: '`', S: '~~' }
const BLOCK_TAGS = new Set(['BR', 'P', 'DIV', 'LI'])

/**
 * Turns pasted markup into what the editor can hold. Tables, from any program, become their markdown. Ticks, chips and
 * pictures that were copied from a document's reading view stay what they are.
 */
export function preparePastedHtml(html: string): string {
  if (!NEEDS_CARE.test(html)) return html
  const page = new DOMParser().parseFromString(html, 'text/html')
  const { body } = page
  const linkOf = (href: string, text: string) => Object.assign(page.createElement('a'), { href, textContent: text })

  for (const chip of body.querySelectorAll(`[${CHIP_HREF_ATTRIBUTE}]`)) {
    chip.querySelector('.sr-only')?.remove()
    chip.replaceWith(linkOf(chip.getAttribute(CHIP_HREF_ATTRIBUTE) ?? '', `@${chip.textContent}`))
  }
  for (const mention of body.querySelectorAll(`[${MENTION_USER_ID_ATTRIBUTE}]`)) {
    mention.replaceWith(linkOf(`mention:${mention.getAttribute(MENTION_USER_ID_ATTRIBUTE)}`, mention.textContent ?? ''))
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
  return body.innerHTML
}

function tableMarkdown(table: HTMLTableElement): string | null {
  const rows = [...table.rows].map((row) => [...row.cells].map((cell) => cellMarkdown(cell).trim()))
  const width = Math.max(0, ...rows.map((row) => row.length))
  if (width * rows.length < 2) return null
  const line = (cells: readonly string[]) =>
    `| ${Array.from({ length: width }, (_, at) => cells[at] ?? '').join(' | ')} |`
  const [head = [], ...body] = rows
  return [line(head), line(Array(width).fill('---')), ...body.map(line)].join('\n')
}

function cellMarkdown(node: Node): string {
  if (node instanceof Text) return node.data.replace(/\s+/g, ' ').replace(/[\\`*<|]|(?<!\w)_|_(?!\w)/g, '\\$&')
  if (!(node instanceof HTMLElement)) return ''
  const page = pageLinkTarget(node.getAttribute(PAGE_LINK_KIND_ATTRIBUTE), node.getAttribute(PAGE_LINK_ID_ATTRIBUTE))
  if (page) return pageLinkMarkdown(page)
  const text = [...node.childNodes].map(cellMarkdown).join('')
  if (BLOCK_TAGS.has(node.tagName)) return ` ${text} `
  const href = node.getAttribute('href') ?? ''
  if (node.tagName === 'A' && KEPT_LINK.test(href)) return `[${text}](${href})`
  const marker = text.trim() === '' ? '' : (MARKERS[node.tagName] ?? '')
  return text.replace(/^(\s*)(.*?)(\s*)$/s, `$1${marker}$2${marker}$3`)
}
