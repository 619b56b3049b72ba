import { useEffect, useRef, useState } from 'react'
import { pickVoice, voicesOf } from './pick-voice'
import { spokenText } from './spoken-text'

/** The error codes of an utterance that was only cancelled. */
const STOPPED = ['canceled', 'interrupted']

/** Ends the one reading of the page, whether it speaks already or still waits for the voices. */
let stopCurrent: (() => void) | null = null

/** Reads an answer with a voice of the computer. Starting one answer stops any other. */
export function useReadAloud(text: string, onFail: (code: string) => void) {
  const [isReading, setReading] = useState(false)
  const stopOwn = useRef<(() => void) | null>(null)
  const isAvailable = 'speechSynthesis' in window
  useEffect(() => () => stopOwn.current?.(), [])

  function toggle() {
    if (!isAvailable) return
    if (isReading) return stopOwn.current?.()
    setReading(true)
    stopOwn.current = speak(spokenText(text), (errorCode) => {
      setReading(false)
      if (errorCode !== null && !STOPPED.includes(errorCode)) onFail(errorCode)
    })
  }

  return { isAvailable, isReading, toggle }
}

/** Calls `onEnd` once, however the reading ends. Returns a stop function. */
function speak(text: string, onEnd: (errorCode: string | null) => void): () => void {
  const speech = window.speechSynthesis
  function end(errorCode: string | null) {
    if (stopCurrent !== stop) return
    stopCurrent = null
    onEnd(errorCode)
  }
  function stop() {
    if (stopCurrent !== stop) return
    end(null)
    speech.cancel()
  }

  stopCurrent?.()
  stopCurrent = stop
  void voicesOf(speech).then((voices) => {
    if (stopCurrent !== stop) return
    const utterance = new SpeechSynthesisUtterance(text)
    const voice = pickVoice(voices)
    if (voice) Object.assign(utterance, { voice, lang: voice.lang })
    utterance.onend = () => end(null)
    utterance.onerror = ({ error }) => end(error)
    speech.speak(utterance)
  })
  return stop
}
