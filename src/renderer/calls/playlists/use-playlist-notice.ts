import { useEffect, useState } from 'react'

export const PLAYLIST_NOTICE_MS = 5_000

export type NoticeOutcome = {
  readonly notice?: string
  /** Replaces `notice` when the read that it refers to fails. */
  readonly noticeIfReadFails?: string
  readonly reread: boolean
}
type Reads = { readonly readsLanded: number; readonly reading: boolean; readonly readFailed: boolean }

/** How a change ended. The notice outlasts the read that follows the change, and goes with the next or after a while. */
export function usePlaylistNotice({ readsLanded, reading, readFailed }: Reads) {
  const [stored, setStored] = useState<(NoticeOutcome & { readonly untilRead: number }) | null>(null)
  const current = stored && readsLanded <= stored.untilRead ? stored : null
  const text = (readFailed && current?.noticeIfReadFails) || current?.notice || null

  useEffect(() => {
    if (!stored || !text || reading) return
    const timer = setTimeout(() => setStored(null), PLAYLIST_NOTICE_MS)
    return () => clearTimeout(timer)
  }, [stored, text, reading])

  return {
    text,
    show: (outcome: NoticeOutcome) => setStored({ ...outcome, untilRead: readsLanded + (outcome.reread ? 1 : 0) }),
    clear: () => setStored(null),
  }
}
