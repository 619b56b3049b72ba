import { logger } from './backend/logger'
import { prepareApp, startApp } from './shell/start-app'

startApp(await prepareApp()).catch((error) => {
  logger.create('app').error('app.start_failed', { error: String(error) })
  process.exitCode = 1
})
