import type { ReactNode } from 'react'
import type { WebBoardProps } from '../../web_parts/board/surface/web-board'
import { lazyComponent } from '../shared/layout/lazy-component'

type LoadedBoardProps = Omit<WebBoardProps, 'fallback'> & {
  /** Shown in place of a draw that the board can't read. `fallback` stands in only while its code loads. */
  readonly unreadable: ReactNode
}

/** The board web part, loaded when a page first needs it. */
export const LoadedBoard = lazyComponent<LoadedBoardProps>(async () => {
  const { webBoard: Board } = await import('../../web_parts/board/surface/web-board')
  return ({ content, workspaceId, unreadable }) => (
    <Board content={content} workspaceId={workspaceId} fallback={unreadable} />
  )
})

export const preloadBoardRenderer = LoadedBoard.preload
