import { z } from 'zod'
import type { Domain } from '../domain'
import { json, type ProductRoute, withBody } from '../route'
import { answersCommand } from './agent-run'

/** The real platform visits the page. Here every page under example.com is named after its path, and others have no title. */
const linkMetadataRoute: ProductRoute = {
  method: 'POST',
  path: '/api/desktop/link-metadata',
  answer: withBody(z.object({ url: z.url() }), ({ body }) => {
    const { hostname, pathname } = new URL(body.url)
    const words = hostname.endsWith('example.com') ? pathname.split('/').at(-1)?.replaceAll('-', ' ') : null
    return json({ title: words ? words.charAt(0).toUpperCase() + words.slice(1) : null, icon: null })
  }),
}

export const agentsDomain = {
  productRoutes: () => [linkMetadataRoute],
  commands: [answersCommand],
  options: { wordMs: 'how long an agent takes for one word of an answer' },
} satisfies Domain
