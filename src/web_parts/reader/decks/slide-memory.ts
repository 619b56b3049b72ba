import { useState } from 'react'
import { keepNewest } from '../../../bridge/keep-newest'
import { useKeptPages } from '../../../renderer/shared/reads/kept-pages'
import { CONNECTOR_SLIDES_CACHE_TTL_MS } from '../../editor/viewer/google-copy'

/** Each holds the pictures of all its slides. */
const KEPT_DECKS_LIMIT = 5
const PRIVATE_EXPORT_TTL_MS = 10 * 60_000

export type SlideListing = { readonly total: number; readonly slideIds: readonly string[] }

/** What the connector has answered about one deck. The pictures are data addresses, by slide id. */
export type CachedDeck = { listing: SlideListing | null; readonly pictures: Map<string, string> }

/** What the reader remembers of decks between two openings. It ends with a sign-out or another workspace. */
export function useSlideMemory() {
  const kept = useKeptPages()
  const [own] = useState(() => createSlideMemory()) // Outside the signed-in window.
  return kept?.of(createSlideMemory) ?? own
}

export function createSlideMemory(now = Date.now) {
  const decks = new Map<string, CachedDeck & { readonly version: string; readonly cachedAt: number }>()
  const refusedAsPrivateAt = new Map<string, number>()
  /** The slide last chosen, by the deck's slug. */
  const positions = new Map<string, number>()

  return {
    positions,

    /** To be read and written in place. Another `version`, as after a sync, starts empty. */
    deckOf(documentId: string, version: string): CachedDeck {
      for (const [id, { cachedAt }] of decks) if (now() - cachedAt >= CONNECTOR_SLIDES_CACHE_TTL_MS) decks.delete(id)
      const cached = decks.get(documentId)
      if (cached?.version === version) return cached
      const deck = { listing: null, pictures: new Map(), version, cachedAt: now() }
      keepNewest(decks, documentId, deck, KEPT_DECKS_LIMIT)
      return deck
    },

    rememberPublicExportPrivate: (documentId: string) => void refusedAsPrivateAt.set(documentId, now()),

    publicExportPrivateRecently(documentId: string): boolean {
      const refusedAt = refusedAsPrivateAt.get(documentId)
      return refusedAt !== undefined && now() - refusedAt < PRIVATE_EXPORT_TTL_MS
    },

    /** Called when the workspace changes. */
    keepOnly() {
      for (const memory of [decks, refusedAsPrivateAt, positions]) memory.clear()
    },
  }
}

/** The slide last chosen in a deck, from 0, and the function that chooses another. The deck may have shrunk since. */
export function useRememberedSlide(slug: string) {
  const { positions } = useSlideMemory()
  const [position, setPosition] = useState(positions.get(slug) ?? 0)
  function choose(index: number) {
    positions.set(slug, index)
    setPosition(index)
  }
  return [position, choose] as const
}
