/*
 * Draws a card with a list of findings, a severity dot and a title for each. The payload is
 * untyped, so `findingsIn` first looks for a list in it and `drawFinding` then reads each entry
 * defensively. The full list is kept beside the cut one because the footer needs both lengths.
 */
import { ChartCaption } from '../../charts/card/card-notes'
import { CardTitle } from '../../charts/card/card-title'
import { ChatCard } from '../../charts/card/chat-card'
import { isRecord } from '../../contract/bound-answer'
import { formatMetricValue } from '../../contract/figure-format'
import { textOrNull } from '../../contract/payload-readers'
import { SeverityDot } from '../severity-dot'

type FindingsViewProps = {
  readonly title?: string | undefined
  readonly data: unknown
  /** The most findings shown. */
  readonly limit?: number | undefined
}

/** What the agents found. */
export function FindingsView({ title = 'Findings', data, limit }: FindingsViewProps) {
  const all = findingsIn(data)
  const shown = limit === undefined ? all : all.slice(0, limit)
  return (
    <ChatCard>
      <div className="p-4">
        <CardTitle>{title}</CardTitle>
        {shown.length === 0 ? (
          <p className="text-muted">No findings.</p>
        ) : (
          <ul className="grid gap-2">{shown.map(drawFinding)}</ul>
        )}
        <TruncationFooter shown={shown.length} total={all.length} />
      </div>
    </ChatCard>
  )
}

/**
 * `findings` wins over `rows` whenever it is an array, even an empty one. A payload with neither
 * gives an empty list, which the card shows as "No findings."
 */
function findingsIn(data: unknown): readonly unknown[] {
  if (!isRecord(data)) return []
  if (Array.isArray(data.findings)) return data.findings
  return Array.isArray(data.rows) ? data.rows : []
}

/**
 * An entry that is no record still gets a line, with the fallback title. The place in the key
 * keeps keys distinct when ids are missing or repeated.
 */
function drawFinding(entry: unknown, place: number) {
  const finding = isRecord(entry) ? entry : {}
  return (
    <li key={`${textOrNull(finding.id)} ${place}`} className="flex items-start gap-2">
      <SeverityDot severity={textOrNull(finding.severity) ?? undefined} />
      <span className="min-w-0 wrap-anywhere">{textOrNull(finding.title) ?? 'Untitled finding'}</span>
    </li>
  )
}

/** For a list that is shown in part. */
function TruncationFooter({ shown, total }: { readonly shown: number; readonly total: number }) {
  // With 12 findings and a limit of 5 the footer counts 5 of 12; an uncut list has no footer.
  if (shown >= total) return null
  return (
    <ChartCaption>
      Showing {formatMetricValue(shown)} of {formatMetricValue(total)}
    </ChartCaption>
  )
}
