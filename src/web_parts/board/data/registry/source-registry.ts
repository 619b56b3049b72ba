import { sourceLabelOrId } from '../sources/source-labels'
import { AGENCY_SOURCES } from './agency-sources'
import { CONNECTOR_SOURCES } from './connector-sources'
import { DATASET_SOURCES } from './dataset-sources'
import type { SourceEntries, SourceEntry } from './source-entry'
import { WORKSPACE_SOURCES } from './workspace-sources'

/** Every source that a board can name. `source-labels.ts` has what people read for each. */
export const SOURCE_REGISTRY: SourceEntries = {
  ...DATASET_SOURCES,
  ...CONNECTOR_SOURCES,
  ...WORKSPACE_SOURCES,
  ...AGENCY_SOURCES,
}

export function sourceEntryOf(source: string): SourceEntry | undefined {
  return Object.hasOwn(SOURCE_REGISTRY, source) ? SOURCE_REGISTRY[source] : undefined
}

export function isDataSourceId(source: string): boolean {
  return sourceEntryOf(source) !== undefined
}

export function dataSourceOrigin(source: string): SourceEntry['origin'] | undefined {
  return sourceEntryOf(source)?.origin
}

export function sourceConnectorType(source: string): string | undefined {
  return sourceEntryOf(source)?.connectorType
}

/** The connector of the uploaded file that an entry reads. */
// Not built yet.
export function uploadedFileOrigin(
  _source: string,
  _params: Readonly<Record<string, unknown>> | undefined,
): string | null {
  return null
}

/** Why a figure has no small line under it. */
export function notPlottableReason(source: string): string {
  return `${sourceLabelOrId(source)} does not report this figure over time, so there is no line to draw under it.`
}
