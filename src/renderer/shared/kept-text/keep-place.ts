import type { Editor } from '@tiptap/core'
import type { Node as ProseMirrorNode } from '@tiptap/pm/model'
import { keyboardStillIn } from '../focus/restore-focus'
import { typeAhead } from '../focus/type-ahead'
import { scrollBoxOf } from '../layout/use-virtual-items'
import { keptBrief } from './kept-briefs'
import type { KeptPlace } from './kept-text-state'
import { editorIn, whenEditor } from './when-editor'

/** Stands at both ends of each line in the texts that are compared. Between two cells is a "|". */
const LINE = '\u2029'
const LINES = 'p, li, h1, h2, h3, h4, h5, h6, pre, :is(td, th):first-child'
/** Widgets, and what stands in the place of a picture. */
const NO_TEXT = 'figure, [data-figure], span.italic, img'
/** A letter or the start of a line or cell, with what only an editor shows there: a task's tick, or a link's address. */
const LETTER = /\u2029(?!\s*\u2029)(?:\| ?|\[[ x]\] )?|\| ?|[^\s|*_`~^[\]\\](?:\](?:\([^()\s]*\))?)?/g
/** In a table's source: the line under its header, and the ends of its rows. Definitions of links have a source, too. */
const NOT_READ = /^(?:[ |:-]*--[ |:-]*|\[[^\]]+\]: .*)$|\| *$/gm
const CHIP_IN_SOURCE = /\[[^\]\n]*(?=\]\((?:mention|date|remind|page):)/g
/** So many letters are in both texts by no chance. */
const RUN = 16

/**
 * Call it when another editor is going to take the place of the one that somebody writes in. What they type meanwhile
 * goes on at the end of their line, or in the old editor if `isComing` gives false.
 */
export async function writeOn(kept: KeptPlace, isComing: Promise<boolean>) {
  const focused = document.activeElement
  const box = focused?.matches('.ProseMirror') ? scrollBoxOf(focused) : null
  const old = box && editorIn(box)
  if (!old) return
  const { dom } = old.view
  old.setEditable(false, false) // Also after another press into it.
  dom.blur()
  typeAhead(undefined, dom)
  const isOther = await isComing
  if (!isOther) old.setEditable(true, false)
  const returnToPlace = keepPlace(box)
  function goOn({ view }: Editor) {
    // The person has left, is in another field, or in the new editor already.
    if (!keptBrief(kept).open || !keyboardStillIn()) return
    if (isOther) returnToPlace()
    view.focus()
  }
  whenEditor(box, goOn, isOther ? dom : undefined)
}

/**
 * Call it before an editor takes the place of a text, and the function that it gives right afterwards. That puts the
 * caret where the person has pressed, or at the end of the line in which they wrote, and keeps what is in sight at its
 * height. Both are found by the letters before them: an editor shows a table as its source, and others may have written.
 */
export function keepPlace(root: HTMLElement): () => void {
  const old = editorIn(root)
  const selection = getSelection()
  const range = selection?.rangeCount ? selection.getRangeAt(0) : null
  const pressed = range && root.contains(range.startContainer) ? range : null
  const { before, top } = old ? writtenBefore(old) : readBefore(root, pressed)
  const chosen = String(pressed ?? '').trimEnd() // To write over it.

  return () => {
    const editor = editorIn(root)
    if (!editor) return
    const text = textOf(editor)
    const position = positionBehind(before, text, old !== null)
    const to = text.startsWith(chosen, position) ? position + chosen.length : position
    if (old || pressed) editor.commands.setTextSelection(old ? endOfLine(text, position) : { from: position, to })
    const box = scrollBoxOf(editor.view.dom)
    const align = () => {
      if (top !== null && !editor.isDestroyed) box.scrollTop += topOfLine(editor, text, position) - top
    }
    align() // A press can come before the next frame.
    requestAnimationFrame(align) // By then, chips and widgets are there.
  }
}

function writtenBefore(editor: Editor) {
  const text = textOf(editor)
  const before = text.slice(0, endOfLine(text, editor.state.selection.head))
  return { before: before.trimEnd(), top: topOfLine(editor, before, before.length) }
}

/** A row of a table's source or of code is a line, too. */
const endOfLine = (text: string, position: number) => position + text.slice(position).search(/[\n\u2029]|$/)

const topOfLine = ({ view }: Editor, text: string, position: number) =>
  view.coordsAtPos(text.lastIndexOf(LINE, position - 1) + 1).top

/** The browser notes a press as its selection. Without one, it is the line in the middle of the window. */
function readBefore(root: Element, pressed: Range | null) {
  const range = document.createRange()
  range.selectNodeContents(root)
  if (pressed) range.setEnd(pressed.startContainer, pressed.startOffset)
  const lines = [...root.querySelectorAll(LINES)].filter((line) => line.textContent && !line.closest(NO_TEXT))
  const isAbove = (line: Element) =>
    pressed ? range.isPointInRange(line, 0) : line.getBoundingClientRect().top < innerHeight / 2
  const line = lines.findLast(isAbove) ?? lines[0]
  if (!pressed) range.setEnd(line ?? root, 0)

  const copy = range.cloneContents()
  for (const element of copy.querySelectorAll(NO_TEXT)) element.remove()
  for (const chip of copy.querySelectorAll('.box-decoration-clone')) chip.textContent = '@'
  for (const start of copy.querySelectorAll(LINES)) start.prepend(LINE)
  for (const cell of copy.querySelectorAll('td + td, th + th')) cell.prepend('|')
  for (const lineBreak of copy.querySelectorAll('br')) lineBreak.replaceWith('\r') // A "\n" follows it.
  const before = (copy.textContent ?? '').replace(/\u2029\s+/g, LINE).replace(/\r\n?/g, '\n')
  range.selectNodeContents(line ?? root)
  const node = pressed?.startContainer
  const isOnPicture = (node instanceof Element ? node : node?.parentElement)?.closest(NO_TEXT)
  return { before: isOnPicture ? before.trimEnd() : before, top: line ? range.getBoundingClientRect().top : null }
}

/** Each letter stands at its position. Names, dates and page links are an "@". */
const textOf = ({ state }: Editor) => state.doc.children.map(textOfNode).join('')

function textOfNode(node: ProseMirrorNode): string {
  if (node.type.name === 'sourceBlock') {
    const source = `\n${node.textContent}\n`.replace(NOT_READ, (hidden) => ' '.repeat(hidden.length))
    return source.replaceAll('\n', LINE).replace(CHIP_IN_SOURCE, (name) => '@'.padStart(name.length))
  }
  if (node.isText) return node.text ?? ''
  if (node.type.name === 'hardBreak') return '\n'
  if (node.isLeaf) return node.isInline && node.type.name !== 'image' ? '@' : ' '
  const edge = node.isTextblock ? LINE : ' '
  return edge + node.children.map(textOfNode).join('') + edge
}

/**
 * Behind the longest run of letters that both texts have before the place, or before the last letter that is left. A line
 * that somebody wrote can be gone, and must not be taken for the one below it.
 */
function positionBehind(before: string, text: string, isWritten: boolean): number {
  const fewest = isWritten ? RUN : 1
  const letters = text.match(LETTER) ?? []
  const [old, fresh] = [joined(before.match(LETTER) ?? []), joined(letters)]
  let end = old.length
  while (!fresh.includes(old.slice(end - fewest, end)) || (isWritten && old[end - 1] === LINE)) end--
  let run = old.slice(end - fewest, end)
  for (let more = 1_024; more >= 1; more /= 2) {
    const longer = old.slice(Math.max(0, end - run.length - more), end)
    if (fresh.includes(longer)) run = longer
  }
  const above = fresh.lastIndexOf(run, end - run.length)
  const count = Math.max(1, (above < 0 ? fresh.indexOf(run) : above) + run.length - RUN)
  const position = [...letters.slice(0, count), ...text.split(LETTER).slice(0, count)].join('').length
  const blanks = before.split(LETTER).at(-1) ?? ''
  return text.startsWith(blanks, position) ? position + blanks.length : position
}

/** The same start for both texts, and the sign of each letter. */
const joined = (letters: readonly string[]) => LINE.repeat(RUN) + letters.map(([sign]) => sign).join('')
