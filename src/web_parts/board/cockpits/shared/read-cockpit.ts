import type { BoardFetch } from '../../contract/board-fetch'

/** For whom a cockpit is drawn. */
export type CockpitFacing = string

export const INTERNAL_FACING: CockpitFacing = 'internal'

export class CockpitReadFailed extends Error {
  override readonly name = 'CockpitReadFailed'
  readonly status: number

  constructor(status: number) {
    super(`The cockpit read was refused with status ${status}`)
    this.status = status
  }
}

/** The answer's body. Throws a `CockpitReadFailed` for a refusal, and a `TypeError` when no answer came. */
export async function fetchCockpitRead(
  send: BoardFetch,
  endpoint: string,
  facing: CockpitFacing,
  workspaceId: string,
  signal: AbortSignal,
): Promise<unknown> {
  const response = await send(`${endpoint}?${new URLSearchParams({ facing, workspaceId })}`, { signal })
  if (!response.ok) throw new CockpitReadFailed(response.status)
  return response.json()
}
