/*
 * Builds the account settings on the app's backend, with its photo cache and with requests that
 * log as "account-settings".
 */
import type { Backend } from '../backend/create-backend'
import { logger } from '../backend/logger'
import { createAccountSettings } from './create-account-settings'

export function createAppAccountSettings({ createRequests, photos }: Backend) {
  const log = logger.create('account-settings')
  return createAccountSettings({ requests: createRequests({ log, subject: 'Settings' }), photos })
}
