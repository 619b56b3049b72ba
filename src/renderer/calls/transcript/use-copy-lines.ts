import { type ClipboardEvent, type KeyboardEvent, type PointerEvent, useRef } from 'react'
import { isLetterKey } from '../../shared/is-letter-key'
import { TRANSCRIPT_COPY } from './transcript-copy'
import type { ShownLine } from './transcript-line'

/**
 * Copies all selected lines. Only the lines in view are rendered: the browser forgets where a selection began once that
 * line has been scrolled away, and would copy the last few.
 */
export function useCopyLines(lines: readonly ShownLine[]) {
  /** The line in which the selection began. */
  const beganAt = useRef<number | null>(null)

  return {
    /** A Shift+click extends the selection, which may have begun outside the transcript. */
    onPointerDown({ target, currentTarget, shiftKey, button }: PointerEvent<HTMLElement>) {
      if (!(target instanceof Element) || target.closest('button')) return // A press of a line's time selects nothing.
      if (button === 2 && getSelection()?.containsNode(target, true)) return // Its menu copies what is selected.
      if (shiftKey) {
        const anchor = getSelection()?.anchorNode
        if (anchor && !currentTarget.contains(anchor)) beganAt.current = null
        return
      }
      beganAt.current = lineIndexOf(target)
    },
    /** Control+A or Command+A selects the transcript alone, with all of its lines. */
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      const { metaKey, ctrlKey, shiftKey, altKey, currentTarget } = event
      if (!isLetterKey(event, 'a') || !(metaKey || ctrlKey) || shiftKey || altKey) return
      event.preventDefault()
      getSelection()?.selectAllChildren(currentTarget)
      beganAt.current = 0
    },
    onCopy(event: ClipboardEvent<HTMLElement>) {
      const selection = getSelection()
      const hasAll = selection?.focusNode === event.currentTarget
      const began = hasAll ? 0 : beganAt.current
      if (!selection || selection.isCollapsed || began === null) return
      const ended = hasAll ? lines.length - 1 : lineIndexOf(selection.focusNode)
      if (ended === null || lineIndexOf(selection.anchorNode) === began) return // All of it is rendered.
      const selected = lines.slice(Math.min(began, ended), Math.max(began, ended) + 1)
      event.clipboardData.setData('text/plain', selected.map(lineText).join('\n'))
      event.preventDefault()
    },
  }
}

function lineText({ row, startsTurn }: ShownLine, place: number, copied: readonly ShownLine[]): string {
  const speaker = row.speaker || (copied[place - 1]?.row.speaker && TRANSCRIPT_COPY.unknownSpeaker)
  return speaker && (startsTurn || place === 0) ? `${speaker}\n${row.text}` : row.text
}

function lineIndexOf(node: Node | null): number | null {
  const element = node instanceof Element ? node : node?.parentElement
  const index = element?.closest<HTMLElement>('[data-item-key][data-index]')?.dataset.index
  return index === undefined ? null : Number(index)
}
