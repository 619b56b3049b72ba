/*
 * Draws the row of three workspace counts at the top of the overview: agents, approvals and
 * connectors. The row waits on one answer, so the gate shows a skeleton, a failure text or all
 * three cards together. The counts come from that answer, except that approvals prefer a live
 * number from a shared snapshot when it belongs to the same merchant. Each card pairs its number
 * with a link to the page where it can be acted on.
 */
import { Bot, CircleCheck, type LucideIcon, Plug } from 'lucide-react'
import { useSyncExternalStore } from 'react'
import { createSnapshot } from '../../../renderer/shared/reads/create-snapshot'
import { Bone } from '../../../renderer/shared/states/skeleton'
import { foundationSectionCardClassName } from '../../kit/controls/foundation-surfaces'
import type { BoardAnswer } from './board-answer'
import type { GlanceCounts } from './fixed-cards-draw'
import { BoardAnswerGate } from './frame/board-answer-gate'
import { CardLink } from './frame/card-parts'
import { IconBox } from './frame/dashboard-card-chrome'

const GLANCE_COPY = {
  label: 'Workspace at a glance',
  failed: 'Couldn’t load the workspace’s counts.',
  connectorsUnit: 'ready',
}

/** The workspace's live badge counts. Nothing fills it in the app: the inbox's own count also holds questions. */
const liveSidebarBadges = createSnapshot<{ merchantId: string | null; approvals?: number }>({ merchantId: null })

/**
 * `merchantId` isn't part of the answer. It is passed down to check whose live badges the snapshot
 * holds.
 */
type BoardGlanceRowProps = { readonly answer: BoardAnswer<GlanceCounts>; readonly merchantId: string }

export function BoardGlanceRow({ answer, merchantId }: BoardGlanceRowProps) {
  return (
    <BoardAnswerGate
      answer={answer}
      pending={<Bone className="h-28 w-full" />}
      failed={
        <p role="status" className="text-secondary">
          {GLANCE_COPY.failed}
        </p>
      }
    >
      {(counts) => <MetricRow {...counts} merchantId={merchantId} />}
    </BoardAnswerGate>
  )
}

/**
 * It is mounted only once the counts are there, so the subscription to the live badges starts with
 * the ready row and not with the skeleton.
 */
function MetricRow(props: GlanceCounts & { readonly merchantId: string }) {
  const { activeAgentCount, approvalsWaitingCount, connectorsReadyCount, merchantId } = props
  // `??` and not `||`, because a live count of 0 is a real value: with 0 live and 3 in the answer,
  // the card shows 0.
  const approvals = useLiveApprovalsWaiting(merchantId) ?? approvalsWaitingCount
  return (
    <section aria-label={GLANCE_COPY.label} className="grid grid-cols-1 gap-2 @xl:grid-cols-3 @2xl:gap-4">
      <MetricCard
        icon={Bot}
        label="Active agents"
        value={activeAgentCount}
        actionLabel="Manage agents"
        href="/agents"
      />
      <MetricCard
        icon={CircleCheck}
        label="Approvals waiting"
        value={approvals}
        actionLabel="Open inbox"
        href="/inbox"
      />
      <MetricCard
        icon={Plug}
        label="Connectors"
        value={connectorsReadyCount}
        unit={GLANCE_COPY.connectorsUnit}
        actionLabel="Browse connectors"
        href="/integrations"
      />
    </section>
  )
}

/**
 * `unit` is set only where the bare number would be unclear, as in "4 ready" for connectors.
 */
type MetricCardProps = {
  readonly icon: LucideIcon
  readonly label: string
  readonly value: number
  readonly unit?: string
  readonly actionLabel: string
  readonly href: string
}

function MetricCard({ icon, label, value, unit, actionLabel, href }: MetricCardProps) {
  return (
    <div className={`${foundationSectionCardClassName} grid min-w-0 gap-3 p-3 @2xl:p-4`}>
      <div className="flex min-w-0 items-center gap-3">
        {/* Three in a row leave no room for it on a narrow page. */}
        <span className="hidden @2xl:contents">
          <IconBox icon={icon} />
        </span>
        <div className="min-w-0">
          <p className="truncate text-secondary type-caption">{label}</p>
          <p className="flex items-baseline gap-1.5">
            <span className="tabular-nums type-page">{value}</span>
            {unit && <span className="text-secondary">{unit}</span>}
          </p>
        </div>
      </div>
      <div>
        <CardLink href={href} arrow>
          {actionLabel}
        </CardLink>
      </div>
    </div>
  )
}

/**
 * Gives undefined when there is no live number for this merchant, which tells `MetricRow` to use
 * the count from its answer.
 */
function useLiveApprovalsWaiting(merchantId: string): number | undefined {
  const badges = useSyncExternalStore(liveSidebarBadges.subscribe, liveSidebarBadges.get)
  // The snapshot is shared by the whole module, so badges of another merchant must not show up
  // here. It starts with a `null` merchant, which equals no string, so the first read gives
  // undefined.
  return badges.merchantId === merchantId ? badges.approvals : undefined
}
