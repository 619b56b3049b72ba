import type { Domain } from '../domain'
import { page } from '../route'
import { documentRoutes } from './document-routes'
import { folderRoutes } from './folder-routes'
import { intakeRoutes, uploadRoutes } from './intake-routes'
import { searchRoutes } from './search-routes'
import { treeRoutes } from './tree-routes'

export const cortexDomain = {
  productRoutes: (state) => [
    ...treeRoutes(state),
    ...documentRoutes(state),
    ...folderRoutes(state),
    ...intakeRoutes(state),
    ...searchRoutes(state),
  ],
  publicRoutes: () => [
    { method: 'GET', path: '/cortex/:slug', answer: ({ params }) => page(`Vemra on the web: ${params.slug}`) },
  ],
  backendRoutes: uploadRoutes,
  options: { documents: 'about how many documents the knowledge base holds' },
} satisfies Domain
