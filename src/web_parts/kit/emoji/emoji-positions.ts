/**
 * Does the arithmetic of the emoji grid and finds its buttons. A position is a section and an
 * index within it, written on each button as a key such as `3-12`, so the DOM itself tells where a
 * button stands. `nextEmojiPosition` works on section lengths alone, and the focus functions look
 * for a button below the root they are given.
 */
export const EMOJI_GRID_COLUMNS = 8
export const EMOJI_GRID_COARSE_COLUMNS = 7

export const EMOJI_POSITION_ATTRIBUTE = 'data-emoji-pos'
export const EMOJI_SECTION_ATTRIBUTE = 'data-emoji-section'
/** Marks any other item that Enter in the search box may pick. */
export const PICKER_ITEM_ATTRIBUTE = 'data-picker-item'
/** Marks the element that the editor hangs the picker from. */
export const EMOJI_PICKER_ANCHOR_ATTRIBUTE = 'data-emoji-picker-anchor'

export interface EmojiPosition {
  readonly section: number
  readonly index: number
}

export const emojiPositionKey = (section: number, index: number) => `${section}-${index}`

export function emojiPositionOf(element: Element): EmojiPosition | null {
  // An element without the attribute gives an empty list, and so null.
  const [section, index] = element.getAttribute(EMOJI_POSITION_ATTRIBUTE)?.split('-').map(Number) ?? []
  return section === undefined || index === undefined ? null : { section, index }
}

export function focusEmojiAt(root: Element | null, key: string) {
  root?.querySelector<HTMLElement>(`[${EMOJI_POSITION_ATTRIBUTE}="${key}"]`)?.focus()
}

export function focusActiveEmoji(root: Element | null) {
  root?.querySelector<HTMLElement>(`[${EMOJI_POSITION_ATTRIBUTE}][tabindex="0"]`)?.focus()
}

/** Where an arrow key leads, given the number of emoji in each section. Empty sections are skipped. */
export function nextEmojiPosition(
  lengths: readonly number[],
  at: EmojiPosition,
  key: string,
  columns: number,
): EmojiPosition | null {
  const lastIndexOf = (section: number) => (lengths[section] ?? 0) - 1
  const lastRowOf = (section: number) => Math.floor(lastIndexOf(section) / columns)
  // A search that found no section gives -1, which becomes null here. An index past the end is cut
  // to the last emoji.
  const within = (section: number, index: number) =>
    section < 0 ? null : { section, index: Math.min(index, lastIndexOf(section)) }

  const next = lengths.findIndex((length, section) => section > at.section && length > 0)
  const previous = lengths.findLastIndex((length, section) => section < at.section && length > 0)
  const column = at.index % columns
  const row = Math.floor(at.index / columns)
  switch (key) {
    case 'ArrowRight':
      return at.index < lastIndexOf(at.section) ? within(at.section, at.index + 1) : within(next, 0)
    case 'ArrowLeft':
      return at.index > 0 ? within(at.section, at.index - 1) : within(previous, lastIndexOf(previous))
    case 'ArrowDown':
      // With 8 columns and 10 emoji, down from index 5 aims at 13 and lands on 9. From the last
      // row it enters the next section's first row, in the same column.
      return row < lastRowOf(at.section) ? within(at.section, at.index + columns) : within(next, column)
    case 'ArrowUp':
      return row > 0 ? within(at.section, at.index - columns) : within(previous, lastRowOf(previous) * columns + column)
    default:
      return null
  }
}
