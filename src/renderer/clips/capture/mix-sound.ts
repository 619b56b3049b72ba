/**
 * Mixes one or two sound tracks into one through Web Audio. A source passes its own gain, then the
 * shared limiter, whose output feeds the stream that the returned track comes from. The caller
 * gets `stop` with it, which closes the whole graph.
 */
const MIX_SAMPLE_RATE = 48_000
const MICROPHONE_GAIN = 1
const COMPUTER_SOUND_UNDER_VOICE = 0.5
/** Two loud sources together would clip. */
const LIMITER = { threshold: -1, knee: 0, ratio: 20, attack: 0.003, release: 0.25 }

type SoundSources = { readonly computer: MediaStreamTrack; readonly microphone: MediaStreamTrack | null }

/** One track of the computer's sound under the microphone. A media recorder takes only one sound track. */
export function mixSound({ computer, microphone }: SoundSources) {
  const context = new AudioContext({ sampleRate: MIX_SAMPLE_RATE, latencyHint: 'playback' })
  const output = new MediaStreamAudioDestinationNode(context, { channelCount: 2 })
  const limiter = new DynamicsCompressorNode(context, LIMITER)
  limiter.connect(output)

  function add(track: MediaStreamTrack, gain: number) {
    const source = context.createMediaStreamSource(new MediaStream([track]))
    source.connect(new GainNode(context, { gain })).connect(limiter)
  }
  // The computer alone plays at 1. With a microphone it drops to 0.5, about 6 dB, while the voice
  // stays at 1.
  add(computer, microphone ? COMPUTER_SOUND_UNDER_VOICE : 1)
  if (microphone) add(microphone, MICROPHONE_GAIN)
  context.resume().catch((error) => console.warn('clip capture: the sound mix did not start', error))

  let isStopped = false
  function stop() {
    // Closing a closed context rejects, so a second call does nothing.
    if (isStopped) return
    isStopped = true
    context.close().catch((error) => console.warn('clip capture: the sound mix did not close cleanly', error))
  }

  const [track] = output.stream.getAudioTracks()
  if (track) return { track, stop }
  stop()
  throw new Error('The sound mix gave no track')
}
