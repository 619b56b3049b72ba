/*
 * Shows a grade in a small tinted square, and a muted dash when there is none.
 */
import { TONE_CLASS, type Tone } from '../../shared/controls/tone-class'
import { cx } from '../../shared/cx'
import { DASH } from './call-analyzer-copy'

/**
 * Looked up by the first letter in upper case: "b+" becomes B and gets leaf. A letter that isn't
 * listed, or an empty grade, falls back to gray.
 */
const GRADE_TONE: Readonly<Record<string, Tone>> = { A: 'green', B: 'leaf', C: 'amber', D: 'terra', E: 'red', F: 'red' }

type GradeSquareProps = { readonly grade: string | null; readonly small?: boolean }

/** A scorecard's grade, in the colour of its letter. */
export function GradeSquare({ grade, small = false }: GradeSquareProps) {
  return (
    <span
      className={cx(
        'inline-grid shrink-0 place-items-center rounded-tick px-0.5 inset-ring inset-ring-current/20 type-caption',
        small ? 'h-4.5 min-w-4.5' : 'h-6 min-w-6',
        grade === null ? 'text-muted' : TONE_CLASS[GRADE_TONE[grade.charAt(0).toUpperCase()] ?? 'gray'],
      )}
    >
      {grade ?? DASH}
    </span>
  )
}
