import { useEffect, useState } from 'react'
import { collapseWhiteSpace } from '../../../../bridge/collapse-white-space'
import { createListeners } from '../../../../bridge/create-listeners'
import type { FoundPage } from './page-requests'
import type { NewPageOffer } from './use-new-page-offer'

const MENTION_PAGES_SETTLE_MS = 150
/** The search takes no longer query. */
const MAX_PAGES_QUERY_LENGTH = 200

export type PagesAnswer =
  | { readonly status: 'loading' }
  | { readonly status: 'failed'; readonly query: string }
  | {
      readonly status: 'ready'
      readonly query: string
      readonly pages: readonly FoundPage[]
      readonly newPage?: NewPageOffer
    }

export type MentionPagesStore = ReturnType<typeof createMentionPagesStore>

/**
 * The pages that one editor's menu offers. A typed query settles after a pause, `MentionPagesFeed` searches the settled
 * one, and until its answer comes the last answer stays.
 */
export function createMentionPagesStore(settleMs = MENTION_PAGES_SETTLE_MS) {
  const listeners = createListeners()
  let answer: PagesAnswer = { status: 'loading' }
  let typed = ''
  /** Null until the menu first opens. */
  let settled: string | null = null
  let opens = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function notify() {
    listeners.notify()
  }

  return {
    getSnapshot: () => answer,
    settledQuery: () => settled,
    opened: () => opens,

    subscribe: listeners.add,

    /** The menu opens. */
    request(): void {
      clearTimeout(timer)
      if (settled === null || !answersNothing(answer, typed)) settled = typed
      opens += 1
      notify()
    },

    search(query: string): void {
      typed = mentionPagesQuery(query)
      clearTimeout(timer)
      if (settled === null || typed === settled || answersNothing(answer, typed)) return
      timer = setTimeout(() => {
        settled = typed
        notify()
      }, settleMs)
    },

    publish(next: PagesAnswer): void {
      if (next === answer) return
      answer = next
      notify()
    },

    dispose: () => clearTimeout(timer),
  }
}

export function useMentionPagesStore(): MentionPagesStore {
  const [pages] = useState(() => createMentionPagesStore())
  useEffect(() => pages.dispose, [pages])
  return pages
}

export function mentionPagesQuery(typed: string): string {
  return collapseWhiteSpace(typed).toLowerCase().slice(0, MAX_PAGES_QUERY_LENGTH)
}

/** A query that goes on from one that found nothing finds nothing either. */
export function answersNothing(answer: PagesAnswer, query: string): boolean {
  return answer.status === 'ready' && answer.pages.length === 0 && answer.query !== '' && query.startsWith(answer.query)
}
