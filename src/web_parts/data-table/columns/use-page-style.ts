import { useLayoutEffect } from 'react'

/** Adds rules to the page as long as they are given. The content policy refuses style elements, but not these sheets. */
export function usePageStyle(css: string | null) {
  useLayoutEffect(() => {
    // Unit tests run without such sheets.
    if (css === null || !document.adoptedStyleSheets) return
    const sheet = new CSSStyleSheet()
    sheet.replaceSync(css)
    document.adoptedStyleSheets = [...document.adoptedStyleSheets, sheet]
    return () => {
      document.adoptedStyleSheets = document.adoptedStyleSheets.filter((other) => other !== sheet)
    }
  }, [css])
}
