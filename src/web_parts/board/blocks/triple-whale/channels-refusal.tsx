import { ChatCard } from '../../charts/card/chat-card'
import type { AttributionModelChoice } from '../../controls/card-choices'
import { tripleWhaleRefusalFollowsModel } from './channel-figures'
import { TitleRow } from './channels-table'

type ChannelsRefusalProps = {
  readonly title: string
  readonly message: string
  /** For a board whose attribution model the entry follows. */
  readonly choice: AttributionModelChoice | null
}

/** Says why there are no channels. The picker is there only when another model could help. */
export function A2uiTripleWhaleChannelsRefusal({ title, message, choice }: ChannelsRefusalProps) {
  return (
    <ChatCard tone="amber">
      <div className="p-4">
        <TitleRow title={title} choice={tripleWhaleRefusalFollowsModel(message) ? choice : null} />
        <p className="mt-2 text-muted">{message}</p>
      </div>
    </ChatCard>
  )
}
