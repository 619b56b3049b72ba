import { useCallback, useEffect, useRef, useState } from 'react'
import type { ClipShareChange, LibraryClip } from '../../bridge/clips/clip'
import { isClipOutcome } from '../../bridge/clips/clip-recording'
import { createKeptSlot } from '../shared/reads/create-kept-slot'
import { useKeptStore } from '../shared/reads/kept-pages'

export type ClipLibraryView =
  | { readonly status: 'loading' | 'failed' }
  /** `isKept`: the list of the last visit, which may lack the newest clips. */
  | { readonly status: 'ready'; readonly clips: readonly LibraryClip[]; readonly isKept?: boolean }

const keptClips = () => createKeptSlot<readonly LibraryClip[]>()

/**
 * The clips on this computer, newest first. They belong to no workspace and cost no request. A list that is shown stays
 * while it is read again, also when that fails.
 */
export function useClipLibrary() {
  const { store, workspace } = useKeptStore(keptClips)
  const [library, setLibrary] = useState<ClipLibraryView>(() => {
    const clips = workspace === null ? undefined : store?.read(workspace)
    return clips ? { status: 'ready', clips, isKept: true } : { status: 'loading' }
  })
  const latestRead = useRef(0)

  const reread = useCallback(async () => {
    const read = ++latestRead.current
    try {
      const clips = await vemra.clips.library()
      if (read === latestRead.current) setLibrary({ status: 'ready', clips })
    } catch (error) {
      console.error('clips.library_failed', error)
      if (read === latestRead.current) setLibrary((shown) => (shown.status === 'ready' ? shown : { status: 'failed' }))
    }
  }, [])

  // biome-ignore lint/correctness/useExhaustiveDependencies: why a link failed is told only in the workspace that it was for
  useEffect(() => {
    void reread()
    window.addEventListener('focus', reread) // Files may have been moved meanwhile.
    const stopFollowing = vemra.clips.onShareChanged((change) => {
      setLibrary((shown) => withShare(shown, change))
      if (change.share.status === 'shared' || change.share.status === 'not-shared') void reread()
    })
    const stopFollowingRecorder = vemra.clips.onStateChanged((state) => isClipOutcome(state) && void reread())
    return () => {
      stopFollowingRecorder()
      window.removeEventListener('focus', reread)
      stopFollowing()
    }
  }, [reread, workspace])

  useEffect(() => {
    if (library.status === 'ready' && !library.isKept && workspace !== null) store?.keep(workspace, library.clips)
  }, [library, store, workspace])

  return { library, reread }
}

/** Keeps the list current, so that a clip that is opened in the middle of its upload shows where that stands. */
function withShare(library: ClipLibraryView, { clipId, share }: ClipShareChange): ClipLibraryView {
  if (library.status !== 'ready') return library
  return { ...library, clips: library.clips.map((clip) => (clip.id === clipId ? { ...clip, share } : clip)) }
}
