/*
 * Draws the cards of the creative board: one that folds under its title and one that stays open,
 * with the small marks that sit in their headings. A folding card holds its own open state, so its
 * parent sets no more than the first value. While it is closed, the heading shows the `peek`
 * figure and the children are not rendered at all; opening swaps the two. Both cards share one
 * frame class, so a change to the frame reaches both.
 */
import { type ReactNode, useId, useState } from 'react'
import { cx } from '../../../../../renderer/shared/cx'
import { CallIcon } from '../../../../../renderer/shared/icons/call-icon'
import { connectorIconPath } from '../../../charts/presentation'
import { ConnectorMark } from '../../../views/marks/connector-mark'
import { TALVRENN_BOARD_SOURCE_LABEL } from '../copy'

type FoldCardProps = {
  readonly title: string
  /** The one figure that the closed card shows. */
  readonly peek: ReactNode
  /**
   * The explicit `undefined` lets a section hand on its own optional prop as it is.
   */
  readonly defaultOpen?: boolean | undefined
  readonly children: ReactNode
}

/** A card that opens under its title. Its content is there only while it is open. */
export function FoldCard({ title, peek, defaultOpen = false, children }: FoldCardProps) {
  // `defaultOpen` is read on the first render alone; a later change of the prop neither opens nor
  // closes a mounted card.
  const [isOpen, setOpen] = useState(defaultOpen)
  // Ties the button to the body through `aria-controls`. The body's `div` stays in the page while
  // the card is closed, so the id has an element to point to.
  const bodyId = useId()
  return (
    <section data-open={isOpen} className={CARD_CLASS}>
      <h3>
        <button
          type="button"
          aria-expanded={isOpen}
          aria-controls={bodyId}
          onClick={() => setOpen(!isOpen)}
          className="flex min-h-11 w-full items-center gap-2 rounded-card px-4 text-left -outline-offset-2 type-heading hover:bg-hover hover:[--muted:var(--secondary)]"
        >
          <span data-tip-cut className="max-w-[70%] shrink-0 truncate">
            {title}
          </span>
          <SourceMark />
          <span className="ml-auto min-w-0 truncate text-muted tabular-nums type-body">{!isOpen && peek}</span>
          <Chevron isOpen={isOpen} />
        </button>
      </h3>
      <div id={bodyId} hidden={!isOpen}>
        {isOpen && <div className="px-4 pt-1 pb-4">{children}</div>}
      </div>
    </section>
  )
}

const CARD_CLASS = 'min-w-0 rounded-card border border-border bg-surface shadow-card'

type OpenCardProps = { readonly title: string; readonly mark: ReactNode; readonly children: ReactNode }

/** A card beside them that is always open. */
export function OpenCard({ title, mark, children }: OpenCardProps) {
  return (
    <section className={cx(CARD_CLASS, 'px-4 pb-4')}>
      <h3 className="flex min-h-11 items-center gap-2 type-heading">
        {title}
        {mark}
      </h3>
      {children}
    </section>
  )
}

export function SourceMark() {
  return <MetaMark tip={TALVRENN_BOARD_SOURCE_LABEL} />
}

/**
 * Without a tip, or with an empty one, the `name` prop is left out rather than passed as
 * undefined.
 */
export function MetaMark({ tip }: { readonly tip?: string }) {
  return <ConnectorMark iconPath={connectorIconPath('meta_ads')} size="sm" variant="bare" {...(tip && { name: tip })} />
}

export function Chevron({ isOpen }: { readonly isOpen: boolean }) {
  return (
    <CallIcon
      name="chevronDown"
      className={cx('size-4 shrink-0 text-muted transition-transform duration-80', isOpen && 'rotate-180')}
    />
  )
}
