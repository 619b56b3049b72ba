/*
 * Keeps an Overview's cards in state and saves each change to the server. `configure`, `remove`
 * and `move` change the state first and then call `send`; `add` waits, since the server gives the
 * id. The requests of one Overview share a queue, so they arrive in the order they were made.
 * After a failed `remove` or `move` that one card is put back, and changes made to others in the
 * meantime stay.
 */
import { useMemo, useState } from 'react'
import { z } from 'zod'
import type { OverviewCardType } from '../../../bridge/tasks/task-pages'
import { beginWork } from '../../../renderer/shared/unsent/begin-work'
import { createTurns } from '../../../renderer/shared/unsent/create-turns'
import { useLatest } from '../../../renderer/shared/use-latest'
import { useToast } from '../../kit/overlays/toasts'
import { describeWriteFailure, reportFailure } from '../../runtime/failures/describe-failure'
import { changeOk } from '../../runtime/relay/request-ok'
import { sentRecord } from '../sent-records'
import { ADD_UNREADABLE, CARD_FAILURES } from './overview-copy'
import type { CardConfig, OverviewCard } from './overview-read'

/** Whose cards they are. */
export type OverviewPlace =
  | { readonly kind: 'space'; readonly spaceId: string }
  | { readonly kind: 'folder'; readonly spaceId: string; readonly folderId: string }

/**
 * The id is the one thing the answer must have. `cardType` isn't read from it, because the caller
 * knows it.
 */
const addedSchema = z.object({
  card: z.object({ id: z.string(), position: z.number().catch(0), config: sentRecord.catch({}) }),
})

/** The cards of an Overview. Each change shows at once and is saved behind. */
export function useOverviewCards(scope: OverviewPlace, initialCards: readonly OverviewCard[]) {
  const [cards, setCards] = useState(initialCards)
  const [inTurn] = useState(createTurns)
  // Lets the actions read the current cards without depending on them, so they aren't rebuilt
  // whenever a card changes.
  const latest = useLatest(cards)
  const { showToast } = useToast()
  // A string, so a new `scope` object with the same ids doesn't rebuild the actions.
  const place = scope.kind === 'folder' ? `folders/${scope.folderId}` : `spaces/${scope.spaceId}`

  const changes = useMemo(() => {
    const collection = `/api/${place}/overview/cards`

    /** Null when it failed, which is said. A card's place depends on the changes before it, so they keep their order. */
    async function send(
      action: keyof typeof CARD_FAILURES,
      method: 'POST' | 'PATCH' | 'DELETE',
      path: string,
      body?: object,
    ) {
      // Begun before the wait in the queue, so the request goes to the workspace in which the
      // change was made. If that work is over when its turn comes, nothing is sent and the result
      // is null.
      const begun = beginWork()
      try {
        // The `await` is needed: without it a rejection would pass by the `catch` below.
        return await inTurn(collection, async () =>
          begun.isOver() ? null : changeOk(method, collection + path, begun.workspaceId, body),
        )
      } catch (error) {
        const { failed, maybe } = CARD_FAILURES[action]
        const message = describeWriteFailure(failed, maybe, error, { context: `spaces.overview_card_${action}` })
        if (!begun.isOver()) showToast({ message, tone: 'error' })
        return null
      }
    }

    return {
      async add(cardType: OverviewCardType) {
        const response = await send('add', 'POST', '', { cardType })
        // Null means that `send` has already dealt with it.
        if (!response) return
        // A body that isn't JSON becomes null, fails the schema, and so takes the same path as one
        // without a card.
        const added = addedSchema.safeParse(await response.json().catch(() => null)).data
        // Adds to the cards as they are now, which may have changed during the wait. The new card
        // goes last, whatever its `position` is.
        if (added) return setCards((all) => [...all, { ...added.card, cardType }])
        reportFailure(new Error('add answered without a card'), { context: 'spaces.overview_card_add' })
        showToast({ message: ADD_UNREADABLE, tone: 'error' })
      },

      /** Gets all settings of the card. They stay on screen if the save fails. */
      configure(id: string, config: CardConfig) {
        setCards((all) => all.map((card) => (card.id === id ? { ...card, config } : card)))
        void send('save', 'PATCH', `/${id}`, { config })
      },

      async remove(id: string) {
        // Read before the state changes, so it still holds the card and its neighbours for
        // `withCardBack`.
        const before = latest.current
        setCards((all) => all.filter((card) => card.id !== id))
        if (!(await send('remove', 'DELETE', `/${id}`))) setCards((all) => withCardBack(all, before, id))
      },

      /** Gives the card the place of another. */
      async move(id: string, targetId: string) {
        const before = latest.current
        setCards((all) => withCardMoved(all, id, targetId))
        const moved = await send('move', 'POST', `/${id}/reorder`, { beforeId: targetId })
        if (!moved) setCards((all) => withCardBack(all, before, id))
      },
    }
  }, [place, latest, showToast, inTurn])
  return { cards, ...changes }
}

/**
 * `to` is looked up before the card is taken out, so a card moved forward lands behind its target
 * and one moved back lands before it. From abcd, a to c gives bcad, and d to b gives adbc. If
 * either id is missing, the same array comes back and nothing changes.
 */
export function withCardMoved(cards: readonly OverviewCard[], id: string, targetId: string): readonly OverviewCard[] {
  const from = cards.findIndex((card) => card.id === id)
  const to = cards.findIndex((card) => card.id === targetId)
  const moved = cards[from]
  return moved && to >= 0 ? cards.toSpliced(from, 1).toSpliced(to, 0, moved) : cards
}

/** Puts one card back where it was: before the next one that is still there. Other changes made since stay. */
export function withCardBack(
  cards: readonly OverviewCard[],
  before: readonly OverviewCard[],
  id: string,
): readonly OverviewCard[] {
  const at = before.findIndex((card) => card.id === id)
  // The card's present form comes first, so settings changed since the move are kept. A removed
  // card is no longer there and is taken from `before`.
  const card = cards.find((present) => present.id === id) ?? before[at]
  if (!card) return cards
  const others = cards.filter((present) => present.id !== id)
  // With abcd before and c removed since, b goes back before d. If no later card is left, it goes
  // to the end.
  const next = before.slice(at + 1).find((later) => others.some((other) => other.id === later.id))
  return others.toSpliced(next ? others.findIndex((other) => other.id === next.id) : others.length, 0, card)
}
