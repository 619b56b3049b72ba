/*
 * Draws one entry of the settings navigation as a button, in one of two forms. An item with a page
 * reports that page to the parent, and an item without one opens a web page and is marked with an
 * arrow. Neither form keeps state: the parent says which row is current.
 */
import { cx } from '../shared/cx'
import { SettingsIcon } from '../shared/icons/settings-icon'
import { WEB_PAGE_COPY, type WebPageName } from '../shared/navigation/use-open-web-page'
import type { SettingsNavItem, SettingsPageKey } from './settings-pages'

/**
 * The selected look hangs on the `aria-current` attribute, not on a class of its own.
 */
export const NAV_ROW_CLASS = cx(
  'flex min-h-8 w-full items-center gap-2 rounded-control px-2 text-start text-secondary transition-colors duration-80',
  'hover:bg-hover hover:text-primary focus-visible:-outline-offset-2 any-pointer-coarse:min-h-11',
  'aria-[current]:bg-selected aria-[current]:font-medium aria-[current]:text-primary',
)

type NavRowProps = {
  item: SettingsNavItem
  isCurrent: boolean
  onChoose: (page: SettingsPageKey) => void
  onOpenWeb: (page: WebPageName, label: string) => void
}

export function NavRow({ item, isCurrent, onChoose, onOpenWeb }: NavRowProps) {
  const { label, icon } = item
  // A null `page` tells the two kinds of item apart, and lets TypeScript allow `item.web` here and
  // `item.page` below.
  if (item.page === null) {
    return (
      <button
        type="button"
        aria-label={WEB_PAGE_COPY.opensOnWeb(label)}
        data-tip={WEB_PAGE_COPY.opensOnWebTitle}
        className={NAV_ROW_CLASS}
        onClick={() => onOpenWeb(item.web, label)}
      >
        <SettingsIcon name={icon} size={16} />
        {label}
        <span aria-hidden className="ms-auto">
          ↗
        </span>
      </button>
    )
  }
  return (
    <button
      type="button"
      aria-current={isCurrent ? 'page' : undefined}
      className={NAV_ROW_CLASS}
      onClick={() => onChoose(item.page)}
    >
      <SettingsIcon name={icon} size={16} />
      {label}
    </button>
  )
}
