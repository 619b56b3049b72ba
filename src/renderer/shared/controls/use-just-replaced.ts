import { useEffect, useState } from 'react'

/** By then a press that is on its way has arrived, also one that somebody still had to aim. */
const NEW_MS = 1_000

/**
 * Whether something has just taken another's place by itself. Its buttons are to be `inert` meanwhile: a press would be
 * meant for the other one. `id` is null while nothing shows, which doesn't make the next one the first.
 */
export function useJustReplaced(id: string | null): boolean {
  const [known, setKnown] = useState(id)
  if (known === null && id !== null) setKnown(id)
  useEffect(() => {
    if (id === null) return
    const timer = setTimeout(() => setKnown(id), NEW_MS)
    return () => clearTimeout(timer)
  }, [id])
  return id !== null && known !== null && id !== known
}
