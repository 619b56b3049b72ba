import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { useToast } from '../../kit/overlays/toasts'

const TITLE_SAVED = 'Title saved.'
const TITLE_SAVE_FAILED = 'Title save failed'

type Options = {
  readonly initialTitle: string
  /** Each new value after the first starts editing. */
  readonly editSignal?: unknown
  /** The message of a failed `onSave` is a finished sentence, to be shown without a prefix. */
  readonly failureTextIsFinal?: boolean
  /** Gets the trimmed title, which is never empty. */
  readonly onSave: (title: string) => Promise<void>
}

/** A title that is edited in place. Enter and leaving the field save it, Escape gives up. */
export function useInlineTitleEditor({ initialTitle, editSignal, failureTextIsFinal = false, onSave }: Options) {
  const [editing, setEditing] = useState(false)
  const [title, setTitle] = useState(initialTitle)
  const [savedTitle, setSavedTitle] = useState(initialTitle)
  const [saving, setSaving] = useState(false)
  const inputRef = useRef<HTMLInputElement>(null)
  // The field also loses the focus when it is disabled or removed, and that must not commit again.
  const isSettled = useRef(false)
  const { showToast } = useToast()

  const [seenTitle, setSeenTitle] = useState(initialTitle)
  if (initialTitle !== seenTitle) {
    setSeenTitle(initialTitle)
    setTitle(initialTitle)
    setSavedTitle(initialTitle)
  }
  const [seenSignal, setSeenSignal] = useState(editSignal)
  if (editSignal !== undefined && editSignal !== null && editSignal !== seenSignal) {
    setSeenSignal(editSignal)
    setEditing(true)
  }

  useEffect(() => {
    if (!editing) return
    isSettled.current = false
    inputRef.current?.focus()
    inputRef.current?.select()
  }, [editing])

  function endWith(shownTitle: string) {
    isSettled.current = true
    setTitle(shownTitle)
    setEditing(false)
  }

  async function commit() {
    if (isSettled.current) return
    const trimmed = title.trim()
    if (trimmed === '' || trimmed === savedTitle) return endWith(savedTitle)
    isSettled.current = true
    setSaving(true)
    try {
      await onSave(trimmed)
      setSavedTitle(trimmed)
      endWith(trimmed)
      showToast({ message: TITLE_SAVED, tone: 'success' })
    } catch (error) {
      showToast({ message: failureMessage(error, failureTextIsFinal), tone: 'error' })
      endWith(savedTitle)
    } finally {
      setSaving(false)
    }
  }

  function handleKeyDown(event: KeyboardEvent) {
    if (event.nativeEvent.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return
    event.preventDefault()
    if (event.key === 'Enter') void commit()
    else endWith(savedTitle)
  }

  const startEditing = () => setEditing(true)
  const handleBlur = () => void commit()
  return { editing, title, setTitle, savedTitle, saving, inputRef, startEditing, handleBlur, handleKeyDown }
}

function failureMessage(error: unknown, isFinal: boolean): string {
  if (!(error instanceof Error && error.message)) return TITLE_SAVE_FAILED
  return isFinal ? error.message : `${TITLE_SAVE_FAILED}: ${error.message}`
}
