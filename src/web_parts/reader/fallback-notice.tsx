import { Download } from 'lucide-react'
import type { ReactNode } from 'react'
import { cx } from '../../renderer/shared/cx'
import { StripIcon } from '../../renderer/shared/icons/strip-icon'
import { sourceHref } from '../editor/viewer/document-addresses'
import { DOWNLOAD_ORIGINAL_LABEL } from '../editor/viewer/reader-copy'
import { foundationButtonClassName } from '../kit/controls/foundation-button'

type FallbackNoticeProps = {
  readonly title: string
  readonly body: string
  /** Offers that document's original. The reader turns a click on the link into its host's download. */
  readonly downloadSlug?: string | null
  readonly className?: string
  readonly children?: ReactNode
}

/** Stands where the reader can't show a file, or has nothing to show. */
export function FallbackNotice({ title, body, downloadSlug, className, children }: FallbackNoticeProps) {
  return (
    <div
      role="note"
      className={cx('grid max-w-3xl justify-items-start gap-3 rounded-card bg-subtle px-4 py-3', className)}
    >
      <div>
        <strong className="type-strong">{title}</strong>
        <p className="text-secondary">{body}</p>
      </div>
      {downloadSlug && (
        <a href={sourceHref(downloadSlug, true)} className={foundationButtonClassName()}>
          <StripIcon icon={Download} size={16} />
          {DOWNLOAD_ORIGINAL_LABEL}
        </a>
      )}
      {children}
    </div>
  )
}
