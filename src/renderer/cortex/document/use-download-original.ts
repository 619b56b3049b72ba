/*
 * Downloads a document's original file and turns each outcome into a note for the page. A note
 * that reports a problem is also handed to `sayAfterLeaving` together with the title, so that it
 * makes sense away from the document.
 */
import { useRef, useState } from 'react'
import type { DesktopApi } from '../../../bridge/contract'
import { errorName } from '../../../bridge/error-name'
import { useSayAfterLeaving, withSubject } from '../../shared/navigation/late-notes'
import { refusalWords } from '../use-cortex-change'
import { DOCUMENT_COPY as COPY } from './document-copy'

type DownloadAnswer = Awaited<ReturnType<DesktopApi['cortex']['downloadOriginal']>>

/**
 * Outcomes that need no late note. Null is a cancelled download.
 */
const ENDED_WELL: readonly (string | null)[] = [COPY.downloaded, COPY.downloadOpened, null]

/** `note` says how the last download ended. A large file takes longer than most people stay on its page. */
export function useDownloadOriginal(slug: string, title: string) {
  // A ref changes at once, so a second press is stopped even before the busy state has rendered.
  const running = useRef(false)
  const sayAfterLeaving = useSayAfterLeaving()
  const [state, setState] = useState<{ busy: boolean; note: string | null }>({ busy: false, note: null })

  async function download() {
    if (running.current) return
    running.current = true
    setState({ busy: true, note: null })
    // A rejected call becomes a note too, so the lines below still run and free the hook for
    // another download.
    const note = await vemra.cortex.downloadOriginal({ slug }).then(noteOf, (error) => {
      console.error('cortex.download_failed', { error: errorName(error) })
      return COPY.downloadFailed
    })
    running.current = false
    setState({ busy: false, note })
    if (note !== null && !ENDED_WELL.includes(note)) sayAfterLeaving(withSubject(note, title))
  }
  return { ...state, download: () => void download() }
}

/**
 * Statuses without a case of their own get their words from `refusalWords`.
 */
function noteOf(answer: DownloadAnswer): string | null {
  switch (answer.status) {
    case 'saved':
      return COPY.downloaded
    case 'opened':
      return COPY.downloadOpened
    case 'cancelled':
      return null
    case 'too-large':
      return COPY.downloadTooLarge
    case 'not-saved':
      return COPY.downloadNotSaved
    default:
      return refusalWords(answer, { refused: COPY.downloadRefused, failed: COPY.downloadFailed })
  }
}
