import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { Refusal } from '../../../bridge/service-answer'
import { logged } from '../edits/save-failure'

export type PartState<Data> =
  { readonly status: 'loading' | 'not-available' | 'failed' } | { readonly status: 'ready'; readonly data: Data }

type PartAnswer<Data> = { readonly status: 'ok'; readonly data: Data } | Refusal

/** The read of a section that has data of its own. After `reload`, what is shown stays until the new answer. */
export function useTaskPart<Data>(
  taskId: string,
  read: (taskId: string) => Promise<PartAnswer<Data>>,
  logName = 'tasks.part_unread',
) {
  const [state, setState] = useState<PartState<Data>>({ status: 'loading' })
  const [reads, setReads] = useState(0)
  const lastShown = useRef('')
  const onceChanged = useRef<(() => void) | undefined>(undefined)
  const ask = useEffectEvent((id: string) => read(id).catch(logged(logName)))

  // biome-ignore lint/correctness/useExhaustiveDependencies: `reads` rises to read again.
  useEffect(() => {
    let isCurrent = true
    void ask(taskId).then((answer) => {
      if (!isCurrent) return
      if (answer.status === 'ok') {
        setState({ status: 'ready', data: answer.data })
        const data = JSON.stringify(answer.data)
        if (lastShown.current && data !== lastShown.current) {
          onceChanged.current?.()
          onceChanged.current = undefined
        }
        lastShown.current = data
      } else setState({ status: answer.status === 'not-available' ? 'not-available' : 'failed' })
    })
    return () => {
      isCurrent = false
    }
  }, [taskId, reads])

  return {
    state,
    /** `then` is called once a read brings other data than was shown. */
    reload(then?: () => void) {
      onceChanged.current = then ?? onceChanged.current
      setReads((count) => count + 1)
    },
  }
}
