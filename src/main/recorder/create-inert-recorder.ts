import type { Recorder } from './machine/create-recorder'

const NOT_HERE = 'Call recording is not available on this computer'

/** Takes the call recorder's place where nothing can be recorded, so that nobody else needs to know. */
export function createInertRecorder(status: 'unsupported' | 'unavailable' | 'not-configured'): Recorder {
  const refuse = (): void => {
    throw new Error(NOT_HERE)
  }
  return {
    getState: () => ({ status }),
    onStateChanged: () => () => {},
    getLive: () => null,
    onLiveChanged: () => () => {},
    setActive() {},
    keepRecording() {},
    dismissCall() {},
    async stop() {},
    async pause() {},
    async resume() {},
    async requestPermission() {},
    recordByHand: async () => refuse(),
    recordCall: refuse,
    chooseWorkspace: refuse,
    recordAnyway: refuse,
  }
}
