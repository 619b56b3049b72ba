export type NavigationStart = { readonly href: string; readonly navigationType: string }

const listeners = new Set<(start: NavigationStart) => void>()

export function subscribeNavigationStart(listener: (start: NavigationStart) => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/**
 * For a host whose navigations take time. It must also `commit` each location that it renders, or the page counts as
 * leaving for ten seconds. That is why `Link` and `useRouter` report nothing.
 */
export function reportNavigationStart(start: NavigationStart): void {
  for (const listener of [...listeners]) listener(start)
}
