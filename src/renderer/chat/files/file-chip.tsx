/*
 * Draws a file as a chip with an icon, its name and its size, and holds the list class and the
 * picture placeholder that staged and saved files share. The chip knows nothing of where a file
 * comes from: callers pass the error text and put their own button in as `children`.
 */
import { File, Image } from 'lucide-react'
import type { ReactNode } from 'react'
import { formatSize } from '../../../bridge/format-size'
import { cx } from '../../shared/cx'
import { StripIcon } from '../../shared/icons/strip-icon'
import { FILE_COPY } from './file-copy'

/** The list of a message's files. */
export const FILE_LIST_CLASS = 'flex min-w-0 flex-wrap items-end gap-1.5'

type Props = {
  readonly name: string
  readonly mimeType: string
  readonly sizeBytes: number
  /** Shown in place of the size. */
  readonly problem?: string | null
  /**
   * A button at the end of the chip. With one, the padding on that side is tighter.
   */
  readonly children?: ReactNode
}

export function FileChip({ name, mimeType, sizeBytes, problem = null, children }: Props) {
  return (
    <div
      data-tip={name}
      className={cx(
        'flex min-h-12 max-w-56 items-center gap-2 rounded-card border bg-surface ps-2.5 type-caption',
        children ? 'pe-1' : 'pe-3',
        problem ? 'border-destructive' : 'border-border',
      )}
    >
      <StripIcon icon={isImageMimeType(mimeType) ? Image : File} size={16} className="shrink-0 text-secondary" />
      <div className="min-w-0 grow">
        <p dir="auto" className="truncate text-left">
          {name}
        </p>
        {problem ? (
          <p role="alert" className="truncate text-destructive">
            {problem}
          </p>
        ) : (
          <p className="text-muted tabular-nums">{formatSize(sizeBytes)}</p>
        )}
      </div>
      {children}
    </div>
  )
}

/** Holds a picture's place while it loads. `className` sets its size. */
export function PicturePlaceholder({ className }: { readonly className: string }) {
  // The class here sets no size, so without one from the caller the box would collapse.
  return <div role="img" aria-label={FILE_COPY.loading} className={cx('bone rounded-card bg-border', className)} />
}

/**
 * Chooses the icon only. A picture type that gets no preview still has the picture icon on its
 * chip.
 */
const isImageMimeType = (mimeType: string) => mimeType.startsWith('image/')
