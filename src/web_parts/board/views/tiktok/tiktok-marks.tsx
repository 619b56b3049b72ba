import { Tooltip } from '../../../kit/overlays/tooltip'
import { connectorIconPath } from '../../charts/presentation'
import { TIKTOK_SHOP_BADGE_API, TIKTOK_SHOP_PERFORMANCE_BADGES } from '../../data/tiktok/tiktok-shop-copy'
import { ConnectorMark } from '../marks/connector-mark'

const TIKTOK_SOURCE_MARK_NAME = 'Where these figures come from'
const TIKTOK_SHOP_API_BADGE_TITLE = 'Reported by TikTok Shop'

/** Says on hover, focus and tap where a section's figures come from. */
export function TikTokSourceMark({ sources }: { readonly sources: string }) {
  return (
    <Tooltip label={sources} tapToOpen>
      <span
        role="img"
        aria-label={TIKTOK_SOURCE_MARK_NAME}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip is for those who use the keyboard, too.
        tabIndex={0}
        className="grid size-6 shrink-0 place-items-center rounded-tick pointer-coarse:size-11"
      >
        <ConnectorMark iconPath={connectorIconPath('tiktok')} size="sm" variant="bare" />
      </span>
    </Tooltip>
  )
}

/** Stands after a figure's label: whether TikTok reports it, or it is worked out. */
export function Badge({ figure }: { readonly figure: string }) {
  const word = TIKTOK_SHOP_PERFORMANCE_BADGES.get(figure)
  if (word === undefined) return null
  if (word !== TIKTOK_SHOP_BADGE_API) {
    return <span className="ms-1.5 rounded-tick border border-border px-1 text-secondary type-caption">{word}</span>
  }
  return (
    <span data-tip={TIKTOK_SHOP_API_BADGE_TITLE} className="ms-1.5 inline-grid size-4 place-items-center align-middle">
      <ConnectorMark iconPath={connectorIconPath('tiktok')} size="xs" variant="bare" />
      <span className="sr-only"> {word}</span>
    </span>
  )
}
