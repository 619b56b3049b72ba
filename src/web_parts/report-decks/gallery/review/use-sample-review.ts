/*
 * Keeps the deck's changes and the review session in React state, and derives the printed spots
 * and the spots under review from them. Decisions, undo and added spots go through send, which
 * applies a patch to the session alone. Edits and registrations go through changeDeck, which
 * replaces the changes and then drops decisions that no longer have a spot.
 */
import { useMemo, useState } from 'react'
import type { HighlightTarget } from '../../layers/highlight/highlight-target'
import { decisionPatch, lastOperation, undoPatch } from '../../review/session/review-operations'
import { type RowDisposition, sameSessionDisposition, UNRESOLVED } from '../../review/session/review-proposal'
import {
  applyReviewSessionPatch,
  dropVanishedDecisions,
  type LivePopulation,
  type ReviewSessionPatch,
} from '../../review/session/session-patch'
import { emptyReviewSession, type ReviewSessionPayload } from '../../review/session/session-payload'
import type { DeckChanges } from './deck-layout'
import { type DeckSpot, deckSpots, isInReview, type ReviewSpot, reviewSpots } from './deck-rows'
import { EARLIER_DECISIONS, EARLIER_EDITS, SAMPLE_DECK } from './sample-deck'

/** A review that lives in the page alone. The real one is stored by the server, with the same two functions. */
export function useSampleReview() {
  // The functions are passed, not called, so React uses them for the initial state only.
  const [changes, setChanges] = useState(earlierChanges)
  const [session, setSession] = useState(earlierSession)
  const [refusal, setRefusal] = useState<string | null>(null)
  const printed = useMemo(() => deckSpots(changes), [changes])
  const spots = useMemo(() => reviewSpots(printed, changes, session), [printed, changes, session])

  function send(patch: ReviewSessionPatch) {
    // Works on the session of this render, so a handler should put all it decides into one patch,
    // as decide does. A refused patch leaves the session as it was.
    const outcome = applyReviewSessionPatch(session, patch)
    setRefusal(outcome.status === 'refused' ? outcome.reason : null)
    if (outcome.status === 'applied') setSession(outcome.session)
  }
  /** Changes the deck itself, and forgets the decisions about what has left it. */
  function changeDeck(next: DeckChanges) {
    setChanges(next)
    // Computed from next, because the changes in state are still the old ones until the next
    // render.
    setSession(dropVanishedDecisions(session, populationOf(deckSpots(next), session)))
  }
  /** Puts another field in this one's place, or the printed text. */
  function register(tokenName: string, token: string | null) {
    // Copies, because the state must not be mutated: the first edits object is the shared
    // EARLIER_EDITS, and the memos above recompute only for a new changes object.
    const registrations = new Map(changes.registrations)
    const edits = { ...changes.edits }
    // A spot without a token goes by its printed text. All spots of that name change together.
    for (const { id, element } of spots.filter(({ proposal }) => (proposal.token ?? proposal.find) === tokenName)) {
      if (token === null) registrations.delete(id)
      else registrations.set(id, token)
      // Edits are kept for a whole text, so this also drops what was typed over its other figures.
      delete edits[element.id] // The marker stands there again, or the printed text.
    }
    changeDeck({ registrations, edits })
  }

  return {
    changes,
    session,
    refusal,
    printed,
    spots,
    decide(decided: readonly ReviewSpot[], disposition: RowDisposition) {
      // An undecided row counts as UNRESOLVED. Rows that already hold this disposition are left
      // out, and if none remain, no operation is recorded.
      const changed = decided.filter(({ row }) => !sameSessionDisposition(row.held ?? UNRESOLVED, disposition))
      if (changed.length === 0) return
      const operation = { id: crypto.randomUUID(), at: new Date(), kind: disposition.kind }
      send(
        decisionPatch(
          changed.map(({ row }) => row),
          disposition,
          operation,
        ),
      )
    },
    canUndo: lastOperation(session) !== undefined,
    undo() {
      const last = lastOperation(session)
      // Rows are looked up among the present spots; one that has left the deck gives undefined.
      if (last) send(undoPatch(last, (spotId) => spots.find(({ id }) => id === spotId)?.row))
    },
    addSpot(target: HighlightTarget, id: string) {
      const { text: find, slideIndex, objectId } = target
      // Lists the earlier additions as well, not just the new one.
      send({ addedSpots: [...session.addedSpots, { id, find, slideIndex, objectId }] })
    },
    saveEdit(objectId: string, after: string) {
      changeDeck({ ...changes, edits: { ...changes.edits, [objectId]: { after } } })
    },
    register,
  }
}

function earlierChanges(): DeckChanges {
  const figures = SAMPLE_DECK.flatMap(({ texts }) => texts.flatMap((text) => text.figures))
  const registrations = figures.flatMap(({ id, registeredToken }) =>
    registeredToken ? [[id, registeredToken] as const] : [],
  )
  // 'email-click' starts with both a registered field and an edit over its text.
  return { registrations: new Map(registrations), edits: EARLIER_EDITS }
}

function earlierSession(): ReviewSessionPayload {
  const outcome = applyReviewSessionPatch(emptyReviewSession(), EARLIER_DECISIONS)
  // If the earlier decisions are refused, the review starts empty.
  return outcome.status === 'applied' ? outcome.session : emptyReviewSession()
}

function populationOf(spots: readonly DeckSpot[], session: ReviewSessionPayload): LivePopulation {
  const included = spots.filter((spot) => isInReview(spot, session))
  const finds = [...new Set(included.map(({ figure }) => figure.find))]
  // Spots with the same find are listed together, as with 'sales-orders', 'summary-orders' and
  // 'summary-customers'.
  const idsOf = (find: string) => included.filter(({ figure }) => figure.find === find).map(({ figure }) => figure.id)
  return { finds, spotsByFind: Object.fromEntries(finds.map((find) => [find, idsOf(find)])) }
}
