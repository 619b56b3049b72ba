import type { ReactNode } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { passFocusOn } from '../../../../renderer/shared/focus/pass-focus-on'

const SWATCH_SIZES = {
  tile: 'block h-24 w-full rounded-card',
  note: 'block size-8 rounded-control',
  inline: 'inline-block size-3.5 rounded-[3px] align-[-2px]',
}

export const EYEBROW_CLASS = 'text-muted uppercase type-label'
export const ROWS_CLASS = 'divide-y divide-border'

type GroupProps = { readonly id: string; readonly heading: string; readonly children: ReactNode }

export function Group({ id, heading, children }: GroupProps) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: it holds no form controls, and isn't worth a landmark.
    <div role="group" aria-labelledby={id} className="border-border border-t pt-4">
      <h3 id={id} className={cx(EYEBROW_CLASS, 'mb-4')}>
        {heading}
      </h3>
      {children}
    </div>
  )
}

/** Its outline keeps white visible in the light theme, and black in the dark one. */
export function BrandKitSwatch({ hex, size }: { readonly hex: string; readonly size: keyof typeof SWATCH_SIZES }) {
  return (
    <span
      aria-hidden
      style={{ backgroundColor: hex }}
      className={cx('inset-ring inset-ring-primary/20 shrink-0', SWATCH_SIZES[size])}
    />
  )
}

export function ColorCode({ label, hex }: { readonly label: string; readonly hex: string }) {
  return (
    <span className="me-4 inline-block text-secondary tabular-nums">
      {label} <BrandKitSwatch hex={hex} size="inline" /> {hex}
    </span>
  )
}

type ActionRowProps = {
  readonly testId?: string
  readonly busy?: boolean
  /** Only its place is left, which stays empty. The focus is in it until it is passed on. */
  readonly hasGone?: boolean
  readonly actions: ReactNode
  readonly children: ReactNode
}

/** A list row with its text at the start and its buttons at the end. */
export function ActionRow({ testId, busy, hasGone, actions, children }: ActionRowProps) {
  return (
    <li
      ref={passFocusOn}
      data-testid={testId}
      aria-busy={busy}
      className={cx(
        'flex flex-wrap items-center gap-x-6 gap-y-2 py-3 first:pt-0 last:pb-0',
        hasGone && 'pointer-events-none opacity-0',
      )}
    >
      <div className="grid min-w-48 flex-1 grid-cols-1 gap-0.5 wrap-anywhere">{children}</div>
      <div className="flex items-center gap-2">{actions}</div>
    </li>
  )
}

/** Texts may repeat, so their place in the list is part of the key. */
export const keyed = <Item,>(items: readonly Item[]) => items.map((item, place) => ({ item, key: place }))
