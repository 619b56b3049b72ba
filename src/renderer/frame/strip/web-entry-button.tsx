/*
 * Draws a strip entry that opens a web page instead of an area of the app. A click hands the
 * entry's page and label to `onOpen`, and nothing here keeps state. The arrow beside the icon is
 * hidden from screen readers, because the button's own label already says that it opens on the
 * web.
 */
import { cx } from '../../shared/cx'
import { WebPageIcon } from '../../shared/icons/web-page-icon'
import { WEB_PAGE_COPY, type WebPageName } from '../../shared/navigation/use-open-web-page'
import { STRIP_COPY } from './strip-copy'
import type { WebEntry } from './strip-entries'
import type { EntryAttributes } from './strip-entry'
import { STRIP_ENTRY_CLASS } from './strip-look'

type WebEntryButtonProps = {
  entry: WebEntry
  /** Smaller, for the list of links. */
  link?: boolean
  onOpen: (page: WebPageName, label: string) => void
  attributes: EntryAttributes
}

export function WebEntryButton({ entry: { page, label }, link = false, onOpen, attributes }: WebEntryButtonProps) {
  // `attributes` come before the label, tip, class and click, so these four win over entries of
  // the same name in it.
  return (
    <button
      type="button"
      {...attributes}
      aria-label={WEB_PAGE_COPY.opensOnWeb(label)}
      data-tip={`${WEB_PAGE_COPY.opensOnWebTitle}. ${STRIP_COPY.dragToReorder}`}
      className={cx(STRIP_ENTRY_CLASS, 'py-1.5')}
      onClick={() => onOpen(page, label)}
    >
      <span className="relative">
        <WebPageIcon page={page} size={link ? 16 : 18} />
        <span aria-hidden className="absolute -top-1 left-full leading-none text-muted">
          ↗
        </span>
      </span>
      {label}
    </button>
  )
}
