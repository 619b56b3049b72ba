import { app, dialog } from 'electron'
import { errorMessage } from '../../backend/error-message'
import { logger } from '../../backend/logger'

const START_FAILED_COPY = {
  title: "Vemra couldn't start",
  text: 'Start it again. If that changes nothing, restart your computer.',
}

/** Exits: left running without a window, the app would hold the single-instance lock against later starts. */
export function endFailedStart(error: unknown) {
  logger.create('app').error('app.start_failed', { error: errorMessage(error) })
  dialog.showErrorBox(START_FAILED_COPY.title, START_FAILED_COPY.text)
  app.exit(1)
}
