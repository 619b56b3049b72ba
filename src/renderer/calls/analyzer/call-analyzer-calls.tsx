/*
 * Renders a board's scored calls as a table, or a single line of text when there are none. Each
 * row opens its call by handing the call's id to onOpenCall, and text that may be absent goes
 * through TextCell, which falls back to a dash. The rows are drawn in the order they arrive, with
 * no sorting or filtering here.
 */
import type { AnalyzerBoard } from '../../../bridge/calls/call-analyzer'
import { shortDay } from '../../shared/dates/local-labels'
import { CALL_ANALYZER_COPY as COPY, DASH } from './call-analyzer-copy'
import { GradeSquare } from './grade-square'
import { OpenCallButton, Score } from './scored-call'

type CallAnalyzerCallsProps = {
  readonly calls: AnalyzerBoard['calls']
  /**
   * Only feeds the count beside the heading: 3 rows with a total of 40 read "3 of 40".
   */
  readonly total: number
  /**
   * Matters only when there are no calls, to tell "nothing matches" from "nothing scored yet".
   */
  readonly filtered: boolean
  /**
   * Switches the header cell and the body cells together. If only one of them followed it, the
   * score would stand under the wrong heading.
   */
  readonly showType: boolean
  readonly onOpenCall: (callId: string) => void
}

/** A board's table of scored calls. */
export function CallAnalyzerCalls({ calls, total, filtered, showType, onOpenCall }: CallAnalyzerCallsProps) {
  // Returns before the section, so an empty list has no heading and no count, even if total is
  // above zero.
  if (calls.length === 0) {
    return <p className="py-8 text-center text-secondary">{filtered ? COPY.noCalls : COPY.noCallsYet}</p>
  }
  return (
    <section aria-label={COPY.calls} className="pt-2">
      <div className="flex items-baseline gap-2">
        <h2 className="type-heading">{COPY.calls}</h2>
        <p role="status" className="text-muted tabular-nums type-caption">
          {COPY.callsShown(calls.length, total)}
        </p>
      </div>
      <div className="overflow-x-auto">
        <table className="w-full min-w-132 table-fixed text-left [&_:is(td,th):not(:last-child)]:pr-3">
          <thead className="border-border border-b text-secondary">
            <tr className="h-9 *:type-label">
              <th className="w-14">{COPY.columnGrade}</th>
              <th>{COPY.columnCall}</th>
              <th className="w-[18%]">{COPY.columnClient}</th>
              <th className="w-[16%]">{COPY.columnPerson}</th>
              {showType && <th className="w-[13%]">{COPY.columnType}</th>}
              <th className="w-19 text-right">{COPY.columnScore}</th>
            </tr>
          </thead>
          <tbody className="divide-y divide-divider">
            {calls.map((call) => (
              <tr key={call.callId} data-call-id={call.callId}>
                <td>
                  <GradeSquare grade={call.grade} />
                </td>
                <td className="py-1.5">
                  <OpenCallButton onClick={() => onOpenCall(call.callId)}>
                    {call.title?.trim() || COPY.untitledCall}
                  </OpenCallButton>
                  {call.startedAtISO && (
                    <p className="text-muted type-caption">{shortDay(new Date(call.startedAtISO))}</p>
                  )}
                </td>
                <TextCell text={call.clientName} />
                <TextCell text={call.hostName} />
                {showType && <TextCell text={call.callType} />}
                <td className="text-right">
                  <Score value={call.score} label={call.scoreLabel} />
                </td>
              </tr>
            ))}
          </tbody>
        </table>
      </div>
    </section>
  )
}

/**
 * Null, an empty string and a string of spaces all end as the dash. This needs || after the trim,
 * as ?? would let '' through as a blank cell.
 */
function TextCell({ text }: { readonly text: string | null }) {
  return (
    <td>
      <p data-tip-cut className="line-clamp-2 text-ellipsis text-secondary">
        {text?.trim() || DASH}
      </p>
    </td>
  )
}
