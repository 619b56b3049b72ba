/*
 * Serves the cards a person has on the overview of a space or folder, and the routes that save,
 * add, change, remove and reorder them. The cards sit in one map per platform state, and an absent
 * entry means that the person has not saved a layout there. Until then a read shows starting cards
 * with null ids; saving the layout or adding a first card stores them with real ids. From then on
 * the card routes change the stored array in place. Each route passes through withPlace before it
 * reaches the map.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { OVERVIEW_CARD_TYPES } from '../../../../src/bridge/tasks/task-pages'
import { type Answer, type Caller, empty, json, type ProductRoute, withBody } from '../../route'
import { defineStore, type PlatformState } from '../../state'
import { hasRole, NOT_FOUND, TASKS, withPlace } from '../task-access'
import { overviewData } from './overview-data'

/**
 * `position` and `config` can be written because the routes change stored cards in place. The id
 * stays fixed, as it is how a card is addressed.
 */
type Card = { readonly id: string; readonly cardType: string; position: number; config: object }

const config = z.record(z.string(), z.unknown())
/**
 * Only a new card may leave out its config and get an empty one. The PATCH route uses the plain
 * schema, so there a config is required.
 */
const newCardSchema = z.object({ cardType: z.string().min(1).max(64), config: config.default({}) })

/** By person and place. Nobody has any before they open the Overview. */
const overviewCards = defineStore(() => new Map<string, Card[]>())

/** The Overview of a space or a folder. Its cards belong to a person. */
export function overviewRoutes(state: PlatformState): ProductRoute[] {
  // Registers the same six routes twice, once under `spaces/` and once under `folders/`.
  return (['space', 'folder'] as const).flatMap((kind) => overviewRoutesOf(state, kind))
}

function overviewRoutesOf(state: PlatformState, kind: 'space' | 'folder'): ProductRoute[] {
  const base = `${TASKS}/${kind}s/:id/overview`
  const keyOf = ({ person }: Caller, placeId: string | undefined) => `${person.id}/${placeId}`
  const cardsOf = (caller: Caller, placeId: string | undefined) => overviewCards(state).get(keyOf(caller, placeId))

  function overview(caller: Caller, placeId: string | undefined): Answer {
    return withPlace(state, caller, { kind, id: placeId }, (place, store) => {
      // Vemra hasn't given everybody the new Overview yet.
      if (caller.workspace.id === state.company.workspaces.quietSchools.id) {
        return json({ overview: { redesign: false } })
      }
      // Undefined means never saved. A person who deleted the last card has an empty array, which
      // still counts as a saved layout and doesn't bring the starting cards back.
      const cards = cardsOf(caller, placeId)
      return json({
        overview: {
          redesign: true,
          cards: cards ?? startingCards(() => null),
          layoutSaved: cards !== undefined,
          canCreateList: hasRole(caller, place, 'member'),
          data: overviewData(state, caller, store, place),
        },
      })
    })
  }

  function withCard(
    caller: Caller,
    { id, cardId }: Readonly<Record<string, string>>,
    answer: (card: Card, cards: Card[]) => Answer,
  ): Answer {
    return withPlace(state, caller, { kind, id }, () => {
      // Before a layout is saved there is nothing to address, so any card id gives NOT_FOUND.
      const cards = cardsOf(caller, id) ?? []
      const card = cards.find((candidate) => candidate.id === cardId)
      return card ? answer(card, cards) : NOT_FOUND
    })
  }

  return [
    { method: 'GET', path: base, answer: (request) => overview(request, request.params.id) },
    {
      method: 'POST',
      path: `${base}/layout`,
      answer(request) {
        const { id } = request.params
        return withPlace(state, request, { kind, id }, () => {
          // Saving again keeps the cards that are there, with their ids.
          if (!cardsOf(request, id)) overviewCards(state).set(keyOf(request, id), startingCards(randomUUID))
          return overview(request, id)
        })
      },
    },
    {
      method: 'POST',
      path: `${base}/cards`,
      answer: withBody(newCardSchema, (request) =>
        withPlace(state, request, { kind, id: request.params.id }, () => {
          // Adding a card before saving stores the starting cards too, or they would vanish from
          // the next read. With four of them, the new card gets position 4.
          const cards = cardsOf(request, request.params.id) ?? startingCards(randomUUID)
          const card = { ...request.body, id: randomUUID(), position: cards.length }
          overviewCards(state).set(keyOf(request, request.params.id), [...cards, card])
          return json({ card }, 201)
        }),
      ),
    },
    {
      method: 'PATCH',
      path: `${base}/cards/:cardId`,
      answer: withBody(z.object({ config }), (request) =>
        withCard(request, request.params, (card) => {
          // The config is replaced as a whole, not merged with the old one.
          card.config = request.body.config
          return json({ card })
        }),
      ),
    },
    {
      method: 'DELETE',
      path: `${base}/cards/:cardId`,
      answer: (request) =>
        withCard(request, request.params, (card, cards) => {
          cards.splice(cards.indexOf(card), 1)
          return empty(204)
        }),
    },
    {
      method: 'POST',
      path: `${base}/cards/:cardId/reorder`,
      answer: withBody(z.object({ beforeId: z.string() }), (request) =>
        withCard(request, request.params, (card, cards) => {
          const to = cards.findIndex(({ id }) => id === request.body.beforeId)
          if (to < 0) return NOT_FOUND
          // The moved card takes the place of the named one, whichever way it came.
          cards.splice(cards.indexOf(card), 1)
          // `to` was found before the card was taken out. In A B C D, moving A to C (2) gives B C
          // A D, and moving D to B (1) gives A D B C.
          cards.splice(to, 0, card)
          for (const [at, one] of cards.entries()) one.position = at
          return json({ ok: true })
        }),
      ),
    },
  ]
}

/**
 * Null ids serve the unsaved preview; random ones make cards that can be stored.
 */
function startingCards<Id extends string | null>(newId: () => Id) {
  return OVERVIEW_CARD_TYPES.map((cardType, position) => ({ id: newId(), cardType, position, config: {} }))
}
