import type { Editor } from '@tiptap/core'
import { keyboardStillIn } from '../focus/restore-focus'
import { typeAhead } from '../focus/type-ahead'
import { scrollBoxOf } from '../layout/use-virtual-items'
import { keptBrief } from './kept-briefs'
import type { KeptPlace } from './kept-text-state'
import { editorIn, endOfLine, whenEditor } from './when-editor'

/** Not in a text that is read: the line under a table's header, the addresses of links in it, and the tick of a task. */
const ONLY_IN_SOURCE = /^[ |:-]*\|[ |:-]*$|\]\([^()\s]*\)|^\[x\]/gim
const LETTER = /[^\s|*_`~^@[\]\\]/g
/** Mentions, dates and links to pages count as one letter: the editor shows their words a moment late. */
const CHIP = '.inline-chip-view, .box-decoration-clone'
/** Widgets, and what stands in the place of a picture. */
const NO_TEXT = 'figure, span.italic, .document-picture'
/** So many letters are in both texts by no chance. */
const RUN = 16
const LINE = 'p, li, h1, h2, h3, h4, h5, h6, td, th, pre'

type Place = { readonly node: Node; readonly offset: number }
type Letter = Place & { readonly sign: string }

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
 * height. Both are found by the letters around them: an editor shows a table as its source, and others may have written.
 */
export function keepPlace(root: HTMLElement): () => void {
  const written = writtenIn(root)
  const pressed = written ?? pressedIn(root)
  const place = pressed ?? middleOf(root)
  const letters = lettersIn(root)
  const at = place ? countBefore(place, letters) : 0
  const [before, behind] = [letters[at - 1], letters[at]]
  const line = lineOf(place)
  // At the start of a line, the letter before it stands in another one.
  const isAhead = !written && before?.node !== place?.node && lineOf(behind) === line
  const own = isAhead ? behind : before
  if (!place || !own) return () => {}
  const shift = isAhead ? 0 : own.node === place.node ? place.offset - own.offset : 1
  const isLineEnd = written !== null || (lineOf(behind) !== line && !line?.matches('td, th'))
  const top = topOf(own)
  const oldText = textOf(letters, written !== null)
  const chosen = written ? '' : String(getSelection()).trimEnd() // To write over it.

  return () => {
    const editor = editorIn(root)
    const newLetters = lettersIn(root)
    const newText = textOf(newLetters, written !== null)
    const last = written ? lastCommon(oldText, newText, at - 1) : at - 1
    const found = newLetters[findLetter(oldText, newText, isAhead ? at : last, isAhead)]
    if (!editor || !found) return
    if (pressed) {
      const position = editor.view.posAtDOM(found.node, found.offset)
      // Within the source of a chip or a link, nobody would read the words.
      const address = isAhead ? null : /^.\]\([^()\s]*\)/.exec(found.node.nodeValue?.slice(found.offset) ?? '')
      const behindOwn = address?.[0].length ?? shift
      const from = isLineEnd ? endOfLine(editor, position) : position + behindOwn
      const { doc } = editor.state
      const isBehind = doc.textBetween(from, doc.content.size, '\ufffc', '\ufffc').startsWith(chosen)
      const isBefore = doc.textBetween(0, from, '\ufffc', '\ufffc').endsWith(chosen)
      const to = isBehind ? from + chosen.length : isBefore ? from - chosen.length : from
      editor.commands.setTextSelection({ from, to })
    }
    const box = scrollBoxOf(editor.view.dom)
    const align = () => {
      box.scrollTop += topOf(found) - top
    }
    align() // A press can come before the next frame.
    requestAnimationFrame(align) // By then, chips and widgets are there.
  }
}

function writtenIn(root: Element): Place | null {
  const editor = editorIn(root)
  return editor?.view.domAtPos(endOfLine(editor, editor.state.selection.head)) ?? null
}

/** The browser notes a press as the start of its selection. */
function pressedIn(root: Element): Place | null {
  const selection = getSelection()
  const node = selection?.anchorNode
  if (!node || !root.contains(node)) return null
  const chip = node.parentElement?.closest(CHIP)
  return chip ? { ...placeOf(chip), offset: placeOf(chip).offset + 1 } : { node, offset: selection.anchorOffset }
}

function middleOf(root: Element): Place | null {
  const { left, width } = root.getBoundingClientRect()
  const caret = document.caretPositionFromPoint(left + width / 2, innerHeight / 2)
  return caret && { node: caret.offsetNode, offset: caret.offset }
}

const lettersIn = (root: Element) => lettersOf(root.querySelector('.ProseMirror') ?? root)

function lettersOf(node: Node): readonly Letter[] {
  if (node instanceof Element) {
    if (node.matches(NO_TEXT)) return []
    // The editor shows a table's chips in words, too.
    if (!node.matches(CHIP) || node.closest('td, th')) return [...node.childNodes].flatMap(lettersOf)
    return [{ ...placeOf(node), sign: '@' }]
  }
  const text = node.nodeValue?.replace(ONLY_IN_SOURCE, (hidden) => ' '.repeat(hidden.length)) ?? ''
  return [...text.matchAll(LETTER)].map(({ 0: sign, index }) => ({ node, offset: index, sign }))
}

/** With `byLine`, the last letter of a line is a line break: what was typed behind it may begin like the next line. */
function textOf(letters: readonly Letter[], byLine: boolean): string {
  const isLast = (letter: Letter, next?: Letter) => next?.node !== letter.node && lineOf(next) !== lineOf(letter)
  return letters.map((letter, at) => (byLine && isLast(letter, letters[at + 1]) ? '\n' : letter.sign)).join('')
}

function placeOf(element: Element): Place {
  const node = element.parentNode ?? element
  return { node, offset: [...node.childNodes].indexOf(element) }
}

function countBefore({ node, offset }: Place, letters: readonly Letter[]): number {
  const range = document.createRange()
  range.setStart(node, offset)
  let [from, to] = [0, letters.length]
  while (from < to) {
    const middle = (from + to) >> 1
    const letter = letters[middle]
    if (letter && range.comparePoint(letter.node, letter.offset) < 0) from = middle + 1
    else to = middle
  }
  return from
}

function lineOf(place?: Place | null) {
  const node = place?.node
  return (node instanceof Element ? node : node?.parentElement)?.closest(LINE)
}

function topOf({ node, offset }: Place): number {
  const range = document.createRange()
  range.setStart(node, offset)
  range.setEnd(node, offset + 1)
  return range.getBoundingClientRect().top
}

/** The last letter up to this one that still follows the same letters, or -1. */
function lastCommon(old: string, fresh: string, letter: number): number {
  const runs = new Set<string>()
  for (let end = RUN; end <= fresh.length; end++) runs.add(fresh.slice(end - RUN, end))
  const isThere = (end: number) =>
    end < RUN ? fresh.startsWith(old.slice(0, end)) : runs.has(old.slice(end - RUN, end))
  let end = letter + 1
  while (!isThere(end)) end--
  return end - 1
}

/**
 * By up to 128 letters that end or begin with it, on the side of its line. If these come several times, it is where as
 * many stand above as before, or else the closest.
 */
function findLetter(old: string, fresh: string, letter: number, isFirst: boolean): number {
  if (letter < 0) return 0 // All that stood above is gone.
  for (let reach = 128; reach > 0; reach >>= 1) {
    const start = isFirst ? letter : Math.max(0, letter + 1 - reach)
    const words = old.slice(start, isFirst ? letter + reach : letter + 1)
    const [places, oldPlaces] = [placesOf(words, fresh), placesOf(words, old)]
    const same = places.length === oldPlaces.length ? places[oldPlaces.indexOf(start)] : undefined
    const [closest] = places.sort((one, other) => Math.abs(one - start) - Math.abs(other - start))
    const place = same ?? closest
    if (place !== undefined) return place + letter - start
  }
  return -1
}

function placesOf(words: string, text: string): number[] {
  const places: number[] = []
  for (let at = text.indexOf(words); words && at >= 0; at = text.indexOf(words, at + 1)) places.push(at)
  return places
}
