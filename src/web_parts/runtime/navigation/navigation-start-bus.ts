import { createListeners } from '../../../bridge/create-listeners'

export type NavigationStart = { readonly href: string; readonly navigationType: string }

const listeners = createListeners<NavigationStart>()

export const subscribeNavigationStart = listeners.add

/**
 * For a host whose navigations take time. It must also `commit` each location that it renders, or the page counts as
 * leaving for ten seconds. That is why `Link` and `useRouter` report nothing.
 */
export function reportNavigationStart(start: NavigationStart): void {
  listeners.notify(start)
}
