import { useRef, useState } from 'react'
import type { DesktopApi } from '../../../bridge/contract'
import { errorName } from '../../../bridge/error-name'
import { refusalWords } from '../use-cortex-change'
import { DOCUMENT_COPY as COPY } from './document-copy'

type DownloadAnswer = Awaited<ReturnType<DesktopApi['cortex']['downloadOriginal']>>

/** `note` says how the last download ended. */
export function useDownloadOriginal(slug: string) {
  const running = useRef(false)
  const [state, setState] = useState<{ busy: boolean; note: string | null }>({ busy: false, note: null })

  async function download() {
    if (running.current) return
    running.current = true
    setState({ busy: true, note: null })
    const note = await vemra.cortex.downloadOriginal({ slug }).then(noteOf, (error) => {
      console.error('cortex.download_failed', { error: errorName(error) })
      return COPY.downloadFailed
    })
    running.current = false
    setState({ busy: false, note })
  }
  return { ...state, download: () => void download() }
}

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
