import { type ReactNode, useCallback, useLayoutEffect, useRef } from 'react'
import { openWebLink } from '../../../shared/web/open-web-link'
import { WebLocationProvider } from '../../../shared/web/web-location'
import { cortexLinkSlug } from './cortex-markdown'

type Props = { slug: string; onOpenDocument: (slug: string) => void; children: ReactNode }

/** A web part's link to another document opens it here. Any other address opens in the browser. */
export function DocumentWebLocation({ slug, onOpenDocument, children }: Props) {
  const openDocument = useRef(onOpenDocument)
  useLayoutEffect(() => {
    openDocument.current = onOpenDocument
  })
  // Stable, or every link in the text would render again with the page.
  const navigate = useCallback((href: string) => {
    const linked = cortexLinkSlug(href)
    if (linked === null) void openWebLink(href)
    else openDocument.current(linked)
  }, [])

  return (
    <WebLocationProvider pathname={`/cortex/${slug}`} search="" navigate={navigate}>
      {children}
    </WebLocationProvider>
  )
}
