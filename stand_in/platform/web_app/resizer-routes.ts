import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { getAgentAvatarSrc } from '../../../src/web_parts/kit/faces/agent-avatars'
import { file, type Route, refuse } from '../route'
import type { PlatformState } from '../state'

const PORTRAITS = join(import.meta.dirname, '../../../src/renderer/public')

/** The path of an agent's preset avatar: one of the portraits that the app has too. */
export function presetAvatar(agent: string) {
  return `/avatars/${agent.toLowerCase()}.png`
}

/** The web app's image resizer. The portraits are small enough for every width. */
export function resizerRoutes({ company }: PlatformState): Route[] {
  return [
    {
      method: 'GET',
      path: '/picture',
      answer({ query }) {
        const agent = [...company.agents, company.manager].find(({ name }) => presetAvatar(name) === query.get('url'))
        const width = Number(query.get('w'))
        if (!Number.isInteger(width) || width < 1 || width > 1_024 || !query.has('q')) return refuse(400, 'bad_request')
        return agent
          ? file(readFileSync(join(PORTRAITS, getAgentAvatarSrc(agent))), 'image/png')
          : refuse(404, 'not_found')
      },
    },
  ]
}
