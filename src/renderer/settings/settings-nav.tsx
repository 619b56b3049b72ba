import type { ReactNode } from 'react'
import { FormError } from '../shared/controls/form-error'
import { SettingsIcon } from '../shared/icons/settings-icon'
import { useOpenWebPage } from '../shared/navigation/use-open-web-page'
import { NAV_ROW_CLASS, NavRow } from './nav-row'
import { SETTINGS_NAV, type SettingsPageKey } from './settings-pages'
import { useEscapeGoesBack } from './use-escape-goes-back'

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

/** Stands in the section strip's place while the settings are shown. */
export function SettingsNav({ current, onChoose, backTo, onBack, search }: SettingsNavProps) {
  const web = useOpenWebPage()
  useEscapeGoesBack(onBack)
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
