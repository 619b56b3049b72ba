import type { ComponentProps } from 'react'
import { cx } from '../../../renderer/shared/cx'

type ButtonUnderTextProps = Omit<ComponentProps<'button'>, 'aria-label'> & {
  readonly label: string
  /** What the text over it says, for screen readers. */
  readonly value: string
  /** Of the box around both. */
  readonly boxClassName?: string
  readonly textClassName?: string
}

/**
 * A button that shows its value and is called otherwise. The value lies over it: who speaks to the computer calls a
 * button by the words on it, so these must be its name.
 */
export function ButtonUnderText(props: ButtonUnderTextProps) {
  const { label, value, boxClassName, textClassName, children, ...button } = props
  return (
    <span className={cx('inline-grid min-w-0 *:[grid-area:1/1]', boxClassName)}>
      <button type="button" aria-label={label} aria-description={value} {...button} />
      <span aria-hidden className={cx('pointer-events-none relative flex min-w-0 items-center', textClassName)}>
        {children}
      </span>
    </span>
  )
}
