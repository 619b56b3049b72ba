import { ownEntry } from '../../contract/surface-spec'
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
  return ownEntry(SOURCE_REGISTRY, source)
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

/** The connector that an attached file was exported from, as its entry says. */
export function uploadedFileOrigin(
  source: string,
  params: Readonly<Record<string, unknown>> | undefined,
): string | null {
  const origin = source === 'dataset.user' ? params?.exported_from : null
  return typeof origin === 'string' && origin ? origin : null
}

/** Whether the server can read a source. */
export function isSourceAvailable(source: string): boolean {
  return isDataSourceId(source)
}

/**
 * Whether a source is read the same way for every measure and axis.
 *
 * @public
 */
export function payloadIgnoresBlockMeasure(source: string): boolean {
  return sourceEntryOf(source)?.payloadIgnoresBlockMeasure === true
}

/**
 * Whether a source is read the same way for charts over time and by category.
 *
 * @public
 */
export function payloadIgnoresChartKind(source: string): boolean {
  return sourceEntryOf(source)?.payloadIgnoresChartKind === true
}

/** Why a figure has no small line under it. */
export function notPlottableReason(source: string): string {
  return `${sourceLabelOrId(source)} does not report this figure over time, so there is no line to draw under it.`
}
