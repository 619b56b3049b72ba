/*
 * Shows the card in four statuses that have no meetings and once with an empty list, then the
 * button for a new call.
 */
import { Specimen } from '../../shared/gallery/specimen'
import { NewCallButton } from '../library/column/new-call-button'
import { AgendaCard } from './agenda-card'

export const TITLE = 'The agenda'

/**
 * `as const` keeps the literal types, so that each entry fits the `status` of the card's state.
 */
const STATUSES = ['checking', 'calendar-not-connected', 'calendar-reconnect', 'unavailable'] as const

export function Section() {
  return (
    <>
      <div className="grid items-start gap-3 lg:grid-cols-2">
        {STATUSES.map((status) => (
          <AgendaCard key={status} state={{ status }} />
        ))}
        <AgendaCard state={{ status: 'on', meetings: [] }} />
      </div>
      <Specimen title="new call">
        <NewCallButton />
      </Specimen>
    </>
  )
}
