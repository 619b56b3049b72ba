/*
 * Shows a call's summary, or else one line that says why there is none. Text wins over the status:
 * a summary is shown even if its section isn't ok. Without text, a status other than ok gives its
 * reason, and a missing or ok status gives the plain empty note. Notes for the section's flags
 * follow in each case.
 */
import type { SectionStatus } from '../../../bridge/calls/call-record'
import { SummaryMarkdown } from '../../shared/markdown/summary-markdown'
import { AGENT_PANE_COPY, SECTION_STATUS_REASONS, sectionFlagNotes } from './summary-copy'

type Props = { readonly summaryMarkdown: string | null; readonly summaryStatus: SectionStatus | undefined }

export function CallSummaryBody({ summaryMarkdown, summaryStatus }: Props) {
  // Null and text of nothing but spaces both become '', so the checks below treat them alike.
  const text = summaryMarkdown?.trim() ?? ''
  return (
    <div className="measure grid gap-3">
      {text !== '' && <SummaryMarkdown>{text}</SummaryMarkdown>}
      {text === '' && summaryStatus && summaryStatus.status !== 'ok' && (
        <SectionStatusNotice label={AGENT_PANE_COPY.summaryLabel} status={summaryStatus.status} />
      )}
      {text === '' && (!summaryStatus || summaryStatus.status === 'ok') && (
        <p className="text-muted">{AGENT_PANE_COPY.summaryEmpty}</p>
      )}
      {sectionFlagNotes(summaryStatus?.flags ?? []).map((note) => (
        <p key={note} className="type-caption text-muted">
          {note}
        </p>
      ))}
    </div>
  )
}

/** Why a section has nothing to show. */
function SectionStatusNotice({ label, status }: { label: string; status: SectionStatus['status'] }) {
  return (
    <p className="rounded-control border border-border px-3 py-2 text-secondary">
      <strong className="font-medium text-primary">{label}</strong> {SECTION_STATUS_REASONS[status]}.
    </p>
  )
}
