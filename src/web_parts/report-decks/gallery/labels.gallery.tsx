/*
 * Tries out the metric label resolver on a label that is typed in or picked from a row of samples.
 * All inputs sit in one state record, and each render hands them to resolveMetricLabel and prints
 * the verdict, its reason and the suggestions in the order they come back. A sample button
 * replaces only the label, so the client, period and cell stay in place as context for the next
 * sample.
 */
import { useState } from 'react'
import { Pill } from '../../../renderer/shared/controls/pill'
import type { Tone } from '../../../renderer/shared/controls/tone-class'
import { TextField } from '../../../renderer/shared/fields/text-field'
import { connectorDisplayName } from '../../board/charts/presentation'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { metricIdentity } from '../registry/metric-registry'
import type { LabelResolution, MetricSuggestion } from '../resolver/label-records'
import { resolveMetricLabel } from '../resolver/resolve-metric-label'

const FIELDS = {
  label: 'Label',
  client: 'Client',
  period: 'Report’s period',
  cell: 'Cell',
  header: 'Column header',
} as const
type Field = keyof typeof FIELDS
/**
 * String keys are listed in the order they are written, so the order of FIELDS is also the order
 * of the inputs on the page.
 */
const NAMES = Object.keys(FIELDS) as Field[] // The keys of a constant.

/**
 * Each text doubles as a React key, so it may stand here only once. 'constructor' is a name that
 * plain objects inherit, so a lookup by label that also read inherited properties would show here.
 */
const LABELS = [
  'Sessions',
  'CTR',
  'Clicks',
  'Subscriber count',
  'Revenue (Email)',
  'Revenue last year',
  'February revenue',
  'Revenue vs last month',
  'Sessions (from 18,200)',
  '% Returning customers',
  'Tidewell revenue',
  'Churn rate last year',
  'Wholesale revenue',
  'ROAS',
  'Revenue YTD',
  'constructor',
]

/**
 * The record is keyed by the resolver's own verdict type, so a new verdict doesn't compile until
 * it has a text and a tone here.
 */
const VERDICTS: Readonly<Record<LabelResolution['verdict'], { readonly text: string; readonly tone: Tone }>> = {
  resolved: { text: 'Resolved', tone: 'green' },
  ambiguous: { text: 'Ambiguous', tone: 'amber' },
  'no-fit': { text: 'No fit', tone: 'gray' },
}

export const TITLE = 'Which metric a label means'

export function Section() {
  const [values, setValues] = useState<Readonly<Record<Field, string>>>({
    label: 'Revenue (Email)',
    client: 'Tidewell',
    period: 'March 2026',
    cell: '',
    header: '',
  })
  // The update starts from the current record rather than the rendered one, so two changes in one
  // batch don't undo each other.
  const change = (field: Field, value: string) => setValues((current) => ({ ...current, [field]: value }))
  const { label, client, period, cell, header } = values
  // The facts are left out altogether while the cell is empty, so a column header typed without a
  // cell has no effect on the answer.
  const answer = resolveMetricLabel({
    label,
    context: { brief: { client, period } },
    ...(cell && { facts: { value: cell, columnHeader: header } }),
  })
  return (
    <div className="grid gap-6">
      <div className="grid gap-4 sm:grid-cols-3">
        {NAMES.map((field) => (
          <TextField
            key={field}
            label={FIELDS[field]}
            value={values[field]}
            onChange={(event) => change(field, event.target.value)}
          />
        ))}
      </div>
      <div className="flex flex-wrap gap-2">
        {LABELS.map((sample) => (
          <FoundationButton key={sample} size="sm" onClick={() => change('label', sample)}>
            {sample}
          </FoundationButton>
        ))}
      </div>
      <div className="grid min-h-80 content-start gap-4">
        <div role="status" className="grid max-w-[68ch] justify-items-start gap-2">
          <Pill tone={VERDICTS[answer.verdict].tone}>{VERDICTS[answer.verdict].text}</Pill>
          <p className="wrap-anywhere">{answer.reason}</p>
        </div>
        <ol aria-label="Suggestions" className="grid gap-3">
          {answer.suggestions.map((suggestion) => (
            <Suggestion key={suggestion.token} suggestion={suggestion} />
          ))}
        </ol>
      </div>
    </div>
  )
}

/**
 * A token that the registry doesn't know is still listed: the token itself serves as the heading,
 * and the caption holds just the confidence without a connector.
 */
function Suggestion({ suggestion: { token, confidence, reason } }: { suggestion: MetricSuggestion }) {
  const metric = metricIdentity(token)
  return (
    <li className="grid max-w-[68ch]">
      <span className="type-strong">{metric?.label ?? token}</span>
      <span className="text-secondary type-caption">
        {metric && `${connectorDisplayName(metric.connector)} · `}
        {confidence}
      </span>
      <span className="wrap-anywhere text-secondary">{reason}</span>
    </li>
  )
}
