import type { ClipboardEvent, KeyboardEvent } from 'react'
import { isLetterKey } from '../../shared/is-letter-key'
import { TRANSCRIPT_COPY } from './transcript-copy'
import type { ShownLine } from './transcript-line'

/** Copies all selected lines if some aren't rendered. Otherwise the browser copies exactly the selected part. */
export function useCopyLines(lines: readonly ShownLine[]) {
  return {
    /** Control+A or Command+A selects the transcript alone, with all of its lines. */
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      const { metaKey, ctrlKey, shiftKey, altKey, currentTarget } = event
      if (!isLetterKey(event, 'a') || !(metaKey || ctrlKey) || shiftKey || altKey) return
      event.preventDefault()
      getSelection()?.selectAllChildren(currentTarget)
    },
    onCopy(event: ClipboardEvent<HTMLElement>) {
      const { currentTarget, clipboardData } = event
      const selection = getSelection()
      if (!selection || selection.isCollapsed) return
      const range = selection.getRangeAt(0)
      if (!currentTarget.contains(range.commonAncestorContainer)) return // The browser copies what is outside, too.
      const first = lineIndexOf(range.startContainer)
      const last = lineIndexOf(range.endContainer)
      const selected = lines.slice(first ?? 0, (last ?? lines.length) + 1)
      const isRendered = (index: number) => currentTarget.querySelector(`[data-index="${index}"]`) !== null
      if (first !== null && last !== null && selected.every((_, place) => isRendered(first + place))) return
      clipboardData.setData('text/plain', selected.map(lineText).join('\n'))
      event.preventDefault()
    },
  }
}

function lineText({ row, startsTurn }: ShownLine, place: number, copied: readonly ShownLine[]): string {
  const speaker = row.speaker || (copied[place - 1]?.row.speaker && TRANSCRIPT_COPY.unknownSpeaker)
  return speaker && (startsTurn || place === 0) ? `${speaker}\n${row.text}` : row.text
}

/** Null outside the lines, where Control+A begins and ends. */
function lineIndexOf(node: Node): number | null {
  const element = node instanceof Element ? node : node.parentElement
  const index = element?.closest<HTMLElement>('[data-item-key][data-index]')?.dataset.index
  return index === undefined ? null : Number(index)
}
