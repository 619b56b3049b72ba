/*
 * Turns overdue or quiet accounts and overworked teammates into findings, and hands them to
 * ledgerAnswer as open entries.
 */
import { agencyMonths, capacityHours } from '../../agency-months'
import { ledgerAnswer } from '../../agent-ledger'
import type { BoardSource } from '../../board-source'

/** What the agents noticed in the clients' accounts and in people's hours. */
export const SOURCE: BoardSource = {
  id: 'agent.findings',
  read(read) {
    const { accounts, teammates, hours } = agencyMonths(read.state)
    const work = hours(read.days)
    const findings = [
      ...accounts.flatMap(({ client, daysOverdue, isQuiet }) => {
        // Being overdue goes first: an account is reported as quiet only if nothing is overdue.
        if (daysOverdue === null) {
          return isQuiet ? [{ severity: 'info', title: `${client.name} has been quiet for 3 weeks` }] : []
        }
        // 30 days are still a warning, and 31 are critical.
        const severity = daysOverdue > 30 ? 'critical' : 'warning'
        return [{ severity, title: `${client.name} is ${daysOverdue} days overdue` }]
      }),
      ...teammates.flatMap((teammate) => {
        // Compares teammates by object identity, so the hours must refer to the same objects as
        // the teammates list.
        const logged = work.reduce((sum, each) => sum + (each.teammate === teammate ? each.hours : 0), 0)
        const isOver = logged > capacityHours(teammate, read.days)
        return isOver ? [{ severity: 'warning', title: `${teammate.person.name} works more than agreed` }] : []
      }),
    ]
    // The title doubles as the id, so two findings with the same title would share one.
    const entries = findings.map((finding) => ({ id: finding.title, ...finding, status: 'open' }))
    return ledgerAnswer(read, 'agent.findings', entries)
  },
}
