import { ArrowRight, ChevronRight } from 'lucide-react'
import type { ReactNode } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { StripIcon } from '../../../../renderer/shared/icons/strip-icon'
import { foundationButtonClassName } from '../../../kit/controls/foundation-button'
import { Link } from '../../../runtime/navigation/link'

/** The rows of a card, parted by rules. They reach to the card's edges. */
export const CARD_LIST = '-mx-4 grid grid-cols-1 divide-y divide-divider'
/** One row. The muted words in it stay readable while it is hovered. */
export const CARD_ROW = 'flex min-h-11 min-w-0 items-center gap-3 px-4 py-2'
export const CARD_LINK_ROW = cx(CARD_ROW, 'w-full text-start -outline-offset-2 hover:bg-hover')

type ActionProps = { readonly href: string; readonly children: string; readonly arrow?: boolean }

/** A card's link as a button of the kit. */
export const ActionLink = ({ href, children, arrow }: ActionProps) => (
  <Link href={href} className={foundationButtonClassName()}>
    {children}
    {arrow && <Arrow />}
  </Link>
)

/** A quiet link in a card's header or under its content. */
export const CardLink = ({ href, children, arrow }: ActionProps) => (
  <Link
    href={href}
    className="inline-flex min-h-6 shrink-0 items-center gap-1 text-secondary underline-offset-2 type-strong hover:text-primary hover:underline"
  >
    {children}
    {arrow && <Arrow />}
  </Link>
)

export const Arrow = () => <StripIcon icon={ArrowRight} size={14} className="shrink-0" />
export const Chevron = () => <StripIcon icon={ChevronRight} size={14} className="shrink-0 text-secondary" />

const SEVERITY_TONES = {
  critical: 'tone-red',
  watch: 'tone-amber',
  normal: 'tone-green',
  muted: 'tone-gray',
}
export type SeverityTone = keyof typeof SEVERITY_TONES

export const severityToneClass = (tone: SeverityTone) => SEVERITY_TONES[tone]

/** A small rounded word. `spoken` replaces it for screen readers. */
export function Badge({ tone, spoken, children }: { tone: SeverityTone; spoken?: string; children: ReactNode }) {
  return (
    <span className={cx('shrink-0 whitespace-nowrap rounded-full px-2 py-0.5 type-caption', SEVERITY_TONES[tone])}>
      {spoken === undefined ? (
        children
      ) : (
        <>
          <span aria-hidden>{children}</span>
          <span className="sr-only">{spoken}</span>
        </>
      )}
    </span>
  )
}

export const Dot = ({ className }: { readonly className: string }) => (
  <span aria-hidden className={cx('size-2 shrink-0 rounded-full', className)} />
)
