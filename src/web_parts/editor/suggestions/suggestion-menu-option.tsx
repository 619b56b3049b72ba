/*
 * Draws one row of a suggestion menu, and the header above a section, in the classic or the
 * redesigned look. A row holds no selection of its own: the parent says which one is active, and
 * mouse moves and presses go back through `onHover` and `onPick`. `rowClassName` also dresses the
 * menu's close row, so a change to it shows there too.
 */
import {
  Heading1,
  Heading2,
  Heading3,
  List,
  ListOrdered,
  type LucideIcon,
  Minus,
  Smile,
  SquareCode,
  TextQuote,
  Type,
  Zap,
} from 'lucide-react'
import { useEffect, useRef } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { scrollToOption } from '../../../renderer/shared/layout/scroll-to-option'
import type { SuggestionRow } from './suggestion-row'

/** By the key of the slash menu's command. */
const COMMAND_ICONS: Readonly<Record<string, LucideIcon>> = {
  text: Type,
  h1: Heading1,
  h2: Heading2,
  h3: Heading3,
  bullet: List,
  ordered: ListOrdered,
  quote: TextQuote,
  code: SquareCode,
  divider: Minus,
  emoji: Smile,
  widget: Zap,
}

type OptionProps = {
  item: SuggestionRow
  id: string
  /** Its index in the menu. */
  position: number
  isActive: boolean
  redesign: boolean
  onPick: () => void
  /**
   * Fires on each mouse move over the row, so the handler should skip needless state changes, as
   * `highlight` does.
   */
  onHover: () => void
}

/**
 * `id` must be unique on the page, since the id of the reason is derived from it: a row `m-new` is
 * described by `m-new-reason`. A disabled row is marked with `aria-disabled` and not `disabled`,
 * so it still gets mouse events and can be the active row.
 */
export function SuggestionMenuOption({ item, id, position, isActive, redesign, onPick, onHover }: OptionProps) {
  const { title, subLabel, description, shortcut, variant, disabledReason } = item
  const ref = useRef<HTMLButtonElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: rows that arrive above it can push it out of view.
  useEffect(() => {
    if (isActive) scrollToOption(ref.current)
  }, [isActive, position])

  return (
    <button
      ref={ref}
      id={id}
      type="button"
      role="option"
      tabIndex={-1}
      aria-selected={isActive}
      aria-label={item.ariaLabel ?? title}
      aria-disabled={disabledReason ? true : undefined}
      aria-describedby={disabledReason && `${id}-reason`}
      data-tip={disabledReason}
      onMouseDown={(event) => {
        event.preventDefault() // The editor keeps the focus.
        // Button 0 is the main one. Other buttons and disabled rows pick nothing, though their
        // press is cancelled all the same.
        if (event.button === 0 && !disabledReason) onPick()
      }}
      onMouseMove={onHover}
      className={rowClassName({ redesign, isPath: variant === 'path', isActive })}
    >
      {item.leading ?? (variant !== 'path' && <GlyphBox item={item} redesign={redesign} />)}
      <span className="min-w-0 grow">
        <span dir="auto" data-tip-cut className="block truncate text-left">
          <span className={cx(variant === 'featured' && 'font-medium')}>{title}</span>
          {subLabel && <span className="ms-2 text-muted type-caption">{subLabel}</span>}
        </span>
        {!redesign && description && <span className="block truncate text-muted type-caption">{description}</span>}
      </span>
      {shortcut && (
        <span aria-hidden className="font-mono text-muted text-xs [font-variant-ligatures:none]">
          {shortcut}
        </span>
      )}
      {disabledReason && (
        <span id={`${id}-reason`} className="sr-only">
          {disabledReason}
        </span>
      )}
    </button>
  )
}

/**
 * The indent of a path row puts its text under the title of the row above: start padding, glyph
 * box and gap add up to 2.5 + 5 + 2 = 9.5 in the redesign and 2.5 + 7 + 2 = 11.5 in the classic
 * look.
 */
export function rowClassName({ redesign, isPath, isActive }: Record<'redesign' | 'isPath' | 'isActive', boolean>) {
  return cx(
    'relative flex w-full scroll-mt-8 scroll-mb-1 items-center gap-2 py-1 pe-2.5 text-start any-pointer-coarse:min-h-11',
    'unusable:cursor-not-allowed unusable:text-muted',
    redesign && 'rounded-control',
    isPath ? 'min-h-7 text-[0.8125rem] text-secondary' : 'min-h-8',
    isPath ? (redesign ? 'ps-9.5' : 'ps-11.5') : 'ps-2.5',
    isActive && 'bg-selected [--muted:var(--secondary)]',
  )
}

function GlyphBox({ item, redesign }: { item: SuggestionRow; redesign: boolean }) {
  // The widths 5 and 7 are part of the path indent in `rowClassName`, so change them together.
  const look = redesign ? 'size-5' : 'size-7 rounded-control border border-border font-mono text-xs'
  return (
    <span aria-hidden className={cx('grid shrink-0 place-items-center text-secondary', look)}>
      {redesign ? <SlashMenuCommandIcon item={item} /> : item.glyph}
    </span>
  )
}

function SlashMenuCommandIcon({ item }: { item: SuggestionRow }) {
  // A key without an icon falls back to the row's glyph, and the box stays empty if the row has
  // none.
  const Icon = COMMAND_ICONS[item.key]
  return Icon ? <Icon className="size-4" strokeWidth={1.75} /> : item.glyph
}

export function SuggestionMenuSectionHeader({ label, divider }: { label: string; divider: boolean }) {
  return (
    <div
      role="presentation"
      className={cx('px-2.5 pt-2 pb-1 text-muted type-label', divider && 'mt-1 border-border border-t')}
    >
      {label}
    </div>
  )
}
