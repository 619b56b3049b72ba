import { endFailedStart } from './shell/lifecycle/end-failed-start'
import { prepareApp, startWhenReady } from './shell/prepare-app'

try {
  const prepared = await prepareApp()
  startWhenReady(prepared).catch(endFailedStart) // Not awaited: Electron only becomes ready after this module has finished.
} catch (error) {
  endFailedStart(error)
}
