import { FoundationButton } from '../../../kit/controls/foundation-button'
import type { SourceSpace } from '../fixed-cards-draw'

/** Lets the person choose what a card shows. Only the web app gives it. */
export type ConfigureSource = () => void

export const chooseSourceAction = (configure: ConfigureSource | undefined) =>
  configure && <FoundationButton onClick={configure}>Choose a source</FoundationButton>

export const SpaceBadge = ({ space }: { readonly space: Pick<SourceSpace, 'name'> }) => (
  <span
    data-tip-cut
    className="min-w-0 shrink-[9999] truncate rounded-full border border-border px-2 py-0.5 text-secondary type-caption"
  >
    {space.name}
  </span>
)
