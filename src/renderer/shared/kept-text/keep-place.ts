import { scrollBoxOf } from '../layout/use-virtual-items'
import { editorIn, type TextEditor } from './when-editor'

/** Left out when two texts are compared: spaces, and what only the source of a table has, such as the address of a link. */
const SKIPPED = /^[ |:-]*\|[ |:-]*$|\]\([^()\s]*\)|[\s|*_`~^[\]\\]/gm
const SKIPPED_AT_START = /^[\s|*_`~^[\]\\]*/
const SKIPPED_AT_END = /[\s|*_`~^[\]\\]*$/
/** As many letters on each side are compared as both texts have in common. */
const REACHES = [64, 32, 16, 8, 4, 2]
/** So many letters in a row are in both texts by no chance. */
const RUN = 16
/** Mentions, dates and links to pages. The editor draws some of them a moment late. */
const CHIP = '.inline-chip'
const LINES = 'p, li, h1, h2, h3, h4, h5, h6, td, th, pre'

type Place = { readonly node: Node; readonly offset: number }
type Letter = { readonly node: Text; readonly offset: number }

/**
 * Call it before an editor takes the place of a text that is read, and the function that it gives right afterwards. That
 * puts the caret where the person has pressed, and keeps what is in sight at its height. Both are found by the words
 * around them, because the editor shows a table as its source.
 */
export function keepPlace(root: HTMLElement): () => void {
  const pressed = pressedPlace(root)
  const place = pressed ?? middleOf(root)
  if (!place) return () => {}
  const texts = textsIn(root)
  const letters = lettersIn(texts)
  const at = lettersBefore(texts, place)
  const { isStart, isEnd, isCell, gapBefore, gapBehind } = lineAround(place)
  const before = letterAt(texts, at - 1)
  const isBefore = !isStart && (isEnd || before?.node === place.node)
  const letter = isBefore ? before : letterAt(texts, at)
  if (!letter) return () => {}
  const top = topOf(letter)

  return () => {
    const editor = editorIn(root)
    const newTexts = textsIn(root)
    const newLetters = lettersIn(newTexts)
    const newAt = isBefore ? findLetter(letters, newLetters, at - 1, -1) : findLetter(letters, newLetters, at, 1)
    const found = letterAt(newTexts, newAt)
    if (!editor || !found) return
    if (pressed) {
      const offset = isBefore ? found.offset + 1 + gapBefore : found.offset - gapBehind
      const position =
        isEnd && !isCell
          ? endOfLine(editor, found)
          : editor.view.posAtDOM(found.node, Math.max(0, Math.min(offset, found.node.length)), isBefore ? 1 : -1)
      editor.commands.setTextSelection(position)
    }
    const box = scrollBoxOf(root)
    const align = () => {
      box.scrollTop += topOf(found) - top
    }
    align() // A press can come before the next frame.
    requestAnimationFrame(align) // By then, chips and widgets are there.
  }
}

/** The browser notes it as the start of its selection. */
function pressedPlace(root: Element): Place | null {
  const selection = getSelection()
  const node = selection?.anchorNode
  return node && root.contains(node) ? { node, offset: selection.anchorOffset } : null
}

function middleOf(root: Element): Place | null {
  const { left, width } = root.getBoundingClientRect()
  const caret = document.caretPositionFromPoint(left + width / 2, innerHeight / 2)
  return caret && { node: caret.offsetNode, offset: caret.offset }
}

function textsIn(root: Element): readonly Text[] {
  const walker = document.createTreeWalker(root.querySelector('.ProseMirror') ?? root, NodeFilter.SHOW_TEXT)
  const texts: Text[] = []
  while (walker.nextNode()) {
    const text = walker.currentNode as Text
    if (!text.parentElement?.closest(CHIP)) texts.push(text)
  }
  return texts
}

const lettersOf = (text: string) => text.replace(SKIPPED, '')
const lettersIn = (texts: readonly Text[]) => texts.map(({ data }) => lettersOf(data)).join('')

function lettersBefore(texts: readonly Text[], { node, offset }: Place): number {
  const place = document.createRange()
  place.setStart(node, offset)
  const before = texts.filter((text) => text !== node && place.comparePoint(text, 0) < 0)
  const own = texts.find((text) => text === node)?.data.slice(0, offset) ?? ''
  return lettersIn(before).length + lettersOf(own).length
}

function letterAt(texts: readonly Text[], index: number): Letter | null {
  let left = index
  for (const node of index < 0 ? [] : texts) {
    const { length } = lettersOf(node.data)
    if (left < length) {
      let offset = left
      for (const skipped of node.data.matchAll(SKIPPED)) {
        if (skipped.index > offset) break
        offset += skipped[0].length
      }
      return { node, offset }
    }
    left -= length
  }
  return null
}

function topOf({ node, offset }: Letter): number {
  const range = document.createRange()
  range.setStart(node, offset)
  range.setEnd(node, offset + 1)
  return range.getBoundingClientRect().top
}

/** Whether the place is at the start or the end of its line, and the spaces between it and the letters beside it. */
function lineAround({ node, offset }: Place) {
  const line = (node instanceof Element ? node : node.parentElement)?.closest(LINES)
  const range = document.createRange()
  range.selectNodeContents(line ?? node)
  range.setEnd(node, offset)
  const before = range.toString().split('\n').at(-1) ?? ''
  range.selectNodeContents(line ?? node)
  range.setStart(node, offset)
  const behind = range.toString()
  const isStart = lettersOf(before) === '' && lettersOf(behind) !== ''
  return {
    isStart,
    isEnd: lettersOf(behind) === '',
    isCell: line?.matches('td, th') ?? false,
    gapBefore: SKIPPED_AT_END.exec(before)?.[0].length ?? 0,
    gapBehind: isStart ? 0 : (SKIPPED_AT_START.exec(behind)?.[0].length ?? 0),
  }
}

/** Where a letter of the old text is in the new one. If it is gone, the closest one in a direction that isn't. Or -1. */
function findLetter(old: string, fresh: string, letter: number, step: 1 | -1): number {
  const found = findAround(old, fresh, letter)
  if (found !== null) return found
  const runs = new Set<string>()
  for (let start = 0; start < fresh.length; start++) runs.add(fresh.slice(start, start + RUN))
  for (let next = letter; next >= 0 && next < old.length; next += step) {
    const start = step < 0 ? Math.max(0, next - RUN + 1) : next
    if (runs.has(old.slice(start, start + RUN))) return findAround(old, fresh, next) ?? -1
  }
  return -1
}

function findAround(old: string, fresh: string, letter: number): number | null {
  for (const reach of REACHES) {
    for (const [before, behind] of [
      [reach, reach],
      [reach, 0],
      [0, reach],
    ] as const) {
      const start = Math.max(0, letter - before)
      const place = findWords(old, fresh, start, letter + behind + 1)
      if (place !== null) return place + letter - start
    }
  }
  return null
}

/** Words that come several times are told apart by how many of them stand above, or else by their distance. */
function findWords(old: string, fresh: string, start: number, end: number): number | null {
  const words = old.slice(start, end)
  const places = placesOf(words, fresh)
  const oldPlaces = placesOf(words, old)
  if (oldPlaces.length === places.length) return places[oldPlaces.indexOf(start)] ?? null
  const [closest = null] = places.sort((one, other) => Math.abs(one - start) - Math.abs(other - start))
  return closest
}

function placesOf(words: string, text: string): number[] {
  const places: number[] = []
  for (let at = text.indexOf(words); words && at >= 0; at = text.indexOf(words, at + 1)) places.push(at)
  return places
}

/** Of the editor's text. A table's source and code are one element each. */
function endOfLine(editor: TextEditor, { node, offset }: Letter): number {
  const line = node.parentElement?.closest(LINES)
  if (line && !line.matches('pre')) return editor.view.posAtDOM(line, line.childNodes.length)
  const end = node.data.indexOf('\n', offset)
  return editor.view.posAtDOM(node, end < 0 ? node.length : end)
}
