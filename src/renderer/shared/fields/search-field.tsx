/*
 * A search box that hands its text, not the event, to the caller. The icon lies over the field's
 * left padding and lets clicks through to it. The browser's own clear button is hidden.
 */
import type { ComponentProps } from 'react'
import { cx } from '../cx'
import { CallIcon } from '../icons/call-icon'
import { FIELD_CLASS } from './field-class'

type SearchFieldProps = Omit<ComponentProps<'input'>, 'aria-label' | 'height' | 'value' | 'onChange'> & {
  /** The accessible name. It isn't shown. */
  label: string
  value: string
  onChange: (value: string) => void
  /**
   * Names a row of `HEIGHTS`, in place of the native attribute omitted above.
   */
  height?: keyof typeof HEIGHTS
}

/**
 * Minimum heights: 32 px, 36 px and 44 px.
 */
const HEIGHTS = { bar: 'min-h-8', form: 'min-h-9', page: 'min-h-11' }

/** 32 px high by default, for toolbars. Escape clears it. */
export function SearchField({ label, onChange, height = 'bar', className, ...rest }: SearchFieldProps) {
  return (
    <div className={cx('relative grid items-center', className)}>
      <CallIcon name="search" className="pointer-events-none absolute left-2.5 size-4 text-secondary" />
      <input
        autoComplete="off"
        type="search"
        {...rest}
        aria-label={label}
        className={cx(FIELD_CLASS, HEIGHTS[height], 'w-full pl-9 [&::-webkit-search-cancel-button]:hidden')}
        onChange={(event) => onChange(event.target.value)}
      />
    </div>
  )
}
