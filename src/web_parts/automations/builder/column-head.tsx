/*
 * Lays out one card of the builder: a tinted icon beside a second-level heading, then the
 * children. They share the card's single-column grid with the heading, so each child becomes a row
 * with the same gap, and a child that draws nothing leaves no space.
 */
import type { LucideIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { TONE_CLASS, type Tone } from '../../../renderer/shared/controls/tone-class'
import { cx } from '../../../renderer/shared/cx'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { FoundationSectionCard } from '../../kit/controls/foundation-surfaces'

type ColumnHeadProps = {
  readonly icon: LucideIcon
  readonly tone: Tone
  readonly title: string
  readonly children: ReactNode
}

/** One part of the rule, with its controls. */
export function ColumnHead({ icon, tone, title, children }: ColumnHeadProps) {
  return (
    <FoundationSectionCard className="grid grid-cols-1 gap-3 p-4">
      <div className="flex items-center gap-2.5">
        <span className={cx('grid size-7 shrink-0 place-items-center rounded-control', TONE_CLASS[tone])}>
          <StripIcon icon={icon} size={16} />
        </span>
        <h2 className="type-heading">{title}</h2>
      </div>
      {children}
    </FoundationSectionCard>
  )
}
