import type { Refused } from '../../backend/api/api-answer'
import type { Requests } from '../../backend/api/create-calls-requests'
import { isUnknownRoute, mapActionRefusal } from '../../backend/api/refusals'

const GONE_CODES = new Set(['not_found', 'space_not_found', 'folder_not_found', 'list_not_found'])

/** The refusals of changing and sharing places. An operation's `own` rule comes first. */
export function structureRefused<const Own = never>(requests: Requests, own?: (refused: Refused) => Own | null) {
  return mapActionRefusal(requests, (refused) => own?.(refused) ?? placeRefusal(refused))
}

function placeRefusal(refused: Refused) {
  const { status, code } = refused
  if (status === 409 && code === 'name_taken') return { status: 'name-taken' } as const
  if (isUnknownRoute(refused)) return { status: 'not-available' } as const
  return status === 404 || GONE_CODES.has(code ?? '') ? ({ status: 'not-found' } as const) : null
}

/** An own rule that gives each listed code of a 409 its status. */
export function conflicts<const Status extends string>(statuses: Readonly<Record<string, Status>>) {
  const byCode = new Map(Object.entries(statuses))
  return (refused: Refused) => {
    const status = refused.status === 409 ? byCode.get(refused.code ?? '') : undefined
    return status === undefined ? null : { status }
  }
}
