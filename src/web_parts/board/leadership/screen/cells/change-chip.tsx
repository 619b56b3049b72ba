/*
 * Draws two small read-only texts for a board figure: how it changed, and its value. Both take
 * finished wording from the view and look up only a colour class by tone, so a tone added to the
 * view types needs an entry in the matching table here before the code compiles.
 */
import { cx } from '../../../../../renderer/shared/cx'
import type { BoardChange, BoardFigure } from '../../view/board-figures'

const CHIP_TONES: Readonly<Record<BoardChange['tone'], string>> = {
  none: 'text-secondary',
  good: 'text-success',
  bad: 'text-destructive',
}

export function chipToneClass(tone: BoardChange['tone']): string {
  return CHIP_TONES[tone]
}

const CHIP_CLASS = 'inline-block min-w-17 whitespace-nowrap text-right tabular-nums type-caption'

type LeadershipChangeChipProps = { readonly change: BoardChange | null; readonly className?: string }

/** How a figure changed. Without a change it keeps its room, so that the figures beside it stay in line. */
export function LeadershipChangeChip({ change, className }: LeadershipChangeChipProps) {
  // The empty span still gets `min-w-17` from the shared class, but no `data-tone` or `data-tip`.
  if (!change) return <span className={cx(CHIP_CLASS, className)} />
  return (
    <span
      data-tone={change.tone}
      data-tip={change.title}
      className={cx(CHIP_CLASS, chipToneClass(change.tone), className)}
    >
      {change.text}
    </span>
  )
}

const FIGURE_TONES: Readonly<Record<BoardFigure['tone'], string>> = {
  plain: '',
  muted: 'text-muted',
  positive: 'text-success',
  negative: 'text-destructive',
}

type FigureTextProps = { readonly figure: Pick<BoardFigure, 'text' | 'tone'>; readonly className?: string }

export function FigureText({ figure, className }: FigureTextProps) {
  return <span className={cx('tabular-nums', FIGURE_TONES[figure.tone], className)}>{figure.text}</span>
}
