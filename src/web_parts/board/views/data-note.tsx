import { ChatCard } from '../charts/card/chat-card'
import { useShopifyCroPresentation } from '../contract/card-surroundings'

const ANALYTICS_NOT_ALLOWED = 'Shopify: this store has not allowed Vemra to read its analytics.'

type DataNoteProps = { readonly title?: string | undefined; readonly message: string }

/** Stands in for data that can't be shown, and says why. */
export function DataNote({ title, message }: DataNoteProps) {
  const isShort = useShopifyCroPresentation() && message.startsWith(ANALYTICS_NOT_ALLOWED)
  return (
    <ChatCard tone="amber">
      <div className="wrap-anywhere grid grid-cols-1 gap-1 p-4">
        {title && <p className="type-strong">{title}</p>}
        {isShort ? (
          <p className="text-secondary" data-tip={message}>
            <span aria-hidden>Analytics not allowed</span>
            <span className="sr-only">{message}</span>
          </p>
        ) : (
          <p className="text-secondary">{message}</p>
        )}
      </div>
    </ChatCard>
  )
}
