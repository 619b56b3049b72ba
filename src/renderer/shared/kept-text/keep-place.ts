import type { Editor } from '@tiptap/core'
import { diffArrays } from 'diff'
import { keyboardStillIn } from '../focus/restore-focus'
import { typeAhead } from '../focus/type-ahead'
import { scrollBoxOf } from '../layout/use-virtual-items'
import { keptBrief } from './kept-briefs'
import type { KeptPlace } from './kept-text-state'
import { editorIn, endOfLine, whenEditor } from './when-editor'

/** The first of so many words from the middle of the window on that the next text has, too, stays at its height. */
const WORDS_IN_SIGHT = 100
/** Also the start of a line, the "|" between two cells, and a mention or date. With the blanks behind it. */
const WORD = /(\n\|?|[|\ufffc]|[^\s|\ufffc]+)[^\S\n]*/g

type ShownWord = { readonly text: string; readonly node: Node; readonly offset: number }
/** In an editor's document. `next` is where another word can begin. */
type WrittenWord = { readonly text: string; readonly start: number; readonly end: number; readonly next: number }

/**
 * Call it when a button in the notice above an editor was pressed, after which another editor is going to take that one's
 * place. What the person types meanwhile goes on in their line, or in the old editor if `isComing` gives false.
 */
export async function writeOn(kept: KeptPlace, pressed: Element, isComing: Promise<boolean>) {
  const page = pressed.closest('[data-unsaved-brief]')?.parentElement
  const old = page && editorIn(page)
  if (!old) return
  const { dom } = old.view
  const box = scrollBoxOf(dom)
  old.setEditable(false, false) // Also after another press into it.
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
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
 * Call it before an editor takes the place of a text or of another editor, and the function that it gives right
 * afterwards. What is in the middle of the window stays at its height, and a caret or selection goes with its words.
 */
export function keepPlace(root: Element): () => void {
  const old = editorIn(root)
  const oldWords = old ? writtenWords(old) : []
  const { anchor = 0, head = 0 } = old?.state.selection ?? {}
  const oldShown = shownWords(root)
  const first = Math.max(0, Math.min(countAboveMiddle(oldShown), oldShown.length - WORDS_IN_SIGHT))
  const inSight = oldShown.slice(first, first + WORDS_IN_SIGHT).map((word) => ({ word, top: topOf(word) }))

  return () => {
    const editor = editorIn(root)
    if (!editor) return
    // At 0, a widget or the whole text is selected. The next words then stand at the start, and replace nothing.
    if (anchor > 0) {
      const follow = followWords(oldWords, editor)
      const [from, to] = [follow(anchor), follow(head)]
      // If the selected words have changed, the next letter would replace the rest of their line.
      editor.commands.setTextSelection(to - from === head - anchor ? { from, to } : Math.min(from, to))
    }
    const common = commonWords(oldShown, shownWords(root))
    const held = inSight.find(({ word }) => common.has(word))
    const word = held && common.get(held.word)
    if (!word) return
    const box = scrollBoxOf(editor.view.dom)
    const align = () => {
      if (word.node.isConnected) box.scrollTop += topOf(word) - held.top
    }
    align() // A press can come before the next frame.
    requestAnimationFrame(align) // By then, widgets and mentions are there.
  }
}

/** Finds a place of the old document in the editor, by the last word before it that is still there. */
function followWords(oldWords: readonly WrittenWord[], editor: Editor) {
  const words = writtenWords(editor)
  const common = commonWords(oldWords, words)
  return (position: number): number => {
    const before = oldWords.filter(({ start }) => start < position)
    const oldWord = before.findLast((one) => common.has(one))
    const word = oldWord ? common.get(oldWord) : words[0]
    if (!word) return position
    if (!oldWord || oldWord !== before.at(-1)) return endOfLine(editor, word.end)
    return Math.min(word.start + position - oldWord.start, word.next)
  }
}

function writtenWords({ state }: Editor): readonly WrittenWord[] {
  const words: WrittenWord[] = []
  state.doc.descendants((node, position) => {
    if (!node.isTextblock) return
    const line = `\n${node.textBetween(0, node.content.size, '', '\ufffc')}`
    for (const { 0: all, 1: text = '', index } of line.matchAll(WORD)) {
      const start = position + index
      words.push({ text, start, end: start + text.length, next: start + all.length })
    }
  })
  return words
}

function shownWords(root: Element): readonly ShownWord[] {
  const words: ShownWord[] = []
  const texts = document.createTreeWalker(editorIn(root)?.view.dom ?? root, NodeFilter.SHOW_TEXT)
  for (let node = texts.nextNode(); node; node = texts.nextNode()) {
    const found = node.nodeValue?.matchAll(/[\p{L}\p{N}]+/gu) ?? []
    for (const { 0: text, index: offset } of found) words.push({ text, node, offset })
  }
  return words
}

/** By halving: to measure every word of a long text takes many seconds. */
function countAboveMiddle(words: readonly ShownWord[]): number {
  let [from, to] = [0, words.length]
  while (from < to) {
    const middle = (from + to) >> 1
    const word = words[middle]
    if (word && topOf(word) < innerHeight / 2) from = middle + 1
    else to = middle
  }
  return from
}

function topOf({ node, offset }: ShownWord): number {
  const range = document.createRange()
  range.setStart(node, offset)
  range.setEnd(node, offset + 1)
  return range.getBoundingClientRect().top
}

/** Gives the new word for each old one that is still there. From the end, a new paragraph that is gone takes its start along. */
function commonWords<W extends { readonly text: string }>(old: readonly W[], fresh: readonly W[]): ReadonlyMap<W, W> {
  const common = new Map<W, W>()
  const [oldLeft, left] = [[...old], [...fresh]]
  const limits = { timeout: 500, oneChangePerToken: true } // Long texts with little in common would take ever longer.
  for (const { added, removed } of diffArrays(signsOf(old).reverse(), signsOf(fresh).reverse(), limits) ?? []) {
    const oldWord = added ? undefined : oldLeft.pop()
    const word = removed ? undefined : left.pop()
    if (oldWord && word) common.set(oldWord, word)
  }
  return common
}

/** A word counts together with the one before it: by itself, the same name can stand in another line, too. */
const signsOf = (words: readonly { readonly text: string }[]) =>
  words.map(({ text }, at) => (/^[\n|]/.test(text) ? text : `${words[at - 1]?.text} ${text}`))
