import { createContext, type ReactNode, useContext } from 'react'
import { Skeleton } from '../../../kit/controls/skeleton'
import { ChatCard } from '../../charts/card/chat-card'
import { DataNote } from '../../views/data-note'

/** "cut" when filling a board stopped before this card got its data. */
export type BlockFill = 'filling' | 'cut' | 'done'

const BlockFillContext = createContext<BlockFill>('done')

/** For whoever shows a board while its data still arrives. Elsewhere all of it is there. */
export const BlockFillProvider = BlockFillContext.Provider

export function useBlockFill(): BlockFill {
  return useContext(BlockFillContext)
}

export const A2UI_BLOCK_FILL_COPY = { cut: 'This card wasn’t filled. Ask for the board again to fill it.' } as const

/** Holds the place of a card whose data is on its way. */
export function A2uiBlockOutline({ title }: { readonly title?: string | undefined }) {
  return (
    <ChatCard>
      <div className="grid gap-2 p-4">
        {title && <p className="text-muted type-heading">{title}</p>}
        <Skeleton ariaLabel={title ? `Loading ${title}` : 'Loading'} className="h-16" />
      </div>
    </ChatCard>
  )
}

type A2uiAwaitingFillProps = {
  readonly waiting: boolean
  readonly title?: string | undefined
  readonly children: ReactNode
}

/** Shows a card once its data is there. */
export function A2uiAwaitingFill({ waiting, title, children }: A2uiAwaitingFillProps) {
  const fill = useBlockFill()
  if (!waiting || fill === 'done') return children
  return fill === 'filling' ? (
    <A2uiBlockOutline title={title} />
  ) : (
    <DataNote title={title} message={A2UI_BLOCK_FILL_COPY.cut} />
  )
}
