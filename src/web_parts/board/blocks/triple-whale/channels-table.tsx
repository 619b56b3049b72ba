import type { ReactNode } from 'react'
import type { AttributionModelChoice } from '../../controls/card-choices'

type ChannelsTableProps = {
  readonly title: string
  readonly data: unknown
  readonly choice: AttributionModelChoice | null
  /** Shown when the data holds no channels. */
  readonly fallback: ReactNode
}

// Not built yet.
export function A2uiTripleWhaleChannelsTable({ fallback }: ChannelsTableProps) {
  return fallback
}
