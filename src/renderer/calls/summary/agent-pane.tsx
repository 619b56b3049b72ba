/*
 * Shows the summary section of a call's page, handing the body the text and the matching section
 * status, which is undefined if the call has none. Being memoised, it renders again only when
 * `call` is a different object.
 */
import { memo, useId } from 'react'
import type { CallDetail } from '../../../bridge/calls/call-record'
import { CallSummaryBody } from './call-summary-body'
import { AGENT_PANE_COPY } from './summary-copy'

/** The left half of a call's page: what the agents made of the call. */
export const AgentPane = memo(function AgentPane({ call }: { readonly call: CallDetail }) {
  const headingId = useId()
  return (
    <section aria-labelledby={headingId} className="grid gap-3 py-4">
      <h2 id={headingId} className="flex min-h-8 items-center type-heading">
        {AGENT_PANE_COPY.summaryLabel}
      </h2>
      <CallSummaryBody
        summaryMarkdown={call.summaryMarkdown}
        summaryStatus={call.sectionStatuses.find(({ section }) => section === 'summary')}
      />
    </section>
  )
})
