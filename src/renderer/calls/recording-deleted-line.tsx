import { useEffect, useState } from 'react'
import { withSubject } from '../shared/navigation/late-notes'
import { DELETE_RECORDING_COPY } from './call-page/delete-recording'
import { PLAYLIST_NOTICE_MS } from './playlists/use-playlist-notice'

type DeletedNotice = { readonly key: number; readonly text: string }

/** Tells for a while that a recording was deleted, and which one: the next call may be open by then. */
export function useRecordingDeletedNotice() {
  const [notice, setNotice] = useState<DeletedNotice | null>(null)
  useEffect(() => {
    if (!notice) return
    const timer = setTimeout(() => setNotice(null), PLAYLIST_NOTICE_MS)
    return () => clearTimeout(timer)
  }, [notice])
  return {
    notice,
    show(title: string | null) {
      const text = withSubject(DELETE_RECORDING_COPY.deleted, title)
      setNotice((before) => ({ key: (before?.key ?? 0) + 1, text }))
    },
    clear: () => setNotice(null),
  }
}

/** Stands under whichever page of the calls area shows: a deletion can end after its call's page was left. */
export function RecordingDeletedLine({ notice }: { readonly notice: DeletedNotice | null }) {
  return (
    <div role="status" className={notice ? 'border-border border-t px-4 py-2 text-secondary sm:px-8' : 'sr-only'}>
      {notice && <p key={notice.key}>{notice.text}</p>}
    </div>
  )
}
