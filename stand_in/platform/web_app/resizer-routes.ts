import { file, type Route, refuse } from '../route'
import type { PlatformState } from '../state'
import { paintPng } from '../storage/paint-png'

const COLOURS = [
  [74, 124, 140],
  [196, 132, 82],
  [112, 128, 88],
  [142, 104, 138],
  [14, 82, 65],
]

/** The path of an agent's preset avatar, which is a wave on a plain background. */
export function presetAvatar(agent: string) {
  return `/avatars/${agent.toLowerCase()}.png`
}

/** The web app's image resizer: renders an avatar at the requested width. */
export function resizerRoutes({ company }: PlatformState): Route[] {
  return [
    {
      method: 'GET',
      path: '/picture',
      answer({ query }) {
        const agent = [...company.agents, company.manager].findIndex(
          ({ name }) => presetAvatar(name) === query.get('url'),
        )
        const width = Number(query.get('w'))
        if (!Number.isInteger(width) || width < 1 || width > 1_024 || !query.has('q')) return refuse(400, 'bad_request')
        return agent < 0 ? refuse(404, 'not_found') : file(drawWave(agent, width), 'image/png')
      },
    },
  ]
}

function drawWave(agent: number, width: number) {
  const background = COLOURS[agent % COLOURS.length] ?? [0, 0, 0]
  return paintPng(width, width, (x, y) => {
    const isBelow = y > 0.5 + 0.2 * Math.sin(x * Math.PI * (agent + 2))
    return background.map((part) => (isBelow ? part + (255 - part) * 0.55 : part))
  })
}
