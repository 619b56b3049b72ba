import type { ConnectorSlug } from './connector-slug'
import type { MetricResult } from './metric-result'
import type { OracleInputs } from './oracle-inputs'

/** How a figure prints. A result in "ratio" prints as a percentage times 100, one in "percent" as it is. */
export type MetricOutputUnit = 'count' | 'currency' | 'percentage' | 'duration'

export type PriorPeriodVariant = 'prior_period' | 'prior_year'

/** Which metric a sibling repeats, and how far back. */
export interface PriorPeriodDescriptor {
  readonly baseKey: string
  readonly variant: PriorPeriodVariant
  readonly monthsBack: number
}

/** One window's inputs, with the results of the metrics that the entry's `deps` name. */
export interface MetricRun {
  readonly inputs: OracleInputs
  readonly results: ReadonlyMap<string, MetricResult>
}

export interface MetricEntry {
  readonly key: string
  readonly label: string
  readonly description: string
  /** Further lower-case phrases that name this metric on a slide. */
  readonly synonyms: readonly string[]
  readonly unit: MetricOutputUnit
  readonly source: { readonly connector: ConnectorSlug }
  readonly requiredInput?: keyof OracleInputs
  /** Only for the playbooks of agents: no picker lists it. */
  readonly playbookOnly?: true
  readonly deps: readonly string[]
  readonly goodDirection?: 'up' | 'down'
  readonly neverNegative?: boolean
  readonly compute: (run: MetricRun) => MetricResult
  /** Belongs to the conversion part of a report. */
  readonly cro?: true
  /** Belongs to the retention part of a report. */
  readonly retention?: true
  readonly priorPeriodEligible?: true
  readonly priorPeriodSiblings?: true
  readonly priorPeriodOf?: PriorPeriodDescriptor
}

/** What people and the resolver need to know of a metric. */
export interface MetricIdentity {
  readonly key: string
  readonly label: string
  readonly description: string
  readonly synonyms: readonly string[]
  readonly connector: ConnectorSlug
  readonly unit: MetricOutputUnit
  readonly neverNegative?: boolean
}

/** One row of a list of metrics. */
export interface ConsumerRow {
  readonly heading: string
  readonly metricKey: string
}

export interface ConsumerPlacement {
  readonly order: number
  readonly heading: string
}
