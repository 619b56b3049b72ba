import type { Company } from '../company/create-company'
import type { Person } from '../company/people'
import { file, type Route, refuse } from '../route'
import { drawMeeting } from '../storage/draw-portrait'
import type { RecordedCall } from './create-call-history'

const STILLS = '/storage/v1/object/public/call-stills'
const FACES_SHOWN = 4

/** The picture on a call's card: the people who were seen in it. The same faces share one picture. */
export function stillAddress(backendUrl: string, { team }: RecordedCall): string {
  const faces = team.filter(({ portrait }) => portrait).slice(0, FACES_SHOWN)
  return `${backendUrl}${STILLS}/${faces.map(({ id }) => id).join('_')}.png`
}

export function stillRoutes({ company }: { company: Company }): Route[] {
  const drawn = new Map<string, Buffer>()
  return [
    {
      method: 'GET',
      path: `${STILLS}/:name`,
      answer({ params: { name = '' } }) {
        const faces = name
          .replace(/\.png$/, '')
          .split('_')
          .map((id) => company.people.find((person) => person.id === id)?.portrait)
          .filter((portrait): portrait is NonNullable<Person['portrait']> => Boolean(portrait))
        if (faces.length === 0) return refuse(404, 'not_found')
        const picture = drawn.get(name) ?? drawMeeting(faces)
        drawn.set(name, picture)
        return file(picture, 'image/png')
      },
    },
  ]
}
