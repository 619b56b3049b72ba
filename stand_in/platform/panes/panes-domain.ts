import type { Domain } from '../domain'
import { memoryRoutes } from './memory-routes'

export const panesDomain = { productRoutes: memoryRoutes } satisfies Domain
