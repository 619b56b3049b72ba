/*
 * Draws the card of one agent mark from plain values, without touching the editor. The caller
 * finds the mark, settles the agent's name and places the card; this turns the confidence into a
 * percentage for text, label and bar, and lists the sources if there are some.
 */
import { clamp } from '../../../bridge/clamp'
import type { StoredMark } from './mark-ranges'

const MARK_COPY = {
  // The card's accessible name, for example "Agent edit by Scout, 56% confidence".
  label: (agentName: string, percent: number) => `Agent edit by ${agentName}, ${percent}% confidence`,
  confidence: (percent: number) => `${percent}% confidence`,
  source: 'Source',
  otherSource: 'Other',
}
/**
 * Keyed by a source's `type`. A type without an entry is still listed, as 'Other'.
 */
const SOURCE_LABELS: ReadonlyMap<string, string> = new Map([
  ['call', 'Call'],
  ['document', 'Document'],
  ['task', 'Task'],
  ['finding', 'Finding'],
  ['url', 'Link'],
])

/**
 * The name comes separately because a mark may lack one, and the caller then supplies a
 * substitute.
 */
type Props = Pick<StoredMark, 'confidence' | 'sourceRefs'> & { readonly agentName: string }

/** The card of a mark: which agent wrote it, how sure it was, and what it drew on. */
export function AgentMarkPopover({ agentName, confidence, sourceRefs }: Props) {
  // 0.555 becomes 56. The limits keep a value outside 0 to 1 from giving an odd sentence or a bar
  // wider than its track: 1.2 would be 120 and shows as 100.
  const percent = clamp(Math.round(confidence * 100), 0, 100)
  // The bar is hidden from screen readers, since the percentage is there as text. A source shows
  // its `value`, or its `id` if it has none, so a call with the id c1 reads "Call c1".
  return (
    <div
      role="tooltip"
      aria-label={MARK_COPY.label(agentName, percent)}
      className="grid w-72 grid-cols-1 gap-2 rounded-menu border border-border bg-elevated p-3 shadow-float"
    >
      <div className="flex items-baseline justify-between gap-3">
        <span className="truncate type-strong">{agentName}</span>
        <span className="shrink-0 text-muted tabular-nums type-caption">{MARK_COPY.confidence(percent)}</span>
      </div>
      <div aria-hidden className="h-1 overflow-hidden rounded-full bg-border">
        <div className="h-full rounded-full bg-info" style={{ width: `${percent}%` }} />
      </div>
      {sourceRefs.length > 0 && (
        <div className="mt-1">
          <p className="text-muted type-label">{MARK_COPY.source}</p>
          <ul className="mt-1 grid grid-cols-1 gap-0.5 type-caption wrap-anywhere">
            {sourceRefs.map(({ type, id, value }) => (
              <li key={`${type} ${id} ${value}`}>
                <span className="text-muted">{SOURCE_LABELS.get(type) ?? MARK_COPY.otherSource}</span> {value ?? id}
              </li>
            ))}
          </ul>
        </div>
      )}
    </div>
  )
}
