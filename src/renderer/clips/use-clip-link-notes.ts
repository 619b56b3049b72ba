import { useEffect, useLayoutEffect } from 'react'
import type { ClipShareChange } from '../../bridge/clips/clip'
import { withSubject } from '../shared/navigation/late-notes'
import { type PageToasts, toastsFromHere } from '../shared/overlays/toast-list'
import { CLIPS_COPY } from './clips-copy'

/** Their own place in the main window tells how their links stand. */
const shownClips = new Set<string>()

export function useShownClip(clipId: string) {
  useLayoutEffect(() => {
    shownClips.add(clipId)
    return () => void shownClips.delete(clipId)
  }, [clipId])
}

/**
 * Tells in a note that a link was copied, or why not, when its clip is no longer on screen: an upload takes longer than
 * most people stay with their clip. The signed-in frame calls it.
 */
export function useClipLinkNotes() {
  useEffect(() => {
    /** By clip: the toasts of the workspace in which the upload began. */
    const uploads = new Map<string, PageToasts>()
    return vemra.clips.onShareChanged((change) => {
      const toasts = uploads.get(change.clipId) ?? toastsFromHere()
      if (change.share.status === 'uploading') return void uploads.set(change.clipId, toasts)
      uploads.delete(change.clipId)
      tell(change, toasts).catch((error) => console.error('clips.link_outcome_not_told', error))
    })
  }, [])
}

async function tell({ clipId, share, copied }: ClipShareChange, { showToast }: PageToasts) {
  if (shownClips.has(clipId) || !(copied || share.status === 'failed')) return
  const [library, recorder] = await Promise.all([vemra.clips.library(), vemra.clips.getState()])
  const clip = library.find(({ id }) => id === clipId)
  const isInPanel = recorder.status === 'saved' && recorder.clip.id === clipId
  if (!clip || isInPanel) return
  if (share.status === 'failed') showToast({ message: withSubject(share.message, clip.title), tone: 'error' })
  else showToast({ message: withSubject(CLIPS_COPY.linkCopied, clip.title), tone: 'success' })
}
