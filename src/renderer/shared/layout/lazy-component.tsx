import { type ComponentType, type ReactNode, useEffect, useState } from 'react'

export type LazyComponent<Props> = ComponentType<Props & { readonly fallback?: ReactNode }> & {
  /** Loads the code before it is needed. Never rejects: a failure shows when the component renders. */
  readonly preload: () => Promise<void>
}

/**
 * A component whose code is in a chunk of its own. It shows `fallback` while that loads, and throws to the nearest
 * error boundary if it can't. React's `lazy` isn't used because Suspense holds content back for 300 ms.
 */
export function lazyComponent<Props>(load: () => Promise<ComponentType<Props>>): LazyComponent<Props> {
  let loaded: ComponentType<Props> | null = null

  async function loadOnce() {
    loaded ??= await load()
    return loaded
  }

  // biome-ignore lint/correctness/noComponentHookFactories: like `lazy`, this runs once, at module level.
  function Lazy(props: Props & { readonly fallback?: ReactNode }) {
    const [Component, setComponent] = useState(() => loaded)
    useEffect(() => {
      loadOnce().then(
        (component) => setComponent(() => component),
        (error) =>
          setComponent(() => {
            throw error // During render, where an error boundary catches it.
          }),
      )
    }, [])
    return Component ? <Component {...props} /> : props.fallback
  }

  async function preload() {
    await loadOnce().catch((error) => console.warn('page.preload_failed', error))
  }

  return Object.assign(Lazy, { preload })
}
