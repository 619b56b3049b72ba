import type { ReactNode } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import {
  ChatCardCornerProvider,
  ChatCardFlatProvider,
  ChatCardFooterProvider,
  useChatCardCorner,
  useChatCardFlat,
  useChatCardFooter,
  useChatCardWide,
} from '../../contract/card-surroundings'

/** The width of a chat bubble. */
const NARROW_CARD_CAP = 'max-w-105'

const FRAME_CLASS = {
  neutral: 'border-border bg-surface',
  amber: 'border-warning tone-amber text-primary [--muted:var(--secondary)]',
} as const

interface ChatCardProps {
  readonly children: ReactNode
  readonly tone?: keyof typeof FRAME_CLASS
  /** Dims the whole card. */
  readonly inactive?: boolean
  /** Its tooltip. */
  readonly title?: string | undefined
}

/** The frame of every card on a board. Its width, corner, footer and flatness come from what is around it. */
export function ChatCard({ children, tone = 'neutral', inactive, title }: ChatCardProps) {
  const isWide = useChatCardWide()
  const isFlat = useChatCardFlat()
  const corner = useChatCardCorner()
  const footer = useChatCardFooter()
  return (
    <div
      data-tip={title}
      data-flat={isFlat || undefined}
      className={cx(
        'relative w-full min-w-0 type-body',
        !isWide && NARROW_CARD_CAP,
        isFlat ? '*:p-0!' : cx('overflow-clip rounded-card border shadow-card', FRAME_CLASS[tone]),
        inactive && 'opacity-60 [--muted:var(--primary)] [--secondary:var(--primary)]', // Its text stays legible.
        corner && 'pr-11',
      )}
    >
      {/* What the card has taken isn't there for the cards inside it. */}
      <ChatCardFlatProvider value={false}>
        <ChatCardCornerProvider value={null}>
          <ChatCardFooterProvider value={null}>
            {corner && <div className="absolute top-1.5 right-2 z-10">{corner}</div>}
            {children}
            {footer}
          </ChatCardFooterProvider>
        </ChatCardCornerProvider>
      </ChatCardFlatProvider>
    </div>
  )
}
