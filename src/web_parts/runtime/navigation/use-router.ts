import { useMemo } from 'react'
import { openWebLink } from '../../../renderer/shared/web/open-web-link'
import { useWebLocation } from '../../../renderer/shared/web/web-location'
import { webRefresh } from '../../../renderer/shared/web/web-signals'

const DEFAULT_PATHNAME = '/overview'
const NO_SEARCH_PARAMS = new URLSearchParams()

/** Moves the screen that hosts the web part. Where the host gives no location, addresses open in the browser. */
export function useRouter() {
  const location = useWebLocation()
  return useMemo(() => {
    function go(href: string, replace: boolean): void {
      if (location) location.navigate(href, { replace })
      else void openWebLink(href)
    }
    return {
      push: (href: string) => go(href, false),
      replace: (href: string) => go(href, true),
      refresh: webRefresh,
      // There are no pages to load ahead, and no history to go back in.
      prefetch: (_href: string) => {},
      back: () => {},
    }
  }, [location])
}

export function usePathname(): string {
  return useWebLocation()?.pathname ?? DEFAULT_PATHNAME
}

/** Shared between callers: copy it before changing it. */
export function useSearchParams(): URLSearchParams {
  return useWebLocation()?.search ?? NO_SEARCH_PARAMS
}
