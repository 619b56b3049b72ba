import { useContext, useEffect, useRef, useState } from 'react'
import { withSubject } from '../../shared/navigation/late-notes'
import { beginUndoableChange } from '../../shared/undo-offers'
import { type BegunWork, beginWork } from '../../shared/unsent/begin-work'
import { useLatest } from '../../shared/use-latest'
import { useInTurn } from './use-in-turn'
import { SayFailureContext } from './use-say-if-gone'

export type RefusedText = { readonly id: number; readonly text: string; readonly message: string }

type Queue = {
  readonly text: string
  readonly refused: readonly RefusedText[]
  readonly waiting: number
}

const EMPTY: Queue = { text: '', refused: [], waiting: 0 }

/**
 * The text of a box that stays open. `submit` takes it out of the box, so that the next one can be typed at once, and
 * sends one after another. `send` answers null, or why the text was refused: it is then among `refused`. With
 * `comesBack`, it goes back into the box to be corrected, unless something has been typed since.
 */
export function useTextQueue(
  send: (text: string, begun: BegunWork) => Promise<string | null>,
  tidy: (typed: string) => string,
  { comesBack = false } = {},
) {
  const [queue, setQueue] = useState(EMPTY)
  const inTurn = useInTurn()
  const count = useRef(0)
  const latestSend = useLatest(send)
  const text = tidy(queue.text)

  // The box takes its refused texts with it, so the note names them.
  const sayFailure = useContext(SayFailureContext)
  const latest = useLatest({ refused: queue.refused, sayFailure })
  useEffect(
    () => () => {
      const told = latest.current.refused.filter(({ message }) => message !== '')
      if (told.length === 0) return
      latest.current.sayFailure?.(told.map(({ text, message }) => withSubject(message, text)).join(' '))
    },
    [latest],
  )

  function enqueue(next: string) {
    const id = ++count.current
    const begun = beginWork()
    beginUndoableChange()
    setQueue((now) => ({ ...now, waiting: now.waiting + 1 }))
    void inTurn(async () => (begun.isOver() ? null : latestSend.current(next, begun))).then((message) =>
      setQueue((now) => answered(now, message === null ? null : { id, text: next, message }, comesBack)),
    )
  }

  return {
    ...queue,
    /** Nothing is typed, under way or refused. */
    isIdle: text === '' && queue.waiting === 0 && queue.refused.length === 0,
    change: (typed: string) => setQueue((now) => ({ ...now, text: typed })),
    submit() {
      if (text === '') return
      setQueue((now) => ({ ...now, text: '' }))
      enqueue(text)
    },
    retry(refused: RefusedText) {
      setQueue((now) => ({ ...now, refused: now.refused.filter(({ id }) => id !== refused.id) }))
      enqueue(refused.text)
    },
  }
}

function answered(now: Queue, refusal: RefusedText | null, comesBack: boolean): Queue {
  const next = { ...now, waiting: now.waiting - 1 }
  if (!refusal) return next
  if (comesBack && now.text.trim() === '') return { ...next, text: refusal.text }
  return { ...next, refused: [...now.refused, refusal] }
}
