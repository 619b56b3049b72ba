import { type ComponentType, useEffect, useState } from 'react'

export type LazyPart<Props> = ReturnType<typeof lazyPart<Props>>

/** A part of the app in a file of its own. `prefetch` fetches it before anybody needs it. */
export function lazyPart<Props>(load: () => Promise<ComponentType<Props>>) {
  let there: ComponentType<Props> | null = null
  return {
    there: () => there,
    async prefetch() {
      there ??= await load()
      return there
    },
  }
}

/** Null until it has come. React's own `lazy` would hold back what is there already for a third of a second. */
export function useLazyPart<Props>(part: LazyPart<Props>): ComponentType<Props> | null {
  const [Part, setPart] = useState(part.there)
  useEffect(() => {
    part.prefetch().then(
      (come) => setPart(() => come),
      (error) =>
        setPart(() => {
          throw error // While drawing, where an error boundary catches it.
        }),
    )
  }, [part])
  return Part
}
