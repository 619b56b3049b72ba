import { useState } from 'react'
import { z } from 'zod'
import { createListeners } from '../../../bridge/create-listeners'
import type { PageLinkTarget } from '../../../bridge/markdown/page-links'

const PAGE_LINK_NAMES_MAX_TARGETS = 200

export const PageLinkNameSchema = z.discriminatedUnion('state', [
  z.object({ state: z.literal('ok'), name: z.string(), href: z.string().startsWith('/') }),
  z.object({ state: z.literal('unavailable') }),
  z.object({ state: z.literal('deleted') }),
])
export type PageLinkName = Readonly<z.infer<typeof PageLinkNameSchema>>

export type PageLinkNamesStore = ReturnType<typeof createPageLinkNamesStore>

export const pageLinkKey = ({ kind, id }: PageLinkTarget) => `${kind}/${id}`

/** The names of the pages that a text links to. Chips ask with `want`, and `PageLinkNamesFeed` reads the batches. */
export function createPageLinkNamesStore() {
  const names = new Map<string, PageLinkName>()
  const asked = new Set<string>()
  /** A key is in one batch for good, also when that batch's read fails. */
  const batched = new Set<string>()
  const listeners = createListeners()
  let batches: readonly string[] = []

  function notify() {
    listeners.notify()
  }

  function collect() {
    // Sorted, so that the same links make the same batches on the next visit, and the cache can answer them.
    const keys = [...asked].sort()
    asked.clear()
    for (const key of keys) batched.add(key)
    while (keys.length > 0) batches = [...batches, keys.splice(0, PAGE_LINK_NAMES_MAX_TARGETS).join(',')]
    notify()
  }

  return {
    /** Cheap enough for every render. All that is wanted in one pass shares a request. */
    want(target: PageLinkTarget): void {
      const key = pageLinkKey(target)
      if (batched.has(key)) return
      if (asked.size === 0) setTimeout(collect)
      asked.add(key)
    },

    nameOf: (key: string) => names.get(key),

    /** Each batch is its keys, joined by commas. */
    batches: () => batches,

    subscribe: listeners.add,

    publish(answers: Readonly<Record<string, PageLinkName>>): void {
      const changed = Object.entries(answers).filter(([key, name]) => names.get(key) !== name)
      for (const [key, name] of changed) names.set(key, name)
      if (changed.length > 0) notify()
    },
  }
}

export const usePageLinkNamesStore = () => useState(createPageLinkNamesStore)[0]
