import type { RecorderState } from '../../bridge/recorder/recorder-state'

const NOT_HERE = 'Call recording is not available on this computer'

/** Takes the call recorder's place where nothing can be recorded, so that nobody else needs to know. */
export function createInertRecorder(status: 'unsupported' | 'unavailable') {
  const refuse = (): void => {
    throw new Error(NOT_HERE)
  }
  return {
    getState: (): RecorderState => ({ status }),
    onStateChanged: (_listener: (state: RecorderState) => void) => () => {},
    getLive: () => null,
    onLiveChanged: () => () => {},
    setActive() {},
    keepRecording() {},
    dismissCall() {},
    async stop() {},
    async pause() {},
    async resume() {},
    async requestPermission() {},
    async shutdown() {},
    recordByHand: async () => refuse(),
    recordCall: refuse,
    recordAnyway: refuse,
  }
}
