import { createContext, type ReactNode, useContext, useState } from 'react'
import { type CallPrefetch, createCallPrefetch } from './create-call-prefetch'

const CallPrefetchContext = createContext<CallPrefetch | null>(null)

/** Null outside the calls area, where each component makes its own request. */
export const useCallPrefetch = () => useContext(CallPrefetchContext)

/** Wraps the calls area, because the prefetch outlives any single call page. */
export function CallPrefetchProvider({ children }: { children: ReactNode }) {
  const [prefetch] = useState(() => createCallPrefetch({ reads: vemra.calls }))
  return <CallPrefetchContext value={prefetch}>{children}</CallPrefetchContext>
}
