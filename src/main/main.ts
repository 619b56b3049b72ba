import { endFailedStart } from './shell/lifecycle/end-failed-start'
import { prepareApp, startApp } from './shell/start-app'

try {
  const prepared = await prepareApp()
  startApp(prepared).catch(endFailedStart) // Not awaited: Electron only becomes ready after this module has finished.
} catch (error) {
  endFailedStart(error)
}
