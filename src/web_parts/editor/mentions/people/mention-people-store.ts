import { useState } from 'react'

export type MentionPerson = { readonly userId: string; readonly name: string; readonly avatarUrl: string | null }

export type PeopleAnswer =
  { readonly status: 'loading' | 'failed' } | { readonly status: 'ready'; readonly people: readonly MentionPerson[] }

export const PEOPLE_LOADING: PeopleAnswer = { status: 'loading' }
export const PEOPLE_FAILED: PeopleAnswer = { status: 'failed' }

export type MentionPeopleStore = ReturnType<typeof createMentionPeopleStore>

/** The people that one editor's menu offers. `MentionPeopleFeed` fills it once the menu has asked. */
export function createMentionPeopleStore() {
  const listeners = new Set<() => void>()
  let answer = PEOPLE_LOADING
  let requested = false

  function notify() {
    for (const listener of [...listeners]) listener()
  }

  return {
    getSnapshot: () => answer,
    isRequested: () => requested,

    subscribe(listener: () => void): () => void {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },

    request(): void {
      if (requested) return
      requested = true
      notify()
    },

    publish(next: PeopleAnswer): void {
      if (next === answer) return
      answer = next
      notify()
    },
  }
}

export const useMentionPeopleStore = () => useState(createMentionPeopleStore)[0]
