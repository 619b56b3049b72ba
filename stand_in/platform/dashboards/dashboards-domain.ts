/*
 * Bundles the routes and terminal commands of the dashboards for the platform. The dashboard
 * command works on the same store objects that the routes answer from, so what it changes appears
 * in the next list a person requests.
 */
import type { Command, Domain } from '../domain'
import { logoRoutes } from './boards/overview/brand'
import { adPictureRoutes } from './creative/ad-pictures'
import { dashboardRoutes } from './dashboard-routes'
import { dashboardStore } from './dashboard-store'
import { leadershipCommand } from './leadership/leadership-command'
import { podEconomicsCommand } from './pod-economics'
import { integrationsPage, sourceCommand } from './source-states'

/** Noor's board, which the terminal command shares, renames and withdraws. */
const COLLEAGUES_BOARD = 'project-health'

const EVENTS = {
  share: 'Noor shares "Project health" with everybody.',
  rename: 'Noor renames "Project health" to "Projects at a glance".',
  withdraw: 'Noor no longer shares "Project health".',
}

const dashboardCommand: Command = {
  usage: 'dashboard <share|rename|withdraw>',
  help: 'Noor changes a dashboard of hers',
  run([event = ''], state) {
    // Only own keys count, so an inherited name such as `constructor` is refused like a missing
    // event.
    if (!Object.hasOwn(EVENTS, event)) return null
    const store = dashboardStore(state)
    // The store answers asynchronously but a command returns at once, so the sentence can be
    // printed before the change is made.
    void store.all().then((dashboards) => {
      const dashboard = dashboards.find(({ file }) => file === COLLEAGUES_BOARD)
      if (!dashboard) return
      // Sharing and withdrawing replace the whole `sharedWith` value, so the array that the board
      // file exports isn't altered.
      if (event === 'rename') store.rename(dashboard, 'Projects at a glance')
      else dashboard.sharedWith = event === 'share' ? 'everybody' : []
    })
    return EVENTS[event as keyof typeof EVENTS] // `hasOwn` has just checked it.
  },
}

export const dashboardsDomain = {
  productRoutes: dashboardRoutes,
  backendRoutes: () => [...logoRoutes(), ...adPictureRoutes()],
  publicRoutes: integrationsPage,
  commands: [dashboardCommand, sourceCommand, leadershipCommand, podEconomicsCommand],
} satisfies Domain
