import { Download } from 'lucide-react'
import type { CortexFileKind } from '../../bridge/cortex/cortex-file-kinds'
import { isSafeExternalUrl } from '../../bridge/is-safe-external-url'
import { buttonClass } from '../../renderer/shared/controls/button-class'
import { heldBack } from '../../renderer/shared/controls/held-back'
import { cx } from '../../renderer/shared/cx'
import { CortexIcon } from '../../renderer/shared/icons/cortex-icon'
import { StripIcon } from '../../renderer/shared/icons/strip-icon'
import { sourceHref } from '../editor/viewer/document-addresses'
import { DOWNLOAD_NO_ACCESS_REASON } from '../editor/viewer/reader-copy'

export const VIEWER_CARD_CLASS = 'overflow-clip rounded-card border border-border bg-surface'

const FILE_ICONS: Readonly<Partial<Record<CortexFileKind, string>>> = {
  markdown: './file-icons/text.svg',
  'google-doc': './connector-icons/googledocs.svg',
  'google-sheet': './connector-icons/google_sheets.svg',
  'google-slide': './connector-icons/google_slides.svg',
  drive: './connector-icons/googledrive.svg',
}

type ViewerNoteProps = { readonly role?: 'status' | 'alert'; readonly size?: string; readonly children: string }

/** Stands in a viewer's place while it loads, or when it has nothing to show. As high as the host's skeleton. */
export function ViewerNote({ role = 'status', size = 'h-64', children }: ViewerNoteProps) {
  return (
    // The key makes a new element of an alert, which is announced more reliably than a changed role.
    <p
      key={role}
      role={role}
      className={cx('grid place-items-center rounded-card bg-subtle p-6 text-center text-secondary', size)}
    >
      {children}
    </p>
  )
}

type DownloadLinkProps = { readonly slug: string; readonly canDownloadSource: boolean; readonly children: string }

/** A toolbar's link to the original. The reader turns a click on it into its host's download. */
export function DownloadLink({ slug, canDownloadSource, children }: DownloadLinkProps) {
  const link = canDownloadSource
    ? { href: sourceHref(slug, true) }
    : { role: 'link', tabIndex: 0, ...heldBack(DOWNLOAD_NO_ACCESS_REASON) }
  return (
    <a {...link} className={buttonClass('quiet', 'bar')}>
      <StripIcon icon={Download} size={16} />
      {children}
    </a>
  )
}

type OutsideLinkProps = {
  readonly href: string | null
  readonly variant?: 'secondary' | 'quiet'
  readonly children: string
}

/** Opens in the browser. Without an address that may be opened, there is no link. */
export function OutsideLink({ href, variant = 'secondary', children }: OutsideLinkProps) {
  if (!href || !isSafeExternalUrl(href)) return null
  return (
    <a href={href} target="_blank" rel="noopener noreferrer" className={buttonClass(variant, 'bar')}>
      {children}
      <CortexIcon name="external" size={12} />
    </a>
  )
}

export function CortexFileIcon({ kind, className }: { readonly kind: CortexFileKind; readonly className?: string }) {
  const src = FILE_ICONS[kind] ?? FILE_ICONS.markdown
  return <img src={src} alt="" aria-hidden draggable={false} className={cx('object-contain', className)} />
}
