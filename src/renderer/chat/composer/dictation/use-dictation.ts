// idle -> starting -> recording -> transcribing -> idle
//
// Every failure ends in "idle" with a note. A server that can't transcribe ends in "off", for good.
import { useCallback, useEffect, useRef, useState } from 'react'
import { MAX_DICTATION_BYTES, MAX_DICTATION_MS } from '../../../../bridge/chat/dictation-limits'
import { useSayAfterLeaving } from '../../../shared/navigation/late-notes'
import { beginWork } from '../../../shared/unsent/begin-work'
import { useLatest } from '../../../shared/use-latest'
import { DICTATION_COPY, dictationMessage, microphoneMessage } from './dictation-copy'

/** The best first. */
const RECORDING_TYPES = ['audio/webm;codecs=opus', 'audio/webm', 'audio/mp4']

export type DictationState =
  | { readonly status: 'idle'; readonly note: string | null }
  | { readonly status: 'recording'; readonly startedAt: number }
  | { readonly status: 'starting' | 'transcribing' | 'off' }

export type Dictation = {
  readonly state: DictationState
  readonly toggle: () => void
  /** Ends a recording and sends nothing. */
  readonly drop: () => void
}

const idle = (note: string | null): DictationState => ({ status: 'idle', note })

/** Records the microphone and hands `onText` what was said. */
export function useDictation(onText: (text: string) => void, { off }: { readonly off: boolean }): Dictation {
  const [state, setState] = useState(idle(null))
  const running = useRef<{ readonly finish: AbortController; readonly abandon: AbortController } | null>(null)
  const newestOnText = useLatest(onText)
  const latestState = useLatest(state)
  const sayAfterLeaving = useSayAfterLeaving()

  // Leaving the chat or closing the window ends the recording, and its words still come. Before it has begun, there is
  // nothing to hear.
  useEffect(() => {
    function leave() {
      if (latestState.current.status !== 'starting') return running.current?.finish.abort()
      running.current?.abandon.abort()
      setState(idle(null)) // The page of a closed window can live on.
    }
    const stop = vemra.app.onSaveAsked(leave)
    return () => {
      stop()
      leave()
    }
  }, [latestState])
  // Switching dictation off frees the microphone and sends nothing.
  useEffect(() => {
    if (!off) return
    running.current?.abandon.abort()
    setState((last) => (last.status === 'off' ? last : idle(null)))
  }, [off])

  async function start() {
    const [finish, abandon] = [new AbortController(), new AbortController()]
    const { isOver } = beginWork()
    running.current = { finish, abandon }
    const ended = await dictate({
      finish: finish.signal,
      abandon: abandon.signal,
      isOver,
      onState: setState,
      onText: (text) => newestOnText.current(text),
    })
    if (abandon.signal.aborted) return
    setState(ended)
    if (ended.status === 'idle' && ended.note) sayAfterLeaving(ended.note)
  }

  function toggle() {
    if (off) return
    if (state.status === 'recording') running.current?.finish.abort()
    else if (state.status === 'idle') void start()
  }

  const drop = useCallback(() => {
    if (latestState.current.status === 'recording') running.current?.abandon.abort()
  }, [latestState])

  return { state: off ? { status: 'off' } : state, toggle, drop }
}

type Run = {
  /** Ends the recording, which is then transcribed. */
  readonly finish: AbortSignal
  /** Ends everything. After it nothing is sent, and no callback is called. */
  readonly abandon: AbortSignal
  /** The person has signed out: their words go nowhere. */
  readonly isOver: () => boolean
  readonly onState: (state: DictationState) => void
  readonly onText: (text: string) => void
}

/** One dictation, from asking for the microphone to its text. Resolves to the state that it ends in. */
async function dictate(run: Run): Promise<DictationState> {
  const mimeType = recordingKind()
  if (!mimeType) return idle(DICTATION_COPY.noRecorder)

  run.onState({ status: 'starting' })
  let stream: MediaStream | undefined
  let recording: Recording
  try {
    stream = await navigator.mediaDevices.getUserMedia({ audio: true })
    if (run.abandon.aborted) return idle(null)
    recording = await record(stream, mimeType, run)
  } catch (error) {
    console.warn('chat.microphone_refused', error)
    return idle(microphoneMessage(error))
  } finally {
    for (const track of stream?.getTracks() ?? []) track.stop()
  }
  return run.abandon.aborted ? idle(null) : transcribe(recording, run)
}

function recordingKind(): string | undefined {
  if (typeof MediaRecorder === 'undefined' || !navigator.mediaDevices) return undefined
  return RECORDING_TYPES.find((type) => MediaRecorder.isTypeSupported(type))
}

type Recording = { readonly clip: Blob; readonly durationMs: number }

/** Also ends at the time limit, and when the microphone is unplugged. */
async function record(stream: MediaStream, mimeType: string, { finish, abandon, onState }: Run): Promise<Recording> {
  const recorder = new MediaRecorder(stream, { mimeType })
  const pieces: Blob[] = []
  recorder.ondataavailable = ({ data }) => pieces.push(data)
  const stopped = new Promise((resolve) => {
    recorder.onstop = resolve
  })
  recorder.start()
  const startedAt = Date.now()
  onState({ status: 'recording', startedAt })

  const stop = () => recorder.state !== 'inactive' && recorder.stop()
  const timer = setTimeout(stop, MAX_DICTATION_MS)
  finish.addEventListener('abort', stop)
  abandon.addEventListener('abort', stop)
  await stopped
  clearTimeout(timer)
  return { clip: new Blob(pieces, { type: mimeType }), durationMs: Math.round(Date.now() - startedAt) }
}

async function transcribe(
  { clip, durationMs }: Recording,
  { abandon, isOver, onState, onText }: Run,
): Promise<DictationState> {
  if (clip.size === 0) return idle(DICTATION_COPY.empty)
  if (clip.size > MAX_DICTATION_BYTES) return idle(DICTATION_COPY.tooLarge)
  onState({ status: 'transcribing' })
  try {
    const audio = new Uint8Array(await clip.arrayBuffer())
    if (isOver()) return idle(null)
    const answer = await vemra.chat.transcribe({ audio, mimeType: clip.type, durationMs })
    if (answer.status === 'unsupported') return { status: 'off' }
    if (answer.status !== 'ok') return idle(dictationMessage(answer))
    if (answer.text.trim() === '') return idle(DICTATION_COPY.nothingHeard)
    if (!abandon.aborted && !isOver()) onText(answer.text)
    return idle(null)
  } catch (error) {
    console.error('chat.dictation_failed', error)
    return idle(DICTATION_COPY.couldNot)
  }
}
