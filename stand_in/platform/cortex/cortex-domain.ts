/*
 * Joins the knowledge base's route groups, its terminal command and its start option into one
 * Domain. Every group that needs data is built from the same state, so a document changed through
 * one group is the one that the others read.
 */
import type { Domain } from '../domain'
import { page } from '../route'
import { colleagueEditsCommand } from './colleague-command'
import { documentRoutes } from './document-routes'
import { fileRoutes } from './files/file-routes'
import { googleRoutes } from './files/google-routes'
import { pictureRoutes } from './files/picture-routes'
import { signedFileRoutes } from './files/signed-files'
import { folderRoutes } from './folder-routes'
import { intakeRoutes, uploadRoutes } from './intake-routes'
import { searchRoutes } from './search-routes'
import { sharingRoutes } from './sharing-routes'
import { treeRoutes } from './tree-routes'

export const cortexDomain = {
  productRoutes: (state) => [
    ...treeRoutes(state),
    ...documentRoutes(state),
    ...fileRoutes(state),
    ...googleRoutes(state),
    ...pictureRoutes(state),
    ...folderRoutes(state),
    ...intakeRoutes(state),
    ...searchRoutes(state),
    ...sharingRoutes(state),
  ],
  // The slug is only echoed into the page: no document is looked up, so any slug gets an answer.
  publicRoutes: () => [
    { method: 'GET', path: '/cortex/:slug', answer: ({ params }) => page(`Vemra on the web: ${params.slug}`) },
  ],
  // Uploads and signed files are answered on the backend's side, apart from the product routes.
  backendRoutes: (state) => [...uploadRoutes(state), ...signedFileRoutes(state)],
  commands: [colleagueEditsCommand],
  options: { documents: 'about how many documents the knowledge base holds' },
} satisfies Domain
