import { useCallback, useState } from 'react'

/**
 * State that belongs to one place, for a component that outlives it. Another place starts from `initial` before
 * anything is rendered, and a change that comes late for the place before is dropped.
 */
export function usePlaceState<State>(place: string | null, initial: State) {
  const [held, setHeld] = useState({ place, state: initial })
  if (held.place !== place) setHeld({ place, state: initial })
  const update = useCallback(
    (next: (state: State) => State) =>
      setHeld((now) => {
        const state = now.place === place ? next(now.state) : now.state
        return state === now.state ? now : { place, state }
      }),
    [place],
  )
  return [held.place === place ? held.state : initial, update] as const
}
