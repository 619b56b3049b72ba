/** How the dialect's links look and are marked, the same in the editor and read-only. */

export const MENTION_USER_ID_ATTRIBUTE = 'data-mention-user-id'
/** Of a date or a reminder that is drawn read-only, so that a copy of it can be pasted as one. */
export const CHIP_HREF_ATTRIBUTE = 'data-chip-href'
export const PAGE_LINK_KIND_ATTRIBUTE = 'data-page-link-kind'
export const PAGE_LINK_ID_ATTRIBUTE = 'data-page-link-id'

// Inline, so that a chip wraps with its sentence and never makes its line taller. Positioned, so that a label for
// screen readers stays inside a table that scrolls.
const INLINE_CHIP = 'relative box-decoration-clone rounded-tick px-1 py-px font-medium in-[td]:whitespace-nowrap'

export const MENTION_CLASS_NAME = `${INLINE_CHIP} tone-blue`
/** Also of date and reminder chips. */
export const PAGE_LINK_CLASS_NAME = `${INLINE_CHIP} tone-gray`
/** A reminder that has passed, and a page that is gone or closed to the reader: an outline in place of the fill. */
export const INACTIVE_CHIP_CLASS = `${INLINE_CHIP} inset-ring inset-ring-border text-muted`
export const REMINDER_SPOKEN_PREFIX = 'Reminder: '
