import { ChatCard } from '../charts/card/chat-card'
import { useShopifyCroPresentation } from '../contract/card-surroundings'

const ANALYTICS_NOT_ALLOWED = 'Shopify: this store has not allowed Vemra to read its analytics.'

type DataNoteProps = { readonly title?: string | undefined; readonly message: string }

/** Stands in for data that can't be shown, and says why. */
export function DataNote({ title, message }: DataNoteProps) {
  const isShort = useShopifyCroPresentation() && message.startsWith(ANALYTICS_NOT_ALLOWED)
  return (
    <ChatCard tone="amber">
      <div className="@container">
        {/* Between the figures of a section, there is room for a word in small type. */}
        <div className="wrap-anywhere grid grid-cols-1 gap-1 p-4 @max-[7rem]:px-1.5 @max-[7rem]:py-2 @max-[7rem]:type-caption">
          {title && <p className="type-strong @max-[7rem]:type-caption">{title}</p>}
          {isShort ? (
            <p className="text-secondary" data-tip={message}>
              <span aria-hidden>Analytics not allowed</span>
              <span className="sr-only">{message}</span>
            </p>
          ) : (
            <p className="text-secondary">{message}</p>
          )}
        </div>
      </div>
    </ChatCard>
  )
}
