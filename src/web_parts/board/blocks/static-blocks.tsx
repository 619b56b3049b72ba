import type { A2uiBoundSource } from '../contract/bound-answer'
import type { DashboardSpec } from '../spec/legacy/dashboard-spec'

type StaticBlocksProps = {
  readonly spec: DashboardSpec
  /** One for each block, in their order. */
  readonly bound: readonly A2uiBoundSource[]
  readonly wide: boolean
  readonly deepLinkedCardId?: string | null
  readonly onDeepLinkConsumed?: () => void
}

/** A page of the older form: a plain list of blocks. */
// Not built yet.
export function StaticBlocks(_props: StaticBlocksProps) {
  return null
}
