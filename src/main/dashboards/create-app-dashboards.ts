/*
 * Joins the dashboards service to the app's backend, a log of its own and the opener for outside
 * links.
 */
import type { Backend } from '../backend/create-backend'
import { logger } from '../backend/logger'
import { openOutside } from '../shell/security/open-outside'
import { createDashboards } from './create-dashboards'

export const createAppDashboards = (backend: Backend) =>
  createDashboards({ ...backend, log: logger.create('dashboards'), openInBrowser: openOutside })
