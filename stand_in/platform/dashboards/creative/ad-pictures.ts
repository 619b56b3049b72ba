/*
 * Decides which advertisements have a picture, and answers for those addresses. `adPictureUrl` and
 * the route share one path, and the ending put on the address decides what the route sends. Stills
 * are painted from the file's name through `chance`, so one name gives one picture and none has to
 * be stored.
 */
import { readFileSync } from 'node:fs'
import type { AdWeek } from '../../../../src/web_parts/board/cockpits/creative/sample/brand-weeks'
import { SAMPLE_FILES } from '../../../clips/seed-clips'
import { file, type Route } from '../../route'
import { rgb } from '../../storage/draw-portrait'
import { paintOnce, paintPng } from '../../storage/paint-png'
import { chance } from '../chance'

const PICTURES = '/storage/v1/object/public/ad-pictures'
const WALLS = ['#e9e2d3', '#dfe6e1', '#e7dcd6', '#dde1ea'].map(rgb)
const PANELS = ['#8a5a3c', '#3f6f5d', '#a2573d', '#4f5f86'].map(rgb)
const FLOOR = rgb('#c9bda6')

/** The storage has the pictures of most advertisements. The others are shown by their headline. */
export function adPictureUrl(backendUrl: string, { code, format }: AdWeek): string | null {
  // The seed holds nothing but the code, so an advertisement keeps its answer between reads. About
  // three in ten get null.
  if (chance(`${code} picture`) < 0.3) return null
  return `${backendUrl}${PICTURES}/${code}.${format === 'Video' ? 'mp4' : 'png'}`
}

export function adPictureRoutes(): Route[] {
  return [
    {
      method: 'GET',
      path: `${PICTURES}/:name`,
      answer({ params: { name = '' } }) {
        // Each video address gets the same clip. Any other name is painted, and its ending is part
        // of the seed.
        if (name.endsWith('.mp4')) return file(readFileSync(SAMPLE_FILES.plain), 'video/mp4')
        return file(drawPanels(name), 'image/png')
      },
    },
  ]
}

/** Panels on the wall of a room. */
const drawPanels = paintOnce((seed: string) => {
  // `chance` stays below 1, so the index stays within the list: 0.99 of four colours is 3.96,
  // which gives index 3.
  const pick = (colours: readonly (readonly number[])[], of: string) =>
    colours[Math.floor(chance(`${seed} ${of}`) * colours.length)] ?? FLOOR
  const [wall, panel] = [pick(WALLS, 'wall'), pick(PANELS, 'panel')]
  // Gives 2, 3 or 4 columns: a chance of 0.5 makes 1.5, rounded down to 1, so 3.
  const columns = 2 + Math.floor(chance(`${seed} columns`) * 3)
  return paintPng(320, 240, (x, y) => {
    if (y > 0.8) return FLOOR
    const isInside = x > 0.14 && x < 0.86 && y > 0.18 && y < 0.62
    // The place within a column, from 0 up to 1. With three columns, x = 0.5 gives 1.5 and so 0.5,
    // the middle of the second panel. The outer 8% on each side stay wall, which leaves gaps
    // between panels.
    const across = (((x - 0.14) / 0.72) * columns) % 1
    return isInside && across > 0.08 && across < 0.92 ? panel : wall
  })
})
