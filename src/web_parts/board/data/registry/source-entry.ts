import type { z } from 'zod'

/** A read param whose value has to belong to the workspace. */
export type WorkspaceBoundParam =
  | { readonly param: string; readonly kind: 'client' }
  | { readonly param: string; readonly kind: 'connector_account'; readonly connectorType: string }

/** One source that the server can read for a board. */
export type SourceEntry = {
  /**
   * "rows" have columns, which can be totalled and charted by. Everything else is a "figure": a single one, a grid of
   * cells, or a board that is drawn as a whole.
   */
  readonly payload: 'rows' | 'figure'
  /** Tells agents what it reads, with which params, and how a card over it is drawn. */
  readonly description?: string
  /** Without one, any record passes. */
  readonly paramsSchema?: z.ZodType
  /** The source is read the same way every time, so that params are refused. */
  readonly takesNoParams?: true
  readonly workspaceBoundParams?: readonly WorkspaceBoundParam[]
  readonly requiresConnector: boolean
  readonly connectorType?: string
  /** A sample's cards are marked as such. */
  readonly origin: 'live' | 'file' | 'sample'
  /** One read serves every card over the same params, whatever it draws. */
  readonly payloadIgnoresBlockShape?: true
  /** One read serves every measure and axis. */
  readonly payloadIgnoresBlockMeasure?: true
  /** One read serves charts over time and by category. */
  readonly payloadIgnoresChartKind?: true
}

export type SourceEntries = Readonly<Record<string, SourceEntry>>

export function connectorSource(
  connectorType: string,
  payload: SourceEntry['payload'],
  more: Partial<SourceEntry> = {},
): SourceEntry {
  return { payload, requiresConnector: true, connectorType, origin: 'live', ...more }
}

/** A source that reads what the workspace itself holds. */
export function workspaceSource(payload: SourceEntry['payload'], more: Partial<SourceEntry> = {}): SourceEntry {
  return { payload, requiresConnector: false, origin: 'live', ...more }
}
