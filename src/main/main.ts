import { endFailedStart } from './shell/lifecycle/end-failed-start'
import { prepareApp, startApp } from './shell/start-app'

try {
  const prepared = await prepareApp()
  startApp(prepared).catch(endFailedStart) // Not waited for: Electron is ready only after this file.
} catch (error) {
  endFailedStart(error)
}
