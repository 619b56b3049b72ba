/*
 * Joins the routes for the agents' memory and the brand kit into one domain, and adds the upload
 * routes for the bucket that receives the brand kit's files.
 */
import { BRAND_KIT_BUCKET } from '../../../src/bridge/cortex/brand-kit-upload'
import { uploadRoutes } from '../cortex/intake-routes'
import type { Domain } from '../domain'
import { brandKitRoutes } from './brand-kit-routes'
import { memoryRoutes } from './memory-routes'

export const panesDomain = {
  productRoutes: (state) => [...memoryRoutes(state), ...brandKitRoutes(state)],
  backendRoutes: (state) => uploadRoutes(state, BRAND_KIT_BUCKET),
  options: { learnings: 'how many more facts wait for review in the agents’ memory' },
} satisfies Domain
