import { badgeTone } from '../data/tables/badge-tone'
import { UNNAMED_CATEGORY } from '../series/categories/category-labels'

const BADGE_COLUMN = /(?:^|[^a-z])(?:status|state|stage|priority|severity|health)(?:$|[^a-z])/

const TONE_CLASSES = {
  green: 'text-success',
  amber: 'text-warning',
  red: 'text-destructive',
  zinc: 'text-secondary',
} as const

/** Whether a column holds a status, a priority or a health. */
export function isBadgeColumn(key: string, label = ''): boolean {
  return [key, label].some((name) => BADGE_COLUMN.test(name.replace(/([a-z])([A-Z])/g, '$1 $2').toLowerCase()))
}

/** Nothing for a word without a colour: it shows as plain text. */
export function statusChip(text: string) {
  const tone = badgeTone(text)
  if (!tone) return null
  return (
    <span
      className={`inline-flex max-w-full items-center rounded-full border border-border px-2 py-0.5 type-caption ${TONE_CLASSES[tone]}`}
    >
      <span className="truncate">{text}</span>
    </span>
  )
}

/** What a row is called that has no name. */
export function unknownLabelFor(cell: unknown, namesRows: boolean): string | null {
  const isBlank = cell === null || cell === undefined || (typeof cell === 'string' && cell.trim() === '')
  return namesRows && isBlank ? UNNAMED_CATEGORY : null
}

/** The text of a cell that names its row, as a product's title. */
export function tableLabelCell(text: string | null | undefined): string {
  return unknownLabelFor(text, true) ?? String(text).trim()
}
