/*
 * Shows the summary of a call as markdown or, where there is none, a line that says why. Notes on
 * the section's flags follow in either case.
 */
import { memo } from 'react'
import type { SectionStatus } from '../../../bridge/calls/call-record'
import { SummaryMarkdown } from '../../shared/markdown/summary-markdown'
import { sectionFlagNotes } from '../review/review-copy'
import { Hint, SectionStatusNotice } from '../review/section-notices'
import { AGENT_PANE_COPY } from './agent-pane-copy'

type Props = { readonly summaryMarkdown: string | null; readonly summaryStatus: SectionStatus | undefined }

/** Memoised: the pane renders with every decision, and markdown is slow to parse. */
export const CallSummaryBody = memo(function CallSummaryBody({ summaryMarkdown, summaryStatus }: Props) {
  // A summary of nothing but white space counts as none.
  const text = summaryMarkdown?.trim() ?? ''
  // A missing status counts as `ok`, so an empty summary then reads as nothing to sum up, not as a
  // failure. Once there is text, a status other than `ok` isn't shown.
  const status = summaryStatus?.status ?? 'ok'
  return (
    <div className="measure grid gap-3">
      <h2 className="sr-only">{AGENT_PANE_COPY.summaryLabel}</h2>
      {text !== '' && (
        <div dir="auto">
          <SummaryMarkdown>{text}</SummaryMarkdown>
        </div>
      )}
      {text === '' && status !== 'ok' && <SectionStatusNotice label={AGENT_PANE_COPY.summaryLabel} status={status} />}
      {text === '' && status === 'ok' && <p className="text-muted">{AGENT_PANE_COPY.summaryEmpty}</p>}
      {sectionFlagNotes(summaryStatus?.flags ?? []).map((note) => (
        <Hint key={note}>{note}</Hint>
      ))}
    </div>
  )
})
