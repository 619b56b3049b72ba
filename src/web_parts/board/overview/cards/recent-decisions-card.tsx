/*
 * Lists decisions that wait for approval and lets the person approve them in place. Approving
 * removes the row first and sends the request afterwards; a failure puts the row back and shows a
 * toast. The list in state is the source for the count, the urgent badge and the rows, so all of
 * them follow both steps. Editing isn't done here: it leads to the inbox.
 */
import { Scale } from 'lucide-react'
import { useState } from 'react'
import { Button } from '../../../../renderer/shared/controls/button'
import { isFirstClick } from '../../../../renderer/shared/controls/is-first-click'
import { useToast } from '../../../kit/overlays/toasts'
import { describeWriteFailure } from '../../../runtime/failures/describe-failure'
import { RequestFailure } from '../../../runtime/failures/request-failure'
import { useRouter } from '../../../runtime/navigation/use-router'
import { useBoardFetch } from '../../contract/board-fetch'
import { formatRelative } from '../format-relative'
import { Badge, CARD_LIST, CARD_ROW, Dot } from '../frame/card-parts'
import { CardEmptyState, DashboardCardChrome } from '../frame/dashboard-card-chrome'
import type { Decision } from '../unsent-answers'

const APPROVE_COPY = {
  failed: "Couldn't approve this.",
  offline: 'No answer came. The decision may have been approved.',
}

/** Its list is seeded once: an approved decision leaves at once, and comes back to its place if that fails. */
export function RecentDecisionsCard({ initial }: { readonly initial: readonly Decision[] }) {
  const [decisions, setDecisions] = useState(initial)
  const { showToast } = useToast()
  const send = useBoardFetch()
  // Counted from the current list, not from the initial one, so the badge goes down with each
  // urgent approval and disappears at zero.
  const urgent = decisions.filter(({ urgency }) => urgency === 'urgent').length

  // Failures are handled inside, so the caller can drop the promise. On success there is nothing
  // left to do, as the row has already gone.
  async function approve(decision: Decision) {
    // The index has to be read before the removal, or there would be no place to return to. The
    // search is by object identity in the list of this render; a decision that isn't in it is not
    // sent.
    const place = decisions.indexOf(decision)
    if (place < 0) return
    // The updater form works on the latest list. With the captured array, a second approval made
    // while the first is under way could bring the first row back.
    setDecisions((list) => list.filter((other) => other !== decision))
    try {
      const answer = await send(`/api/decisions/${encodeURIComponent(decision.id)}`, {
        method: 'PATCH',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ action: 'approved' }),
      })
      // An answer with an error status joins a failed request in the catch below, so both restore
      // the row.
      if (!answer.ok) throw await RequestFailure.fromResponse(answer)
    } catch (error) {
      // With A, B and C, a failed approval of B has place 1 and turns A, C back into A, B, C. If
      // the list has meanwhile become shorter than the index, toSpliced adds the decision at the
      // end.
      setDecisions((list) => list.toSpliced(place, 0, decision))
      const context = 'overview.approve_decision'
      const message = describeWriteFailure(APPROVE_COPY.failed, APPROVE_COPY.offline, error, { context })
      showToast({ message, tone: 'error' })
    }
  }

  return (
    <DashboardCardChrome
      title="Recent decisions"
      count={decisions.length}
      subBadge={urgent > 0 && <Badge tone="critical">{urgent} urgent</Badge>}
    >
      {decisions.length === 0 ? (
        <CardEmptyState icon={Scale} message="No pending decisions. Agent suggestions land here for approval." />
      ) : (
        <ul className={CARD_LIST}>
          {decisions.map((decision) => (
            <DecisionRow key={decision.id} decision={decision} onApprove={() => void approve(decision)} />
          ))}
        </ul>
      )}
    </DashboardCardChrome>
  )
}

/**
 * Approve runs only for a click that isFirstClick lets through. The row leaves at once, so the
 * next one can move up under the pointer, where the second half of a double click would land on
 * another decision.
 */
function DecisionRow({ decision, onApprove }: { readonly decision: Decision; readonly onApprove: () => void }) {
  const { urgency, title, agentName, createdAt } = decision
  const router = useRouter()
  const isUrgent = urgency === 'urgent'
  return (
    <li className={CARD_ROW}>
      <Dot className={isUrgent ? 'bg-destructive' : 'bg-warning'} />
      <span className="grid min-w-0 flex-1 grid-cols-1">
        <span className="flex flex-wrap items-center gap-x-2">
          {isUrgent && <Badge tone="critical">Urgent</Badge>}
          <span className="min-w-0 text-pretty wrap-anywhere">{title}</span>
        </span>
        <span className="truncate text-secondary type-caption">
          {agentName} · {formatRelative(createdAt)}
        </span>
      </span>
      <Button variant="secondary" size="small" onClick={(event) => isFirstClick(event) && onApprove()}>
        Approve
      </Button>
      {/* A suggestion is changed where it waits: in the web app's inbox. */}
      <Button variant="quiet" size="small" onClick={() => router.push('/inbox')}>
        Edit
      </Button>
    </li>
  )
}
