import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { useWindowReturn } from '../../../renderer/shared/reads/use-window-return'
import { useToast } from '../../kit/overlays/toasts'
import { useAsync } from '../../runtime/query/use-async'

/**
 * A read whose answer can be edited locally. `current` takes a read's answer only if there was no edit since that read
 * began, so an older list never comes back. A read that fails while something is shown is announced once.
 */
export function useStampedRead<Data>(read: () => Promise<Data>, empty: Data, refreshFailedMessage: string) {
  const edits = useRef(0)
  const isQuiet = useRef(false)
  const [current, setCurrent] = useState(empty)
  const { showToast } = useToast()
  const { data, isLoading, error, refetch } = useAsync(async () => ({ stamp: edits.current, answer: await read() }))
  const hasServerPayload = data !== null

  useLayoutEffect(() => {
    if (data?.stamp === edits.current) setCurrent(data.answer)
  }, [data])
  useEffect(() => {
    if (error && hasServerPayload && !isQuiet.current) showToast({ message: refreshFailedMessage, tone: 'error' })
  }, [error, hasServerPayload, refreshFailedMessage, showToast])

  function edit(change: (data: Data) => Data) {
    edits.current += 1
    setCurrent(change)
  }

  function readAgain({ quietly }: { quietly: boolean }) {
    isQuiet.current = quietly
    return refetch()
  }

  useWindowReturn(() => void readAgain({ quietly: true }))

  return {
    current,
    edit,
    error,
    hasServerPayload,
    /** The newest answer, without the local edits. */
    answer: data?.answer ?? empty,
    isLoading: isLoading && !hasServerPayload,
    isRefreshing: isLoading && hasServerPayload,
    refetch: () => readAgain({ quietly: false }),
    /** Its failure isn't announced: for after a failed write, which has a message of its own. */
    refetchQuietly: () => readAgain({ quietly: true }),
  }
}
