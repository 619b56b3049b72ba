import { type ReactNode, useId } from 'react'
import { Tooltip } from '../../../kit/overlays/tooltip'
import { TikTokSourceMark } from './tiktok-marks'

type ShopSectionProps = {
  readonly title: string
  /** Where its figures come from. */
  readonly sources: string
  /** Stands after the heading. */
  readonly beside?: ReactNode
  readonly children: ReactNode
}

/** One part of the page of a TikTok shop. */
export function ShopSection({ title, sources, beside, children }: ShopSectionProps) {
  const id = useId()
  return (
    <section aria-labelledby={id} className="border-divider border-t pt-4 first-of-type:border-t-0 first-of-type:pt-0">
      <div className="mb-3 flex min-h-7 flex-wrap items-center gap-x-3 gap-y-1">
        <p id={id} className="type-heading">
          {title}
        </p>
        {beside}
        <span className="ms-auto flex">
          <TikTokSourceMark sources={sources} />
        </span>
      </div>
      {children}
    </section>
  )
}

/** Opens its reason on hover, on focus and on a tap. */
export function ReasonChip({ reason, children }: { readonly reason: string; readonly children: ReactNode }) {
  return (
    <Tooltip label={reason} tapToOpen>
      <button
        type="button"
        className="min-h-6 cursor-default rounded-tick border border-border px-1.5 text-secondary type-caption pointer-coarse:min-h-11"
      >
        {children}
      </button>
    </Tooltip>
  )
}
