import { createContext, type ReactNode, useContext, useState } from 'react'
import { type CallPrefetch, createCallPrefetch } from './create-call-prefetch'

const CallPrefetchContext = createContext<CallPrefetch | null>(null)

/** Null outside the calls area: then everything sends its own reads. */
export const useCallPrefetch = () => useContext(CallPrefetchContext)

/** Stands around the calls area, because it outlives any one call's page. */
export function CallPrefetchProvider({ children }: { children: ReactNode }) {
  const [prefetch] = useState(() => createCallPrefetch({ reads: vemra.calls }))
  return <CallPrefetchContext value={prefetch}>{children}</CallPrefetchContext>
}
