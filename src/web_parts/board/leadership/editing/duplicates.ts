/*
 * Tells whether a new name or role would put a person twice in one roster role or on one
 * production panel, and returns the sentence to show. `duplicateOf` finds the row being changed
 * and passes its role or panel to one of the two checks. These also work without an own row, and
 * then compare with all rows.
 */
import { type ProductionPanel, personKey, ROSTER_ROLES, type RosterRole } from '../model/agency-input'
import type { OverrideTarget } from '../overrides/leadership-override'
import { BOARD_ROSTER_ROLE_LABEL } from '../view/role-labels'
import type { BoardRowIndex } from './board-edit-index'

/** The keys of sheet rows hold names, so two rows of one person couldn't be told apart. */

const ROLES: readonly RosterRole[] = ROSTER_ROLES

/**
 * Two empty cells are no match: anything but text gives `false`.
 */
export function sameName(one: unknown, other: unknown): boolean {
  return typeof one === 'string' && typeof other === 'string' && personKey(one) === personKey(other)
}

/** Why a cell can't take a name or a role, or `null`. */
export function duplicateOf(rows: BoardRowIndex, target: OverrideTarget, value: unknown): string | null {
  if (typeof value !== 'string') return null
  const { entity, key, field } = target
  if (entity === 'roster') {
    const row = rows.roster.find((each) => each.key === key)
    if (!row) return null
    if (field === 'person') return rosterDuplicate(rows, value, row.role, key)
    // A role outside the known ones raises no objection here.
    const role = field === 'role' ? ROLES.find((each) => each === value) : undefined
    return role ? rosterDuplicate(rows, row.person, role, key) : null
  }
  const card = entity === 'production' && field === 'person' ? rows.production.find((each) => each.key === key) : null
  return card ? productionDuplicate(rows, value, card.panel, key) : null
}

/** `ownKey` names the row that is being changed. */
export function rosterDuplicate(
  { roster }: BoardRowIndex,
  person: string,
  role: RosterRole | null,
  ownKey?: string,
): string | null {
  // The own row is left out, or typing its name again would be refused. One person may hold two
  // different roles; rows without a role clash only with each other.
  const isTaken = roster.some((row) => row.key !== ownKey && row.role === role && sameName(row.person, person))
  if (!isTaken) return null
  return `${person.trim()} is already on the roster${role ? ` as ${BOARD_ROSTER_ROLE_LABEL[role]}` : ''}.`
}

export function productionDuplicate(
  { production }: BoardRowIndex,
  person: string,
  panel: ProductionPanel,
  ownKey?: string,
): string | null {
  const isTaken = production.some((row) => row.key !== ownKey && row.panel === panel && sameName(row.person, person))
  return isTaken ? `${person.trim()} is on this team already.` : null
}
