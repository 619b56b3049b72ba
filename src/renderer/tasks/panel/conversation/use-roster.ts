import { useEffect, useMemo, useState } from 'react'
import { errorName } from '../../../../bridge/error-name'
import { useTasksRead } from '../../common/use-tasks-read'

export type Named = { readonly id: string; readonly name: string }

/** Everybody who can be mentioned or named in a conversation. Ids are compared in lower case. */
export type ConversationRoster = {
  readonly people: readonly Named[]
  readonly agents: readonly Named[]
  readonly person: (id: string) => string | null
  readonly agent: (id: string) => string | null
}

/** A read that fails only leaves its names out. */
export function useRoster(userId: string, scopeKey: string | null, listId: string | null, members: readonly Named[]) {
  const [me, setMe] = useState<Named | null>(null)
  const [agents, setAgents] = useState<readonly Named[]>([])

  const peopleKey = scopeKey === null || listId === null ? null : JSON.stringify([scopeKey, listId, 'people'])
  const { state } = useTasksRead<readonly Named[]>(peopleKey, peopleKey, async () => {
    const answer = await vemra.tasks.listPeople(listId ?? '')
    return answer.status === 'ok' ? { status: 'ok', data: answer.people } : answer
  })
  const listPeople = state.status === 'ready' ? state.data : null

  useEffect(() => {
    return readInBackground('tasks.conversation_me_unread', vemra.auth.getState(), (auth) => {
      if (auth.status !== 'signed-in' || auth.user.id.toLowerCase() !== userId.toLowerCase()) return
      setMe({ id: userId, name: auth.user.name || auth.user.email })
    })
  }, [userId])
  useEffect(() => {
    if (scopeKey === null) return
    return readInBackground('tasks.conversation_agents_unread', vemra.chat.listAgents(), (answer) => {
      if (answer.status === 'ok') setAgents(answer.agents.map(({ id, name }) => ({ id, name })))
    })
  }, [scopeKey])

  return useMemo(
    () => rosterOf([...(me ? [me] : []), ...members, ...(listPeople ?? [])], agents),
    [me, members, listPeople, agents],
  )
}

/** Somebody who comes twice keeps the first place and gets the later name. */
export function rosterOf(people: readonly Named[], agents: readonly Named[]): ConversationRoster {
  const namesOf = (all: readonly Named[]) => new Map(all.map(({ id, name }) => [id.toLowerCase(), name]))
  const [personNames, agentNames] = [namesOf(people), namesOf(agents)]
  return {
    people: [...personNames].map(([id, name]) => ({ id, name })),
    agents,
    person: (id) => personNames.get(id.toLowerCase()) ?? null,
    agent: (id) => agentNames.get(id.toLowerCase()) ?? null,
  }
}

/** Returns a function that drops the answer. */
function readInBackground<Answer>(event: string, read: Promise<Answer>, take: (answer: Answer) => void) {
  let isWanted = true
  read.then(
    (answer) => isWanted && take(answer),
    (error) => console.warn(event, { error: errorName(error) }),
  )
  return () => {
    isWanted = false
  }
}
