/*
 * Answers the web addresses that the desktop app opens in a browser with small pages that name
 * themselves, so it is plain which link was followed. The routes come from two tables and a
 * handful of fixed entries, and they are joined with the picture resizer's routes as one set of
 * public routes. Nothing here reads the platform's state: a page depends on its path and, below
 * '/spaces/', on the query.
 */
import { WEB_PAGE_PATHS } from '../../../src/main/shell/create-web-pages'
import type { Domain } from '../domain'
import { page, type Route } from '../route'
import { resizerRoutes } from './resizer-routes'

export const webAppDomain = {
  publicRoutes: (state) => [...resizerRoutes(state), ...webPageRoutes()],
} satisfies Domain

/** Pages that boards link to. */
const BOARD_LINKS = {
  '/anomalies': 'anomalies',
  '/clients': 'clients',
  '/clients/new': 'a new client',
  '/recurring-tasks': 'recurring tasks',
  '/settings/spaces/:id': 'a space',
}

/** The web app, as far as the desktop app opens it in a browser: each page says which one it is. */
function webPageRoutes(): Route[] {
  const pageAt = (path: string, name: string): Route => ({
    method: 'GET',
    path,
    answer: () => page(`Vemra on the web: ${name}`),
  })
  // The two tables run in opposite directions: WEB_PAGE_PATHS goes from name to path and
  // BOARD_LINKS from path to name. That is why the pairs are taken apart in a different order.
  return [
    ...Object.entries(WEB_PAGE_PATHS).map(([name, path]) => pageAt(path, name)),
    ...Object.entries(BOARD_LINKS).map(([path, name]) => pageAt(path, name)),
    { method: 'GET', path: '/', answer: () => page('Vemra on the web') },
    { method: 'GET', path: '/feedback', answer: () => page('Vemra on the web: feedback') },
    {
      method: 'GET',
      path: '/spaces/*',
      // Only the presence of 'task' counts, and its value isn't looked up, so an unknown task gets
      // the same page.
      answer: ({ query }) => page(`Vemra on the web: ${query.has('task') ? 'a task' : 'a place with tasks'}`),
    },
    { method: 'GET', path: '/forms/:id', answer: () => page('Vemra on the web: a form') },
    { method: 'GET', path: '/f/:token', answer: () => page('A form to fill in') },
    { method: 'GET', path: '/agents/:id', answer: () => page('Vemra on the web: an agent') },
    { method: 'GET', path: '/chat', answer: () => page('Vemra on the web: a chat') },
    { method: 'GET', path: '/cortex/calls/:callId', answer: () => page('Vemra on the web: a call') },
  ]
}
