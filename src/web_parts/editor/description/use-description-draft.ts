import type { Editor } from '@tiptap/core'
import { useEffect, useEffectEvent, useMemo, useState } from 'react'
import { keepPlace } from '../../../renderer/shared/kept-text/keep-place'
import {
  briefSaved,
  closeKeptBrief,
  noteBriefClean,
  noteBriefText,
  openKeptBrief,
  putBriefTextAside,
} from '../../../renderer/shared/kept-text/kept-briefs'
import type { KeptPlace } from '../../../renderer/shared/kept-text/kept-text-state'
import { useKeptPages } from '../../../renderer/shared/reads/kept-pages'
import { workspaceToRead } from '../../../renderer/shared/workspace/use-workspaces'
import { loadMarkdown, markdownOf } from '../markdown/lossless-markdown'

const SAVED_MS = 2_000

export type Description = {
  readonly taskId: string
  readonly title: string
  /** The stored markdown. */
  readonly value: string
  readonly canEdit: boolean
  /** Gives whether the text was saved. It replaces the stored one, whatever that is. */
  readonly onSave: (markdown: string) => Promise<boolean>
  /** Reads the stored markdown just before a save. Null when that fails. */
  readonly readStored?: () => Promise<string | null>
}

/** What is typed into a description's editor, until it is saved or cancelled. Meanwhile it is kept on this computer. */
export function useDescriptionDraft(
  editor: Editor | null,
  { taskId, title, value, canEdit, onSave, readStored }: Description,
) {
  const place = useMemo(() => descriptionPlace(taskId), [taskId])
  const workspaces = useKeptPages()?.workspaces
  /** The text last loaded or saved, from which the person's own began, and the editor's text now. */
  const [baseline, setBaseline] = useState(value)
  const [text, setText] = useState(value)
  const [phase, setPhase] = useState<'idle' | 'saving' | 'saved'>('idle')
  const [failed, setFailed] = useState(false)
  const [saveNote, setSaveNote] = useState<'restored' | 'replaces' | null>(null)
  /** Somebody else's version that the person has been told of. The next save may replace it, and no other. */
  const [toldOf, setToldOf] = useState<string | null>(null)
  const dirty = text !== baseline

  /** The newest stored text: the caller's `value`, or this editor's save if that came later. */
  const [stored, setStored] = useState({ value, text: value })
  if (stored.value !== value) setStored({ value, text: value })

  function openPlace() {
    if (!canEdit) return null
    const workspace = (workspaces && workspaceToRead(workspaces)) ?? ''
    return openKeptBrief({ ...place, title, contentMarkdown: stored.text, lastEditedAt: null }, workspace)
  }

  function noteText() {
    if (!editor) return
    const markdown = markdownOf(editor)
    setText(markdown)
    if (phase === 'saved') setPhase('idle')
    if (!canEdit) return
    if (markdown === baseline) noteBriefClean(place)
    else noteBriefText(place, markdown, baseline, false)
  }

  function takeText(markdown: string, note: typeof saveNote) {
    if (editor) loadMarkdown(editor, markdown)
    noteText()
    setSaveNote(note)
  }

  function loadStored() {
    if (!editor) return
    if (saveNote === 'replaces') putBriefTextAside(place) // Only this shows somebody else's text.
    if (canEdit) noteBriefClean(place)
    openPlace()
    const returnToPlace = keepPlace(editor.view.dom.parentElement ?? editor.view.dom)
    loadMarkdown(editor, stored.text)
    returnToPlace()
    setBaseline(stored.text)
    setText(stored.text)
    setFailed(false)
    setSaveNote(null)
    setToldOf(null)
  }

  async function save() {
    if (!canEdit || !dirty || phase === 'saving') return
    setPhase('saving')
    setFailed(false)
    const newest = readStored ? await readStored() : stored.text
    if (newest === null) {
      setFailed(true) // Somebody else's text may be there, unseen.
      return setPhase('idle')
    }
    if (![baseline, toldOf].some((known) => known?.trim() === newest.trim())) {
      // Somebody else's. Nothing is sent before the person has been told.
      setStored((held) => ({ ...held, text: newest }))
      setToldOf(newest)
      setSaveNote('replaces')
      return setPhase('idle')
    }
    const isSaved = await onSave(text).catch((error) => {
      console.error('tasks.description_save_failed', error)
      return false
    })
    setPhase(isSaved ? 'saved' : 'idle')
    setFailed(!isSaved)
    if (!isSaved) return
    briefSaved(place, text, { contentMarkdown: text, lastEditedAt: null })
    const now = editor && !editor.isDestroyed ? markdownOf(editor) : text
    if (now !== text) noteBriefText(place, now, text, false)
    setBaseline(text)
    setStored((held) => ({ ...held, text }))
    setSaveNote(null)
    setToldOf(null)
  }

  // A newer stored text waits while the person's own is unsaved. During a save, it may be the one that was sent.
  const isBehind = editor !== null && !dirty && phase !== 'saving' && stored.text !== baseline
  const catchUp = useEffectEvent(loadStored)
  const restore = useEffectEvent(() => {
    const kept = openPlace()
    if (kept !== null) takeText(kept, 'restored')
  })
  const onUpdate = useEffectEvent(noteText)

  useEffect(() => {
    if (isBehind) catchUp()
  }, [isBehind])

  useEffect(() => {
    if (!editor) return
    const listener = () => onUpdate()
    editor.on('update', listener)
    if (canEdit) restore()
    return () => {
      editor.off('update', listener)
      closeKeptBrief(place)
    }
  }, [editor, canEdit, place])

  useEffect(() => {
    if (phase !== 'saved') return
    const timer = setTimeout(() => setPhase('idle'), SAVED_MS)
    return () => clearTimeout(timer)
  }, [phase])

  // A third version needs a warning of its own.
  const isOutdated = toldOf !== null && toldOf !== stored.text
  return { place, dirty, phase, failed, saveNote: isOutdated ? null : saveNote, save, cancel: loadStored, takeText }
}

const descriptionPlace = (taskId: string): KeptPlace => ({ kind: 'task-description', placeId: taskId })
