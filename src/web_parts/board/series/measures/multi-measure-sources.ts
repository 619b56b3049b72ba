import { isSourceAvailable } from '../../data/registry/source-registry'

/**
 * Their rates are shares that can pass 1, and no column's name says so. Only the one measure that the payload answers is
 * read right.
 */
export const SINGLE_MEASURE_ONLY_SOURCES: ReadonlySet<string> = new Set(['harvest.capacity', 'workload.distribution'])

/** The live sources that send several measures over one axis of time. */
export const MULTI_MEASURE_PAYLOAD_SOURCES: readonly string[] = ['quickbooks.report', 'klaviyo.revenue']

export const AVAILABLE_MULTI_MEASURE_PAYLOAD_SOURCES = MULTI_MEASURE_PAYLOAD_SOURCES.filter(isSourceAvailable)
