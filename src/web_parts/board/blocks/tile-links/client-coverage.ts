import { isRecord } from '../../contract/bound-answer'

/** Stands in a payload that was read for all clients and covers some of them. */
export const A2UI_ALL_CLIENTS_COVERAGE_KEY = 'allClientsCoverage'

const NAMES_SHOWN = 3
const A2UI_ALL_CLIENTS_NOT_CONNECTED_LABEL = 'Not connected:'

export type ClientCoverage = {
  readonly covered: number
  readonly total: number
  /** The names of the clients left out. */
  readonly notConnected: readonly string[]
  /** One more sentence, from the server. */
  readonly partial?: string
}

export function a2uiAllClientsCoverage(payload: unknown): ClientCoverage | null {
  const record = isRecord(payload) ? payload[A2UI_ALL_CLIENTS_COVERAGE_KEY] : null
  if (!isRecord(record) || !Array.isArray(record.notConnected)) return null
  const { covered, total, notConnected, partial } = record
  if (!isWhole(covered) || !isWhole(total) || covered < 0 || covered >= total) return null
  const names = notConnected.filter((name) => typeof name === 'string')
  return { covered, total, notConnected: names, ...(typeof partial === 'string' && partial && { partial }) }
}

export function a2uiAllClientsCaption({ covered, total }: ClientCoverage): string {
  return `Covers ${covered} of ${total} clients.`
}

/** "Not connected: Harbour Hall, Alameda School, Sundial Hotels and 2 more", or nothing without names. */
export function a2uiNotConnectedLine({ notConnected }: ClientCoverage): string | null {
  const shown = notConnected.slice(0, NAMES_SHOWN)
  if (shown.length === 0) return null
  const more = notConnected.length - shown.length
  return `${A2UI_ALL_CLIENTS_NOT_CONNECTED_LABEL} ${shown.join(', ')}${more > 0 ? ` and ${more} more` : ''}`
}

function isWhole(value: unknown): value is number {
  return Number.isInteger(value)
}
