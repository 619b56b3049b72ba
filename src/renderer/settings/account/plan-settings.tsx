/*
 * Shows the billing and the credit usage of the workspace. Each page reads once through
 * `useAccountRead` and hands the result to `AccountGroup`, which draws the rows or the reason why
 * there are none. The wording of numbers, periods and the meter comes from the account labels, so
 * both pages write credits alike.
 */
import type { Billing, CreditLine, Usage } from '../../../bridge/account/account-settings'
import { calendarDayLabel } from '../../../bridge/time/calendar-day-label'
import { PageNote, StatusRow, ValueRow } from '../page-pieces'
import { Section } from '../section'
import { countLabel, creditsLabel, dotted, meterLine, PLAN_COPY, periodLabel } from './account-labels'
import { AccountGroup, useAccountRead } from './account-page'

const BILLING_COPY = {
  title: 'Billing',
  plan: 'Plan',
  seats: 'Seats',
  renews: 'Renews',
  loading: 'Loading…',
  loadFailed: 'Couldn’t load billing.',
  ownersAndAdminsOnly: 'Only owners and admins can see billing.',
}
const USAGE_COPY = {
  title: 'Usage',
  thisMonth: 'This month',
  yourShare: 'Your share',
  ownOnly: "The lists show your own usage. Owners and admins see everyone's.",
  byPerson: 'By person',
  byAgent: 'By agent',
  empty: 'Nothing used this month',
  loading: 'Loading…',
  loadFailed: "Couldn't load the usage.",
}

const readUsage = () => vemra.account.usage()

async function readBilling() {
  const answer = await vemra.account.billing()
  // These three answers have a view of their own on the page, so they aren't worth a warning. Any
  // other status is logged and still returned, and the page then shows it as a failed load.
  const isExpected = ['ok', 'not-available', 'owners-and-admins-only'].includes(answer.status)
  if (!isExpected) console.warn('settings.billing_refused', { status: answer.status })
  return answer
}

export function BillingSettings() {
  // With `answer` taken out, the rest is `notReady` and `retry`, the two props that `AccountGroup`
  // needs besides its copy and children.
  const { answer, ...read } = useAccountRead({ read: readBilling, name: 'settings.billing_failed' })
  return (
    <AccountGroup copy={BILLING_COPY} {...read}>
      {answer && <BillingReady billing={answer.billing} />}
    </AccountGroup>
  )
}

function BillingReady({ billing: { planName, meter, seats, renewsOn } }: { billing: Billing }) {
  // Without a label for the date, the "Renews" row is left out instead of showing the raw value.
  const renewal = calendarDayLabel(renewsOn)
  // Seats are compared with null, so a count of 0 still gets its row.
  return (
    <>
      <ValueRow label={BILLING_COPY.plan} line={meterLine(meter)} value={planName} />
      {seats !== null && <ValueRow label={BILLING_COPY.seats} value={countLabel(seats)} />}
      {renewal && <ValueRow label={BILLING_COPY.renews} value={renewal} />}
    </>
  )
}

export function UsageSettings() {
  const { answer, ...read } = useAccountRead({ read: readUsage, name: 'settings.usage_failed' })
  const usage = answer?.usage
  // The note and the lists stand outside the group, so each checks `usage` for itself. While the
  // read is loading or has failed, the group's own message is the only thing on the page.
  return (
    <>
      <AccountGroup copy={USAGE_COPY} {...read}>
        {usage && <UsageReady usage={usage} />}
      </AccountGroup>
      {usage?.scope === 'own' && <PageNote>{USAGE_COPY.ownOnly}</PageNote>}
      {usage && <CreditLines title={USAGE_COPY.byPerson} lines={usage.byPerson} />}
      {usage && <CreditLines title={USAGE_COPY.byAgent} lines={usage.byAgent} />}
    </>
  )
}

function UsageReady({ usage }: { usage: Usage }) {
  // Without estimates the second part is false and `dotted` drops it, so the line ends with the
  // period.
  const period = dotted(periodLabel(usage.from, usage.to), usage.includesEstimated && PLAN_COPY.estimated)
  // The main figure is the whole workspace's. The person's own share is added only when the lists
  // are limited to them and the number is known; 0 is known, and reads "0 credits".
  return (
    <>
      <ValueRow label={USAGE_COPY.thisMonth} line={period} value={creditsLabel(usage.workspaceCredits)} />
      {usage.scope === 'own' && usage.ownCredits !== null && (
        <ValueRow label={USAGE_COPY.yourShare} value={creditsLabel(usage.ownCredits)} />
      )}
    </>
  )
}

/**
 * An empty list keeps its title and says that nothing was used. Keying by position suits rows that
 * hold no state of their own; a row with state would pass it to another person when the order
 * changes.
 */
function CreditLines({ title, lines }: { title: string; lines: readonly CreditLine[] }) {
  return (
    <Section title={title}>
      {lines.length === 0 && <StatusRow>{USAGE_COPY.empty}</StatusRow>}
      {lines.map(({ label, detail, credits }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: lines have no ids, and two people can share a name
        <ValueRow key={index} label={label} line={detail} value={creditsLabel(credits)} />
      ))}
    </Section>
  )
}
