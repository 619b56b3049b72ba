/*
 * Scores one client, found by name, on its tasks, its contact and its payments, and adds a risk
 * when an invoice is overdue. The account comes from the agency's months, the tasks from the
 * folder that bears the client's name.
 */
import { agencyMonths } from '../../agency-months'
import { type BoardSource, bound, failed } from '../../board-source'
import { countedTasks, countsOf } from '../../task-counts'

/** One client's review: by its tasks, by how lately somebody spoke with it, and by what it owes. */
export const SOURCE: BoardSource = {
  id: 'agency.client_health',
  read(read) {
    const account = agencyMonths(read.state).accounts.find(({ client }) => client.name === read.params.client)
    if (!account) return failed('This client is gone.')
    const { client, daysOverdue, isQuiet } = account
    const { completedTasks, totalTasks } = countsOf(
      countedTasks(read).filter(({ list }) => list.folder.name === client.name),
    )
    // Without tasks the roadmap is null, which avoids dividing by zero. Twenty days overdue make
    // the commercial score 95 - 30 = 65, and from 64 days on it stays at 0.
    const dimensions = {
      roadmap: totalTasks > 0 ? (completedTasks / totalTasks) * 100 : null,
      communication: isQuiet ? 40 : 85,
      commercial: Math.max(0, 95 - 1.5 * (daysOverdue ?? 0)),
    }
    // A missing roadmap is left out and doesn't count as 0: scores of 85 and 95 alone average 90.
    const scores = Object.values(dimensions).filter((score) => score !== null)
    // Built even when nothing is overdue, but used below only if daysOverdue isn't null.
    const owes = { id: 'overdue', title: `Its invoice is ${daysOverdue} days overdue` }
    return bound({
      client: { id: client.id, name: client.name },
      health: {
        score: scores.reduce((sum, score) => sum + score, 0) / scores.length,
        confidence: dimensions.roadmap === null ? 'medium' : 'high',
        dimensions,
      },
      risks: daysOverdue === null ? [] : [{ ...owes, recommendedAction: `Call ${client.contact.name} about it` }],
      expansion: [{ id: 'kits', title: 'It has no measuring kits from the shop yet' }],
    })
  },
}
