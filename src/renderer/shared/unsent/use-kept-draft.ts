import { useEffect, useRef } from 'react'
import { INBOX_HELD_ANSWER_MAX } from '../../../bridge/inbox/inbox-answers'
import { useLatest } from '../use-latest'

/**
 * Main keeps what stands in a box, so that it outlives a quit. `id` names what the text belongs to; without one, nothing is
 * kept. `putBack` gets what was left there, and puts it into an empty box only.
 */
export function useKeptDraft(id: string | null, text: string, putBack: (left: string) => void) {
  const latestPutBack = useLatest(putBack)
  /** Something has stood in this box. What main answers by then may be what was just sent. */
  const wasUsed = useRef(false)

  useEffect(() => {
    if (id === null) return
    let isOpen = true
    vemra.drafts.held(id).then((left) => {
      if (left !== '' && isOpen && !wasUsed.current) latestPutBack.current(left)
    }, failed)
    return () => {
      isOpen = false
    }
  }, [id, latestPutBack])

  useEffect(() => {
    if (text !== '') wasUsed.current = true
    if (id === null || !wasUsed.current) return // An empty box that has just appeared deletes nothing.
    vemra.drafts.hold(id, text.length > INBOX_HELD_ANSWER_MAX ? '' : text).catch(failed)
  }, [id, text])
}

const failed = (error: unknown) => console.error('drafts.not_kept', error)
