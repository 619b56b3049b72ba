import { useState } from 'react'
import { mayBeDone, THROWN } from '../edits/save-failure'

type Answer = { readonly status: string; readonly mayBeDone?: true; readonly isRefused?: true }
type Ids = ReadonlySet<string>

type Adding<Given extends Answer> = {
  /** The same for two tries at the same thing. */
  readonly content: string
  /** Those that are there before the first try. */
  readonly knownIds: () => Ids
  readonly send: () => Promise<Given>
  /** Whether one of this content is there that `knownIds` lacks. Null when that can't be read. */
  readonly hasArrived: (knownIds: Ids) => Promise<boolean | null>
}

/**
 * Adds something that must not be there twice. An add without an answer may have arrived. It is looked for at once and,
 * if that look fails too, again before the same is sent anew: nothing is sent while it isn't known.
 */
export function useAddOnce() {
  const [unconfirmed] = useState(() => new Map<string, Ids>())

  async function addOnce<Given extends Answer>({ content, knownIds, send, hasArrived }: Adding<Given>) {
    const before = unconfirmed.get(content)
    const found = before && (await hasArrived(before))
    if (found === null) return THROWN
    unconfirmed.delete(content)
    if (found) return { status: 'arrived' } as const

    const known = before ?? knownIds()
    const answer = await send()
    if (!mayBeDone(answer)) return answer
    const hasCome = await hasArrived(known)
    if (hasCome === null) unconfirmed.set(content, known)
    return hasCome ? ({ status: 'arrived' } as const) : answer
  }

  return { addOnce, forgetTries: () => unconfirmed.clear() }
}
