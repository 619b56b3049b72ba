import { type ReactNode, useId } from 'react'
import { cx } from '../../../renderer/shared/cx'

type CellErrorProps = { readonly message: string; readonly className?: string }

/** Why a value can't be read, or wasn't taken. */
export function CellError({ message, className }: CellErrorProps) {
  return (
    <span role="alert" data-tip-cut className={cx('min-w-0 truncate text-destructive type-caption', className)}>
      {message}
    </span>
  )
}

type WithRefusalProps = {
  readonly refusal: string | null
  readonly className?: string
  readonly children: ReactNode
}

/** A control with the refusal under it. It floats above the rows below, which stay where they are, and takes no press. */
export function WithRefusal({ refusal, className, children }: WithRefusalProps) {
  const anchorName = `--cell${useId().replace(/\W/g, '')}`
  return (
    <span className={cx('flex min-w-0 grow items-center', className)} style={{ anchorName }}>
      {children}
      {refusal && (
        <span
          role="alert"
          className="pointer-events-none fixed z-40 mt-1 max-w-72 rounded-control border border-destructive bg-elevated px-2 py-1 text-left text-destructive shadow-float [position-area:bottom_span-right] [position-try-fallbacks:flip-block,flip-inline] [position-visibility:anchors-visible] type-caption"
          style={{ positionAnchor: anchorName }}
        >
          {refusal}
        </span>
      )}
    </span>
  )
}
