import type { SharePerson } from '../../../bridge/calls/call-sharing'
import { CALL_SHARE_COPY } from './share-copy'

type People = readonly SharePerson[]

const idOf = (userId: string) => userId.toLowerCase()

export const sharePersonName = ({ name, email }: SharePerson) => name?.trim() || email || CALL_SHARE_COPY.unnamed

/** Who has the call after a change: those shown keep their order, and newcomers from `pool` follow. */
export function heldByAnswer(shown: People, answer: readonly string[], pool: People): People {
  const holders = new Set(answer.map(idOf))
  const named = [...holders].flatMap((id) => pool.find(({ userId }) => idOf(userId) === id) ?? [])
  return onceEach([...shown.filter(({ userId }) => holders.has(idOf(userId))), ...named])
}

/** Who can be added after a change. A person who was just removed comes back at the end. */
export function offeredByAnswer(offered: People, answer: readonly string[], known: People): People {
  const holders = new Set(answer.map(idOf))
  return onceEach([...offered, ...known].filter(({ userId }) => !holders.has(idOf(userId))))
}

function onceEach(people: People): People {
  return [...new Map(people.map((person) => [idOf(person.userId), person])).values()]
}
