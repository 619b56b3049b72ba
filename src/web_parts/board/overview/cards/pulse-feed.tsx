/*
 * Draws the feed of events that need attention, each with a category icon, a severity dot, a body
 * and one button. A feed with nothing connected gets a separate empty card; a connected one keeps
 * the normal frame even when it has no events. Each event's category is used twice: as a key into
 * a table for the icon, label and colours, and in a switch that picks the body. A new category
 * therefore needs an entry in the table and, if it has a body, a case in the switch.
 */
import {
  Activity,
  CircleQuestionMark,
  Flame,
  Inbox,
  type LucideIcon,
  MessageSquare,
  TrendingDown,
  TrendingUpDown,
  Video,
  Wallet,
} from 'lucide-react'
import { Button } from '../../../../renderer/shared/controls/button'
import { cx } from '../../../../renderer/shared/cx'
import { StripIcon } from '../../../../renderer/shared/icons/strip-icon'
import { useRouter } from '../../../runtime/navigation/use-router'
import { Arrow, Dot } from '../frame/card-parts'
import { DashboardCardChrome, IconBox } from '../frame/dashboard-card-chrome'
import type { PulseEvent, PulseFeedAnswer } from '../unsent-answers'

/**
 * The texts are shared by the two quiet states, which differ in their heading: 'No events yet'
 * with nothing connected, 'All quiet' with a connection but no events.
 */
const PULSE_FEED_COPY = {
  title: 'Pulse feed',
  noEvents: 'No events yet',
  allQuiet: 'All quiet',
  about:
    'Client signals, agent actions, approvals, and source anomalies will appear here when something needs attention.',
}

/**
 * The background and color fields hold class names, not colour values. The first goes on the
 * icon's square, the second on the label's text.
 */
type Category = {
  readonly icon: LucideIcon
  readonly label: string
  readonly background: string
  readonly color: string
}

/**
 * The helper below is a function declaration, so it is hoisted and can already be called while
 * this table is built; as a const arrow function it would throw here. Tailwind finds class names
 * by scanning the source text, so they have to stay whole literals: a name joined from parts would
 * get no CSS.
 */
const CATEGORY_META: Readonly<Record<string, Category>> = {
  analytics_anomaly: category(TrendingUpDown, 'Analytics anomaly', 'tone-blue', 'text-(--t-blue)'),
  slack_red: category(MessageSquare, 'Slack', 'tone-red', 'text-(--t-red)'),
  internal_heat: category(Flame, 'Internal heat', 'tone-terra', 'text-(--t-terra)'),
  churn_risk: category(TrendingDown, 'Churn risk', 'tone-red', 'text-(--t-red)'),
  cash_signal: category(Wallet, 'Cash signal', 'tone-amber', 'text-(--t-amber)'),
  client_question: category(CircleQuestionMark, 'Client question', 'tone-purple', 'text-(--t-purple)'),
  call_recap: category(Video, 'Call recap', 'tone-green', 'text-(--t-green)'),
}

/**
 * Critical and high share one colour. A severity that isn't listed gets the same dot as low, so
 * unlike an unknown category it doesn't stop the row.
 */
const SEVERITY_DOT: Readonly<Record<string, string>> = {
  critical: 'bg-destructive',
  high: 'bg-destructive',
  medium: 'bg-warning',
  low: 'bg-edge',
}

/**
 * The connection is checked before the entries, so with nothing connected the entries aren't
 * looked at.
 */
export function PulseFeed({ entries, header }: PulseFeedAnswer) {
  if (!header.anyConnected) return <PulseFeedEmptyState />
  // Other kinds of entry are dropped before anything is counted. Two entries of which neither is
  // an event give the green dot, the 'All quiet' label and the explaining row.
  const events = entries.filter((entry) => entry.kind === 'event')
  const hasEvents = events.length > 0
  return (
    <DashboardCardChrome
      title={PULSE_FEED_COPY.title}
      actions={
        <span className="inline-flex items-center gap-1.5 rounded-full border border-border px-2 py-0.5 text-secondary type-caption">
          <Dot className={hasEvents ? 'bg-destructive' : 'bg-success'} />
          {hasEvents ? header.eventsLabel : PULSE_FEED_COPY.allQuiet}
        </span>
      }
    >
      <ol className="-mx-4 grid grid-cols-1 divide-y divide-divider">
        {events.map((event) => (
          <EventRow key={event.id} event={event} />
        ))}
        {!hasEvents && (
          <li className="flex items-start gap-3 px-4 py-3">
            <IconBox icon={Activity} />
            <div>
              <h3 className="type-strong">{PULSE_FEED_COPY.allQuiet}</h3>
              <p className="text-pretty text-secondary">{PULSE_FEED_COPY.about}</p>
            </div>
          </li>
        )}
      </ol>
    </DashboardCardChrome>
  )
}

