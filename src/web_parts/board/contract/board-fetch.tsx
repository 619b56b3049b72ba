import { createContext, useContext } from 'react'
import { webFetch } from '../../runtime/relay/web-fetch'

export type BoardFetch = (address: string, init?: RequestInit) => Promise<Response>

const BoardFetchContext = createContext<BoardFetch>(webFetch)

/** The app refuses a board's own requests. The gallery and tests answer them here. */
export const BoardFetchProvider = BoardFetchContext.Provider

/** How everything on a board sends its requests. */
export function useBoardFetch(): BoardFetch {
  return useContext(BoardFetchContext)
}
