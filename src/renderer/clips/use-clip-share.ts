import { useEffect, useRef, useState } from 'react'
import type { ClipShareState, ClipSharingAvailability } from '../../bridge/clips/clip'
import { useTransientState } from '../shared/use-transient-state'
import { useWorkspaceChange } from '../shared/workspace/use-workspace-change'
import { useWorkspaces, workspaceToRead } from '../shared/workspace/use-workspaces'
import { useShownClip } from './use-clip-link-notes'

const LINK_COPIED_MS = 3000

export type ClipShare = ReturnType<typeof useClipShare>

/** Whether clips can be shared. Null until the first answer. */
export function useClipSharing(): ClipSharingAvailability | null {
  const workspace = workspaceToRead(useWorkspaces())
  const [availability, setAvailability] = useState<ClipSharingAvailability | null>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: sharing can be on in one workspace and off in another
  useEffect(() => {
    let latestRead = 0
    async function read() {
      const thisRead = ++latestRead
      const answer = await vemra.clips.sharing().catch((error) => {
        console.warn('clips.sharing_not_read', error)
        return { status: 'unknown' } as const
      })
      if (thisRead === latestRead) setAvailability(answer)
    }
    void read()
    window.addEventListener('focus', read)
    return () => {
      latestRead += 1
      window.removeEventListener('focus', read)
    }
  }, [workspace])
  return availability
}

/** The state of one clip's "Copy link". `listed` is its share state as the library has it. */
export function useClipShare(clipId: string, listed: ClipShareState) {
  const [share, setShare] = useState(listed)
  const [problem, setProblem] = useState(false)
  const [refused, setRefused] = useState<'off' | 'signed-out' | null>(null)
  /** A new object each time, which restarts the timer. */
  const [copied, setCopied] = useTransientState<object>(LINK_COPIED_MS)
  const pushes = useRef(0)

  // Deleting a copy is not pushed. If the clip itself then stays, only the library says so.
  const [listedStatus, setListedStatus] = useState(listed.status)
  if (listed.status !== listedStatus) {
    setListedStatus(listed.status)
    setShare(listed)
  }

  useEffect(
    () =>
      vemra.clips.onShareChanged((change) => {
        if (change.clipId !== clipId) return
        pushes.current += 1
        setShare(change.share)
        if (change.copied) setCopied({})
      }),
    [clipId, setCopied],
  )
  useShownClip(clipId)
  // The availability is read again at both. An older refusal must not outlast a sign-in or a change of workspace.
  useWorkspaceChange(workspaceToRead(useWorkspaces()), () => setRefused(null))
  useEffect(() => {
    const forgetRefusal = () => setRefused(null)
    window.addEventListener('focus', forgetRefusal)
    return () => window.removeEventListener('focus', forgetRefusal)
  }, [])

  async function copy() {
    setProblem(false)
    setRefused(null)
    const pushesBefore = pushes.current
    try {
      const answer = await vemra.clips.share(clipId)
      if (answer.status === 'copied') {
        setShare({ status: 'shared', url: answer.url })
        setCopied({})
      } else if (answer.status === 'uploading') {
        // An upload can fail before this answer arrives, as that of a file that is too large does.
        if (pushes.current === pushesBefore) setShare(answer.share)
      } else {
        setRefused(answer.status)
      }
    } catch (error) {
      console.error('clips.copy_link_failed', error)
      setProblem(true)
    }
  }

  async function cancel() {
    setProblem(false)
    try {
      await vemra.clips.cancelShare(clipId)
      setShare({ status: 'not-shared' })
    } catch (error) {
      console.error('clips.cancel_share_failed', error)
      setProblem(true)
    }
  }

  return { share, copied: copied !== null, problem, refused, copy, cancel }
}
