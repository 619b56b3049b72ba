import type { ReactNode } from 'react'
import type { WebBoardProps } from '../../web_parts/board/surface/web-board'
import { lazyComponent } from '../shared/layout/lazy-component'

type LoadedBoardProps = Omit<WebBoardProps, 'fallback'> & {
  /** Shown in place of a draw that the board can't read. `fallback` stands in only while its code loads. */
  readonly unreadable: ReactNode
}

/** The board web part, loaded when a page first needs it. */
export const LoadedBoard = lazyComponent<LoadedBoardProps>(async () => {
  const [{ webBoard: Board }, { WebPartRoot }] = await Promise.all([
    import('../../web_parts/board/surface/web-board'),
    import('../../web_parts/kit/web-part-root'),
  ])
  return ({ content, workspaceId, unreadable }) => (
    <WebPartRoot>
      <Board content={content} workspaceId={workspaceId} fallback={unreadable} />
    </WebPartRoot>
  )
})

export const preloadBoardRenderer = LoadedBoard.preload
