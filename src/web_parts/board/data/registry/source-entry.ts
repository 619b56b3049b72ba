import type { z } from 'zod'

/** A read param whose value has to belong to the workspace. */
export type WorkspaceBoundParam =
  | { readonly param: string; readonly kind: 'client' }
  | { readonly param: string; readonly kind: 'connector_account'; readonly connectorType: string }

/** One source that the server can read for a board. */
export type SourceEntry = {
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

export function connectorSource(connectorType: string, more: Partial<SourceEntry> = {}): SourceEntry {
  return { requiresConnector: true, connectorType, origin: 'live', ...more }
}

/** A source that reads what the workspace itself holds. */
export function workspaceSource(more: Partial<SourceEntry> = {}): SourceEntry {
  return { requiresConnector: false, origin: 'live', ...more }
}
