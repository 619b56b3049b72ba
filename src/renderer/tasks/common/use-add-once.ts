import { useState } from 'react'
import { mayBeDone, THROWN } from '../edits/save-failure'

type Answer = { readonly status: string; readonly mayBeDone?: true; readonly isRefused?: true }
type Ids = ReadonlySet<string>

type Adding<Given extends Answer, Found extends object> = {
  /** The same for two tries at the same thing. */
  readonly content: string
  /** Those that are there before the first try. */
  readonly knownIds: () => Ids
  readonly send: () => Promise<Given>
  /** Those of this content that are there and that `knownIds` lacks. Null when that can't be read. */
  readonly findNew: (knownIds: Ids) => Promise<readonly Found[] | null>
}

/**
 * Adds something that must not be there twice. An add without an answer may have arrived. It is looked for at once and,
 * if that look fails too, again before the same is sent anew: nothing is sent while it isn't known.
 */
export function useAddOnce() {
  const [unconfirmed] = useState(() => new Map<string, Ids>())

  async function addOnce<Given extends Answer, Found extends object>(adding: Adding<Given, Found>) {
    const { content, knownIds, send, findNew } = adding
    const before = unconfirmed.get(content)
    const earlier = before ? await findNew(before) : []
    if (earlier === null) return THROWN
    unconfirmed.delete(content)
    if (earlier[0]) return { status: 'arrived', found: earlier[0] } as const

    const known = before ?? knownIds()
    const answer = await send()
    if (!mayBeDone(answer)) return answer
    const arrived = await findNew(known)
    if (arrived === null) unconfirmed.set(content, known)
    return arrived?.[0] ? ({ status: 'arrived', found: arrived[0] } as const) : answer
  }

  return { addOnce, isUnconfirmed: () => unconfirmed.size > 0, forgetTries: () => unconfirmed.clear() }
}
