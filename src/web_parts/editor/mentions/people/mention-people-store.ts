/*
 * Keeps the people for a mention menu outside React's state, so that separate components can share
 * them by subscribing. The answer starts as loading, `request` sets a flag that is never cleared,
 * and `publish` replaces the answer.
 */
import { useState } from 'react'
import { createListeners } from '../../../../bridge/create-listeners'

export type MentionPerson = { readonly userId: string; readonly name: string; readonly avatarUrl: string | null }

export type PeopleAnswer =
  { readonly status: 'loading' | 'failed' } | { readonly status: 'ready'; readonly people: readonly MentionPerson[] }

export const PEOPLE_LOADING: PeopleAnswer = { status: 'loading' }
export const PEOPLE_FAILED: PeopleAnswer = { status: 'failed' }

export type MentionPeopleStore = ReturnType<typeof createMentionPeopleStore>

/** The people that one editor's menu offers. `MentionPeopleFeed` fills it once the menu has asked. */
export function createMentionPeopleStore() {
  const listeners = createListeners()
  let answer = PEOPLE_LOADING
  let requested = false

  function notify() {
    listeners.notify()
  }

  return {
    getSnapshot: () => answer,
    isRequested: () => requested,

    subscribe: listeners.add,

    request(): void {
      if (requested) return
      requested = true
      notify()
    },

    publish(next: PeopleAnswer): void {
      // Compared by identity, which is why loading and failed are shared constants: publishing
      // `PEOPLE_FAILED` twice in a row notifies once.
      if (next === answer) return
      answer = next
      notify()
    },
  }
}

export const useMentionPeopleStore = () => useState(createMentionPeopleStore)[0]
