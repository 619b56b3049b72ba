/*
 * Joins the inbox's routes, its two web pages and the command that changes inboxes while the
 * platform runs. The command goes through the inboxes that were opened so far, so a new item or a
 * colleague's decision doesn't reach a person whose inbox nobody has read yet.
 */
import { decideAction } from '../actions/action-store'
import { PEOPLE } from '../company/people'
import type { Command, Domain } from '../domain'
import { page, type Route } from '../route'
import { filingRoutes } from './filing-routes'
import { arrivalSeed } from './inbox-seeds'
import { actionsOf, addItem, openInboxes } from './inbox-store'
import { answering, itemRoutes } from './item-routes'
import { myWorkRoute } from './my-work-route'
import { taskRoutes } from './task-routes'

const inboxCommand: Command = {
  usage: 'inbox <event>',
  help: 'arrives: a new item; decided: a colleague decides the newest one; answers go uncleared, no-credits or normal',
  run([event], state) {
    const inboxes = [...openInboxes(state).values()]
    if (event === 'arrives') {
      // The number ends up in the title, and the title in the item's id, so it has to differ from
      // earlier ones. An inbox of 40 items gets number 1040, and the next arrival 1041.
      for (const inbox of inboxes) addItem(state, inbox, arrivalSeed(inbox.items.size + 1_000, 0), state.now())
      return 'A new item waits. The app sees it with its next read.'
    }
    if (event === 'decided') {
      for (const inbox of inboxes) {
        const pending = actionsOf(state, inbox).filter(({ status }) => status === 'pending')
        // `filter` has made a new array, so sorting it leaves the store's order alone.
        const [newest] = pending.sort((one, other) => other.createdAt - one.createdAt)
        // The workspace comes from the inbox's owner, while person and role are replaced, so the
        // decision is a colleague's.
        decideAction(state, { ...inbox.owner, person: PEOPLE.noor, role: 'admin' }, newest?.id, 'reject')
      }
      return 'Noor rejected the newest decision.'
    }
    // Another word changes nothing and returns null.
    if (event !== 'uncleared' && event !== 'no-credits' && event !== 'normal') return null
    answering(state).outcome = event
    return `Answers: ${event}`
  },
}

const WEB_PAGES: Route[] = [
  { method: 'GET', path: '/inbox', answer: () => page('Vemra on the web: the inbox') },
  { method: 'GET', path: '/inbox/actions/:id', answer: () => page('Vemra on the web: a decision') },
]

export const inboxDomain = {
  productRoutes: (state) => [...itemRoutes(state), ...filingRoutes(state), ...taskRoutes(state), myWorkRoute(state)],
  publicRoutes: () => WEB_PAGES,
  commands: [inboxCommand],
  options: { inboxItems: 'the least number of items that wait in an inbox' },
} satisfies Domain
