/*
 * Lists a workspace's Slack people and channels, and serves the people's photos. A workspace
 * without Slack gets a state that says so and an empty list, not an error. The photo links in the
 * list and the route that serves them are built from the same path, so they have to change
 * together.
 */
import type { Company, Workspace } from '../company/create-company'
import { portraitRoute } from '../company/portrait-route'
import { json, type ProductRoute, type Route } from '../route'
import type { PlatformState } from '../state'

const PHOTOS = '/slack-photos'
const FIRST_NAMES =
  'Ada Bruno Clara Dmitri Esme Farid Greta Hugo Ines Jonas Keiko Leif Mina Nils Olga Pablo Rhea Sami Tove'.split(' ')
const LAST_NAMES = 'Abara Berg Costa Dahl Eriksen Fontaine Grieg Holm Iqbal Jansen Kowal Lund Moreau Novak Ortiz'.split(
  ' ',
)
/**
 * The ids follow the position, from C1000 for general to C1005 for partners. A name inserted in
 * the middle would shift the ids after it.
 */
const CHANNELS = ['general', 'harbour-hall', 'measurements', 'tenders', 'studio-day', 'partners'].map((name, at) => ({
  id: `C${1_000 + at}`,
  name,
  isPrivate: name === 'partners',
}))

/** Only the company's main workspace has connected its Slack. */
export function slackRoutes({ company, backendUrl }: PlatformState): ProductRoute[] {
  const isConnected = (workspace: Workspace) => workspace === company.workspaces.tidewell
  return [
    {
      method: 'GET',
      path: '/api/desktop/slack/people',
      answer: ({ workspace }) =>
        json(
          isConnected(workspace)
            ? { state: 'ok', people: people(company, backendUrl) }
            : { state: 'not_connected', people: [] },
        ),
    },
    {
      method: 'GET',
      path: '/api/desktop/slack/channels',
      answer: ({ workspace }) =>
        json(isConnected(workspace) ? { state: 'ok', channels: CHANNELS } : { state: 'not_connected', channels: [] }),
    },
  ]
}

/** The backend's origin stands in for Slack's photo host. */
export function slackPhotoRoutes(state: PlatformState): Route[] {
  return [portraitRoute(state, PHOTOS)]
}

/** The company's own people, then 285 guests without a photo. */
function people(company: Company, photoOrigin: string) {
  const colleagues = company.people.map(({ id, name, email, portrait }) => ({
    name,
    displayName: email.split('@')[0],
    avatarUrl: portrait && `${photoOrigin}${PHOTOS}/${id}.png`,
  }))
  // The 19 first names times the 15 last names make the 285, grouped by last name: Ada Abara,
  // Bruno Abara and so on.
  const guests = LAST_NAMES.flatMap((last) => FIRST_NAMES.map((first) => ({ name: `${first} ${last}` })))
  // Numbered across both groups, so one more colleague moves the ids of all guests up by one.
  return [...colleagues, ...guests].map((person, at) => ({ id: `U${1_000 + at}`, ...person }))
}
