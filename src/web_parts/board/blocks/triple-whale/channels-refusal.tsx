import type { AttributionModelChoice } from '../../controls/card-choices'
import { DataNote } from '../../views/data-note'

type ChannelsRefusalProps = {
  readonly title: string
  readonly message: string
  /** `null` when no other model would help. */
  readonly choice: AttributionModelChoice | null
}

// Not built yet: the picker of the attribution model.
export function A2uiTripleWhaleChannelsRefusal({ title, message }: ChannelsRefusalProps) {
  return <DataNote title={title} message={message} />
}

/** Whether another attribution model could turn this refusal into figures. */
// Not built yet.
export function tripleWhaleRefusalFollowsModel(_error: string): boolean {
  return false
}
