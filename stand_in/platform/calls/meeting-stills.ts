/*
 * Builds the address of a call's still and serves the picture behind it. The address carries all
 * that the drawing needs, a screen number and the ids of up to four people, so the route looks up
 * no call and only turns the ids back into portraits.
 */
import type { Company } from '../company/create-company'
import type { Person } from '../company/people'
import { file, type Route, refuse } from '../route'
import { drawMeeting } from '../storage/draw-portrait'
import { drawSharedScreen, SHARED_SCREENS } from '../storage/draw-shared-screen'
import type { RecordedCall } from './create-call-history'

const STILLS = '/storage/v1/object/public/call-stills'
const FACES_SHOWN = 4

/** The picture on a call's card: who was seen in it, or what they looked at. Calls that looked alike share one. */
export function stillAddress(backendUrl: string, { id, team }: RecordedCall): string {
  const faces = team.filter(({ portrait }) => portrait).slice(0, FACES_SHOWN)
  // Taken from the id, so a call keeps its number. With 4 screens, an id that starts with "000a"
  // gives 10 % 8 = 2 and shows screen 2; results from 4 to 7 draw only the faces.
  const screen = Number.parseInt(id.slice(0, 4), 16) % (2 * SHARED_SCREENS) // Half of them share no screen.
  return `${backendUrl}${STILLS}/${screen}/${faces.map((face) => face.id).join('_')}.png`
}

export function stillRoutes({ company }: { company: Company }): Route[] {
  return [
    {
      method: 'GET',
      path: `${STILLS}/:screen/:name`,
      answer({ params: { screen = '', name = '' } }) {
        const faces = name
          .replace(/\.png$/, '')
          .split('_')
          .map((id) => company.people.find((person) => person.id === id)?.portrait)
          .filter((portrait): portrait is NonNullable<Person['portrait']> => Boolean(portrait))
        if (faces.length === 0) return refuse(404, 'not_found')
        const which = Number(screen)
        return file(which < SHARED_SCREENS ? drawSharedScreen(faces, which) : drawMeeting(faces), 'image/png')
      },
    },
  ]
}
