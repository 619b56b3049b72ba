import { app } from 'electron'
import { endFailedStart } from './shell/lifecycle/end-failed-start'
import { type PreparedApp, prepareApp } from './shell/prepare-app'

/** The bulk of the code loads while Electron gets ready. */
async function start(prepared: PreparedApp) {
  const [, { startApp }] = await Promise.all([app.whenReady(), import('./shell/start-app')])
  await startApp(prepared)
}

try {
  start(await prepareApp()).catch(endFailedStart) // Not awaited: Electron only becomes ready after this module has finished.
} catch (error) {
  endFailedStart(error)
}
