import { createContext, type ReactNode, useContext, useMemo } from 'react'

/** What a screen gives the web parts inside it in place of a browser's address bar. */
export type WebLocation = {
  readonly pathname: string
  readonly search: URLSearchParams
  readonly navigate: (href: string, options: { readonly replace: boolean }) => void
}

type Props = Omit<WebLocation, 'search'> & { readonly search: string; readonly children: ReactNode }

const WebLocationContext = createContext<WebLocation | null>(null)

export function WebLocationProvider({ pathname, search, navigate, children }: Props) {
  const location = useMemo(
    () => ({ pathname, search: new URLSearchParams(search), navigate }),
    [pathname, search, navigate],
  )
  return <WebLocationContext value={location}>{children}</WebLocationContext>
}

/** Null outside a provider, where links open in the browser. */
export function useWebLocation(): WebLocation | null {
  return useContext(WebLocationContext)
}
