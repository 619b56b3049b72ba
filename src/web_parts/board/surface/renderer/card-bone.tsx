import { Skeleton } from '../../../kit/controls/skeleton'

/** Holds the place of a card while its code loads. The board announces that once for all. */
export function CardBone() {
  return <Skeleton decorative className="h-full min-h-24 rounded-card" />
}
