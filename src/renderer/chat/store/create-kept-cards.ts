/** What a card keeps between two mounts. What holds nothing of the person's can be made anew. */
export type KeptForCard = { readonly holdsInput: () => boolean }
export type KeptCards = Map<string, KeptForCard>

const KEPT_THREADS_LIMIT = 30

/**
 * Where the cards of each thread keep what is typed and ticked in them, until sign-out. Of the threads that were shown
 * longest ago only that is left, without the proposals that were read.
 */
export function createKeptCards(isOpen: (threadId: string | null) => boolean) {
  const byThread = new Map<string | null, KeptCards>()

  function forgetOldest() {
    for (const [threadId, cards] of [...byThread].slice(0, -KEPT_THREADS_LIMIT)) {
      if (isOpen(threadId)) continue
      for (const [key, card] of cards) if (!card.holdsInput()) cards.delete(key)
      if (cards.size === 0) byThread.delete(threadId)
    }
  }

  return function keptForCards(threadId: string | null): KeptCards {
    const cards = byThread.get(threadId) ?? new Map()
    byThread.delete(threadId)
    byThread.set(threadId, cards)
    if (byThread.size > KEPT_THREADS_LIMIT) forgetOldest()
    return cards
  }
}
