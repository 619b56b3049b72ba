import { createContext, useContext, useEffect } from 'react'
import { Button } from '../shared/controls/button'
import { WEB_PAGE_COPY, type WebPageName } from '../shared/navigation/use-open-web-page'

const OPEN_ON_WEB_COPY = { label: 'Open on the web' }

/** Lets the current page report whether it may be opened in the web app. */
export const OpenOnWebReport = createContext((_allowed: boolean) => {})

/** Called by a page once it knows whether to offer "Open on the web". */
export function useOpenOnWebAllowed(allowed: boolean) {
  const report = useContext(OpenOnWebReport)
  useEffect(() => report(allowed), [report, allowed])
}

type OpenOnWebButtonProps = {
  page: WebPageName
  title: string
  onOpen: (page: WebPageName, title: string) => void
}

export function OpenOnWebButton({ page, title, onOpen }: OpenOnWebButtonProps) {
  return (
    <Button variant="secondary" size="bar" data-tip={WEB_PAGE_COPY.opensOnWebTitle} onClick={() => onOpen(page, title)}>
      {OPEN_ON_WEB_COPY.label}
      <span aria-hidden>↗</span>
    </Button>
  )
}
