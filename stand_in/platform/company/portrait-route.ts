/*
 * Looks up a person by comparing the path's last part with the id plus '.png', and draws the
 * portrait anew for each request; an unknown id and a person without a portrait both give 404.
 */
import { file, type Route, refuse } from '../route'
import type { PlatformState } from '../state'
import { drawPortrait } from '../storage/draw-portrait'

/** Serves each person's photo as `<folder>/<id>.png`. */
export function portraitRoute({ company }: PlatformState, folder: string): Route {
  return {
    method: 'GET',
    path: `${folder}/:name`,
    answer({ params }) {
      const portrait = company.people.find(({ id }) => `${id}.png` === params.name)?.portrait
      return portrait ? file(drawPortrait(portrait), 'image/png') : refuse(404, 'not_found')
    },
  }
}
