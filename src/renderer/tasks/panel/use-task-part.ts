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
  const onceRead = useRef<(() => void) | undefined>(undefined)
  const ask = useEffectEvent((id: string) => read(id).catch(logged(logName)))

  // biome-ignore lint/correctness/useExhaustiveDependencies: `reads` rises to read again.
  useEffect(() => {
    let isCurrent = true
    void ask(taskId).then((answer) => {
      if (!isCurrent) return
      if (answer.status === 'ok') {
        setState({ status: 'ready', data: answer.data })
        onceRead.current?.()
        onceRead.current = undefined
      } else setState({ status: answer.status === 'not-available' ? 'not-available' : 'failed' })
    })
    return () => {
      isCurrent = false
    }
  }, [taskId, reads])

  return {
    state,
    /** `then` is called once what it brings is shown. */
    reload(then?: () => void) {
      onceRead.current = then ?? onceRead.current
      setReads((count) => count + 1)
    },
  }
}
