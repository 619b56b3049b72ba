/** What a card keeps between two mounts. What holds nothing of the person's can be made anew. */
export type KeptForCard = {
  readonly holdsInput: () => boolean
  /** Words that the person typed and hasn't sent. A restart would lose them. */
  readonly holdsText: () => boolean
  /** What was typed into a question. */
  readonly typed?: () => string
}
export type KeptCards = Map<string, KeptForCard>

const KEPT_THREADS_LIMIT = 30
const QUESTION = 'question '

/** The key of what is typed and ticked in an agent's question. */
export const questionKey = (toolCallId: string, part: string) => `${QUESTION}${toolCallId} ${part}`

/** Lets go of what was typed into a question that is answered, or into all of them. Returns the texts. */
export function forgetQuestion(cards: KeptCards, toolCallId: string | null): readonly string[] {
  const start = toolCallId === null ? QUESTION : questionKey(toolCallId, '')
  const keys = [...cards.keys()].filter((key) => key.startsWith(start))
  const typed = keys.map((key) => cards.get(key)?.typed?.().trim() ?? '')
  for (const key of keys) cards.delete(key)
  return typed.filter((text) => text !== '')
}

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

  return {
    of(threadId: string | null): KeptCards {
      const cards = byThread.get(threadId) ?? new Map()
      byThread.delete(threadId)
      byThread.set(threadId, cards)
      if (byThread.size > KEPT_THREADS_LIMIT) forgetOldest()
      return cards
    },
    /** The server took a message: a card's own answer, or one that answers every open question. Returns what was typed. */
    answered(threadId: string, toolCallId: string | null): readonly string[] {
      const cards = byThread.get(threadId)
      return cards ? forgetQuestion(cards, toolCallId) : []
    },
    forget: (threadId: string) => void byThread.delete(threadId),
    holdsText: () => [...byThread.values()].some((cards) => [...cards.values()].some((card) => card.holdsText())),
  }
}
