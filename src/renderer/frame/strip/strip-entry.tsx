/*
 * Makes one list item sortable and leaves the button inside it to the caller's render function.
 * Pointer presses on the item go to dnd-kit, while key presses go to the caller's handler, so
 * dnd-kit's own keyboard listener isn't attached.
 */
import { useSortable } from '@dnd-kit/sortable'
import type { KeyboardEvent, ReactNode } from 'react'
import { cx } from '../../shared/cx'

/** Spread onto the entry's button. */
export type EntryAttributes = { readonly 'aria-describedby': string; readonly 'aria-keyshortcuts': string }

type StripEntryProps = {
  id: string
  onKeyDown: (event: KeyboardEvent) => void
  children: (attributes: EntryAttributes) => ReactNode
}

export function StripEntry({ id, onKeyDown, children }: StripEntryProps) {
  // Read on each render, so a changed motion setting applies from the next one.
  const slides = !matchMedia('(prefers-reduced-motion: reduce)').matches
  const { attributes, listeners, setNodeRef, transform, transition, isDragging } = useSortable({
    id,
    // Reduced motion turns off both kinds of sliding: a null transition disables it, whereas
    // undefined keeps dnd-kit's default.
    animateLayoutChanges: () => slides,
    transition: slides ? undefined : null,
  })
  // Only the vertical offset of the transform is used. Its scale is left out, so entries of
  // unequal height aren't stretched as they trade places.
  return (
    <li
      ref={setNodeRef}
      data-dragging={isDragging || undefined}
      className={cx(
        'select-none',
        isDragging && 'relative z-10 rounded-card bg-elevated opacity-85 shadow-float **:cursor-grabbing',
      )}
      style={{ transform: transform ? `translateY(${transform.y}px)` : undefined, transition }}
      onPointerDown={(event) => listeners?.onPointerDown?.(event)}
      onKeyDown={onKeyDown}
    >
      {children({
        'aria-describedby': attributes['aria-describedby'],
        'aria-keyshortcuts': 'Alt+ArrowUp Alt+ArrowDown',
      })}
    </li>
  )
}
