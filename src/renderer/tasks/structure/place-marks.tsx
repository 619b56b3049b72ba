import { initialOf } from '../../../bridge/tasks/space-tree'
import type { StatusTone } from '../../../bridge/tasks/task-colors'
import { cx } from '../../shared/cx'
import { TaskIcon } from '../common/task-icon'
import type { PlacedScope } from '../screen/placed-scope'

/** Every swatch is also a tone, and is painted in that tone's ink so that it suits the theme. */
export const TONE_FILL: Readonly<Record<StatusTone, string>> = {
  gray: 'bg-(--t-gray)',
  green: 'bg-(--t-green)',
  blue: 'bg-(--t-blue)',
  purple: 'bg-(--t-purple)',
  amber: 'bg-(--t-amber)',
  red: 'bg-(--t-red)',
  slate: 'bg-(--t-slate)',
  terra: 'bg-(--t-terra)',
  brown: 'bg-(--t-brown)',
  orange: 'bg-(--t-orange)',
  yellow: 'bg-(--t-yellow)',
  leaf: 'bg-(--t-leaf)',
  pink: 'bg-(--t-pink)',
  default: 'bg-edge',
}
const TONE_TEXT: Readonly<Record<StatusTone, string>> = {
  gray: 'text-(--t-gray)',
  green: 'text-(--t-green)',
  blue: 'text-(--t-blue)',
  purple: 'text-(--t-purple)',
  amber: 'text-(--t-amber)',
  red: 'text-(--t-red)',
  slate: 'text-(--t-slate)',
  terra: 'text-(--t-terra)',
  brown: 'text-(--t-brown)',
  orange: 'text-(--t-orange)',
  yellow: 'text-(--t-yellow)',
  leaf: 'text-(--t-leaf)',
  pink: 'text-(--t-pink)',
  default: 'text-muted',
}
const CHIP_SIZES = {
  tree: { box: 'size-4.5 rounded-tick', letter: 'text-[0.625rem]', emoji: 'text-xs' },
  dialog: { box: 'size-9 rounded-control', letter: 'text-base', emoji: 'text-xl' },
}
const EMOJI = /\p{Extended_Pictographic}|\p{Regional_Indicator}|\u20e3/u

/** Whether a space shows an emoji in place of the first letter of its name. */
export const showsEmoji = (letter: string) => EMOJI.test(letter)

/** What stands before a place's name. */
export function Mark({ placed: { space, folder, list } }: { placed: PlacedScope }) {
  if (list)
    return <TaskIcon name="treeList" className={cx('mx-px size-4', list.tone ? TONE_TEXT[list.tone] : 'text-muted')} />
  const { swatch, tone } = folder ?? space
  return <InitialChip letter={folder ? initialOf(folder.name, '?') : space.letter} tone={swatch ?? tone} />
}

type InitialChipProps = {
  readonly letter: string
  readonly tone: StatusTone | null
  readonly size?: keyof typeof CHIP_SIZES
}

export function InitialChip({ letter, tone, size = 'tree' }: InitialChipProps) {
  const sizes = CHIP_SIZES[size]
  return (
    <span
      aria-hidden
      data-letter={letter} // As generated content, so that it is no part of the row's text.
      className={cx(
        'grid shrink-0 select-none place-items-center overflow-hidden font-semibold text-surface leading-none before:content-[attr(data-letter)]',
        sizes.box,
        EMOJI.test(letter) ? sizes.emoji : sizes.letter,
        tone ? TONE_FILL[tone] : 'bg-dark',
      )}
    />
  )
}
