import { Download } from 'lucide-react'
import { FileNotice, type FileNoticeProps } from '../../renderer/shared/cortex/file-notice'
import { StripIcon } from '../../renderer/shared/icons/strip-icon'
import { sourceHref } from '../editor/viewer/document-addresses'
import { DOWNLOAD_ORIGINAL_LABEL } from '../editor/viewer/reader-copy'
import { foundationButtonClassName } from '../kit/controls/foundation-button'

type FallbackNoticeProps = FileNoticeProps & {
  /** Offers that document's original. The reader turns a click on the link into its host's download. */
  readonly downloadSlug?: string | null
}

/** Stands where the reader can't show a file, or has nothing to show. */
export function FallbackNotice({ downloadSlug, children, ...notice }: FallbackNoticeProps) {
  return (
    <FileNotice {...notice}>
      {downloadSlug && (
        <a href={sourceHref(downloadSlug, true)} className={foundationButtonClassName()}>
          <StripIcon icon={Download} size={16} />
          {DOWNLOAD_ORIGINAL_LABEL}
        </a>
      )}
      {children}
    </FileNotice>
  )
}
