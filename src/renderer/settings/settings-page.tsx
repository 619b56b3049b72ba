import { type ReactNode, useCallback, useEffect, useRef, useState } from 'react'
import { ScreenHeader } from '../shared/controls/screen-header'
import { FormError } from '../shared/fields/form-error'
import { useOpenWebPage } from '../shared/navigation/use-open-web-page'
import { OpenOnWebButton, OpenOnWebReport } from './open-on-web'
import { FocusCard } from './section'
import { SETTINGS_WEB_PAGES, type SettingsPageKey, settingsPageTitle } from './settings-pages'

/** The title, the "Open on the web" button if the page allows it, and the content. */
export function SettingsPage({ page, children }: { page: SettingsPageKey; children: ReactNode }) {
  const headingRef = useRef<HTMLHeadingElement>(null)
  const web = useOpenWebPage()
  const [allowedOn, setAllowedOn] = useState<SettingsPageKey | null>(null)
  // Stable per page, because pages report again whenever this function changes.
  const report = useCallback(
    (allowed: boolean) => setAllowedOn((before) => (allowed ? page : before === page ? null : before)),
    [page],
  )
  useEffect(() => headingRef.current?.focus(), [])

  const title = settingsPageTitle(page)
  const webPage = allowedOn === page ? SETTINGS_WEB_PAGES[page] : null
  return (
    <>
      <ScreenHeader title={title} headingRef={headingRef}>
        {webPage && <OpenOnWebButton page={webPage} title={title} onOpen={web.open} />}
      </ScreenHeader>
      {/* Keyed, so that each page opens at its top. */}
      <div key={page} className="min-h-0 flex-1 overflow-y-auto">
        <div className="grid max-w-2xl gap-6 px-4 pt-2 pb-16 sm:px-8">
          {web.message && <FormError>{web.message}</FormError>}
          <FocusCard value={() => headingRef.current?.focus()}>
            <OpenOnWebReport value={report}>{children}</OpenOnWebReport>
          </FocusCard>
        </div>
      </div>
    </>
  )
}