function PulseFeedEmptyState() {
  return (
    <DashboardCardChrome title={PULSE_FEED_COPY.title}>
      <div className="grid justify-items-center gap-2 py-6 text-center">
        <IconBox icon={Inbox} />
        <h3 className="type-strong">{PULSE_FEED_COPY.noEvents}</h3>
        <p className="max-w-96 text-balance text-secondary">{PULSE_FEED_COPY.about}</p>
      </div>
    </DashboardCardChrome>
  )
}

/**
 * One row of the feed. The button's label comes from the event, but its target is the same inbox
 * for each of them.
 */
function EventRow({ event }: { readonly event: PulseEvent }) {
  const router = useRouter()
  // The own-property check matters because a plain object also inherits names: a category called
  // 'constructor' would otherwise find a function, pass the check on the next line and be drawn
  // without an icon or a label.
  const meta = Object.hasOwn(CATEGORY_META, event.category) ? CATEGORY_META[event.category] : undefined
  // The throw happens during rendering and no row has an error boundary around it here, so one
  // such event takes the whole list with it, not just its own row.
  if (!meta) throw new Error('An event of an unknown category') // The card's gate shows that it failed.
  // Both strong tones end up as the same primary button with an arrow. Any other tone gives a
  // secondary button without one.
  const isMain = event.action.tone === 'primary' || event.action.tone === 'dark'
  return (
    <li className="flex min-w-0 flex-wrap items-start gap-3 px-4 py-3 sm:flex-nowrap">
      <span
        aria-hidden
        className={cx('relative grid size-8 shrink-0 place-items-center rounded-control', meta.background)}
      >
        <StripIcon icon={meta.icon} size={16} />
        <span
          className={cx(
            'absolute -end-0.5 -bottom-0.5 size-2.5 rounded-full border-2 border-surface',
            SEVERITY_DOT[event.severity] ?? 'bg-edge',
          )}
        />
      </span>
      <div className="grid min-w-0 flex-1 grid-cols-1 gap-1">
        <p className="text-secondary type-caption">
          <span className={cx('type-label', meta.color)}>{meta.label}</span> · {event.source}
        </p>
        <h3 className="text-pretty type-strong">{event.headline}</h3>
        <EventBody event={event} />
      </div>
      <div className="grid shrink-0 justify-items-end gap-1">
        {/* The event names no address: what waits for somebody is in the web app's inbox. */}
        <Button variant={isMain ? 'primary' : 'secondary'} size="small" onClick={() => router.push('/inbox')}>
          {event.action.label}
          {isMain && <Arrow />}
        </Button>
        <span className="text-muted type-caption">{event.footer}</span>
      </div>
    </li>
  )
}

/**
 * Picks the one part of the event that suits its category. Each branch returns null when its data
 * is missing or empty, so the row shrinks to its caption and headline and shows no empty box.
 */
function EventBody({ event }: { readonly event: PulseEvent }) {
  switch (event.category) {
    case 'analytics_anomaly':
      // The ternary is deliberate about zero: with && an empty metrics list would yield its
      // length, and React prints a 0. Labels serve as keys, so they must differ within one event.
      return event.metrics?.length ? (
        <dl className="grid divide-y divide-border rounded-control border border-border sm:grid-cols-3 sm:divide-x sm:divide-y-0">
          {event.metrics.map(({ label, value, tone }) => (
            <div key={label} className="px-3 py-1.5">
              <dt className="text-secondary type-caption">{label}</dt>
              <dd className={cx('font-mono', tone === 'critical' && 'text-destructive')}>{value}</dd>
            </div>
          ))}
        </dl>
      ) : null
    case 'slack_red':
    case 'internal_heat':
    case 'churn_risk':
    case 'cash_signal':
      return event.body ? <p className="text-pretty text-secondary type-caption">{event.body}</p> : null
    case 'client_question':
      return event.draftPreview ? (
        <p className="rounded-control border border-border bg-subtle px-3 py-2 text-secondary">{event.draftPreview}</p>
      ) : null
    // The extra count follows the named tasks: two tags and an extraTaskCount of 3 give two chips
    // and '+3'. A missing or zero count adds nothing.
    case 'call_recap':
      return event.taskTags?.length ? (
        <ul className="flex flex-wrap gap-1.5">
          {event.taskTags.map(({ code, title }) => (
            <li key={code} className="rounded-control border border-border px-2 py-0.5 text-secondary type-caption">
              <span className="font-mono">{code}</span> {title}
            </li>
          ))}
          {(event.extraTaskCount ?? 0) > 0 && <li className="text-secondary type-caption">+{event.extraTaskCount}</li>}
        </ul>
      ) : null
    // EventRow has already thrown for a category outside the table, so what lands here from it is
    // a category that has a table entry but no case above. Its row is drawn without a body.
    default:
      return null
  }
}

function category(icon: LucideIcon, label: string, background: string, color: string): Category {
  return { icon, label, background, color }
}
