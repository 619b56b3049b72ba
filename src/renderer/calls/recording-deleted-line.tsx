import { useEffect, useState } from 'react'
import { FormError } from '../shared/fields/form-error'
import { PLAYLIST_NOTICE_MS } from './playlists/use-playlist-notice'

type DeletedNotice = { readonly key: number; readonly text: string; readonly tone: 'status' | 'alert' }

/** How a deletion ended. A status goes by itself once it has been in sight for a while; an alert stays. */
export function useRecordingDeletedNotice(shown: boolean) {
  const [notice, setNotice] = useState<DeletedNotice | null>(null)
  useEffect(() => {
    if (!shown || notice?.tone !== 'status') return
    const timer = setTimeout(() => setNotice(null), PLAYLIST_NOTICE_MS)
    return () => clearTimeout(timer)
  }, [notice, shown])
  return {
    notice,
    show: (text: string, tone: DeletedNotice['tone']) =>
      setNotice((before) => ({ key: (before?.key ?? 0) + 1, text, tone })),
    clear: () => setNotice(null),
  }
}

/** Stands under whichever page of the calls area shows: a deletion can end after its call's page was left. */
export function RecordingDeletedLine({ notice }: { readonly notice: DeletedNotice | null }) {
  return (
    <div className={notice ? 'border-border border-t px-4 py-2 sm:px-8' : 'sr-only'}>
      <div role="status" className="text-secondary">
        {notice?.tone === 'status' && <p key={notice.key}>{notice.text}</p>}
      </div>
      {notice?.tone === 'alert' && <FormError key={notice.key}>{notice.text}</FormError>}
    </div>
  )
}
