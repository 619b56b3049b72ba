import type { Editor, EditorEvents } from '@tiptap/core'
import { useEffect, useMemo, useState } from 'react'
import { AnchoredPopover } from '../../kit/overlays/anchored-popover'
import { AgentMarkPopover } from './agent-mark-popover'
import { markIdAtCaret, showAgentMarks } from './agent-marks-extension'
import { marksToEditorRanges, positionTextOf, type StoredMark } from './mark-ranges'

const UNNAMED_AGENT = 'An agent'

type Props = {
  /** It has the `AgentMarksExtension`. */
  readonly editor: Editor
  /** The text that the marks' offsets count in. */
  readonly markdown: string
  readonly marks: readonly StoredMark[]
}

/** Puts the marks into the editor, and shows the card of the one under the pointer or at the caret. */
export function AgentMarks({ editor, markdown, marks }: Props) {
  useEffect(() => {
    const place = () => showAgentMarks(editor, marksToEditorRanges(markdown, marks, positionTextOf(editor.state.doc)))
    // Kept text that is put back replaces the whole document, and the highlights with it. `setContent` sets this flag.
    const placeInNewText = ({ transaction }: EditorEvents['transaction']) => {
      if (transaction.docChanged && transaction.getMeta('preventUpdate') !== undefined) place()
    }
    if (!editor.isDestroyed) place()
    editor.on('transaction', placeInNewText)
    return () => void editor.off('transaction', placeInNewText)
  }, [editor, markdown, marks])

  const [openId, setOpenId] = useOpenMarkId(editor)
  const mark = marks.find(({ id }) => id === openId)
  // Looked up at each use, because the editor replaces the highlight's element as it likes.
  const anchorRef = useMemo(
    () => ({
      get current() {
        const highlights = editor.isDestroyed ? [] : editor.view.dom.querySelectorAll<HTMLElement>('[data-mark-id]')
        return [...highlights].find(({ dataset }) => dataset.markId === openId) ?? null
      },
    }),
    [editor, openId],
  )
  if (!mark) return null

  const agentName = marks.find((one) => one.agentId === mark.agentId && one.agentName)?.agentName ?? UNNAMED_AGENT
  const close = () => setOpenId(null)
  return (
    <AnchoredPopover
      key={mark.id}
      open
      role="presentation"
      anchorRef={anchorRef}
      onClose={close}
      onEscape={close}
      className="pointer-events-none"
    >
      <AgentMarkPopover agentName={agentName} confidence={mark.confidence} sourceRefs={mark.sourceRefs} />
    </AnchoredPopover>
  )
}

/** The pointer or the caret opens a card, whichever moved last. Typing closes it: it would cover the next line. */
function useOpenMarkId(editor: Editor) {
  const [openId, setOpenId] = useState<string | null>(null)
  useEffect(() => {
    if (editor.isDestroyed) return
    const close = () => setOpenId(null)
    const followCaret = ({ transaction }: EditorEvents['transaction']) => {
      if (transaction.docChanged) close()
      else if (transaction.selectionSet) setOpenId(markIdAtCaret(editor.state))
    }
    const followPointer = ({ target, buttons }: MouseEvent) => {
      const highlight = target instanceof Element && buttons === 0 && target.closest('[data-mark-id]')
      setOpenId(highlight ? highlight.getAttribute('data-mark-id') : null)
    }

    const listeners = new AbortController()
    const { dom } = editor.view
    dom.addEventListener('mousemove', followPointer, { signal: listeners.signal })
    dom.addEventListener('mouseleave', close, { signal: listeners.signal })
    dom.addEventListener('blur', close, { signal: listeners.signal })
    editor.on('transaction', followCaret)
    return () => {
      listeners.abort()
      editor.off('transaction', followCaret)
    }
  }, [editor])
  return [openId, setOpenId] as const
}
