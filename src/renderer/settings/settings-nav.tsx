/*
 * Draws the side column of the settings: a way back, the search button and the list of pages. A
 * row either switches to a page inside the app through `onChoose` or opens one in the web app
 * through `web.open`, whose message, if there is one, appears under the list. Escape does the same
 * as the back button, through a key listener that gives way to menus, dialogs and text fields.
 */
import type { ReactNode } from 'react'
import { cx } from '../shared/cx'
import { FormError } from '../shared/fields/form-error'
import { SettingsIcon } from '../shared/icons/settings-icon'
import { useOpenWebPage, WEB_PAGE_COPY, type WebPageName } from '../shared/navigation/use-open-web-page'
import { useWindowKeyDown } from '../shared/use-window-key-down'
import type { SettingsNavItem } from './settings-pages'
import { SETTINGS_NAV, type SettingsPageKey } from './settings-pages'

const SETTINGS_NAV_COPY = { backTo: (area: string) => `Back to ${area}`, menu: 'Settings' }

type SettingsNavProps = {
  current: SettingsPageKey
  onChoose: (page: SettingsPageKey) => void
  /** The label of the area that the person came from. */
  backTo: string
  onBack: () => void
  /** The frame's search button. */
  search: ReactNode
}

/** Replaces the section strip while the settings are shown. */
export function SettingsNav({ current, onChoose, backTo, onBack, search }: SettingsNavProps) {
  const web = useOpenWebPage()
  useEscapeGoesBack(onBack)
  // `aria-keyshortcuts` only announces Escape; the hook above does the work. A web row has a null
  // `page`, which never equals `current`, so it isn't marked as the current one.
  return (
    <div className="window-drag flex w-60 shrink-0 flex-col bg-side px-2 pt-2 in-data-[frame=mac]:pt-11">
      <button type="button" aria-keyshortcuts="Escape" className={NAV_ROW_CLASS} onClick={onBack}>
        <SettingsIcon name="back" size={16} />
        <span className="truncate">{SETTINGS_NAV_COPY.backTo(backTo)}</span>
      </button>
      <div className="flex py-1">{search}</div>
      <nav aria-label={SETTINGS_NAV_COPY.menu} className="min-h-0 overflow-y-auto py-2 [app-region:no-drag]">
        <ul className="grid gap-0.5">
          {SETTINGS_NAV.map((item) => (
            <li key={item.label}>
              <NavRow item={item} isCurrent={item.page === current} onChoose={onChoose} onOpenWeb={web.open} />
            </li>
          ))}
        </ul>
      </nav>
      {web.message && (
        <div className="px-2 py-2">
          <FormError>{web.message}</FormError>
        </div>
      )}
    </div>
  )
}

/** Escape leaves the settings, unless something on the page handles it. */
function useEscapeGoesBack(onBack: () => void) {
  useWindowKeyDown((event) => {
    if (event.key !== 'Escape' || escapeBelongsElsewhere(event)) return
    // Marks the key as handled, so a later listener that checks `defaultPrevented` leaves it
    // alone.
    event.preventDefault()
    onBack()
  })
}

/** Open menus and dialogs have already handled the key, and text fields keep it for themselves. */
function escapeBelongsElsewhere({ defaultPrevented, isComposing, target }: KeyboardEvent): boolean {
  // Checkboxes and radio buttons take no text, so Escape still goes back from them. A focused
  // select keeps the key.
  const field = 'input:not([type=checkbox], [type=radio]), textarea, select, [contenteditable]'
  // While text is being composed, Escape belongs to the input method. The target can be the window
  // or the document, which have no `closest`, so its type is checked first.
  return defaultPrevented || isComposing || (target instanceof Element && target.closest(field) !== null)
}

const NAV_ROW_CLASS = cx(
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

function NavRow({ item, isCurrent, onChoose, onOpenWeb }: NavRowProps) {
  const { label, icon } = item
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
  // `undefined` leaves the attribute out. `false` would be written as the text "false", and the
  // `aria-[current]` styles go by the attribute's presence, so every page row would look selected.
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
