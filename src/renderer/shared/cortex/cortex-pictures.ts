import { useEffect, useState } from 'react'
import { type CortexPictureRef, cortexPictureOf } from '../../../bridge/cortex/cortex-picture'
import { createPictureReads } from '../../../bridge/create-picture-reads'
import { errorName } from '../../../bridge/error-name'

/** A transparent pixel. */
const WAITING = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw=='
const KEPT_PICTURES_LIMIT = 100

type PictureState = { readonly status: 'loading' | 'none' } | { readonly status: 'ready'; readonly src: string }

const readings = createPictureReads(KEPT_PICTURES_LIMIT)
const keyOf = ({ documentId, file }: CortexPictureRef) => `${documentId}/${file}`

/** The picture as a data address, or null. All who show one picture share one read; a failed read is not kept. */
function loadCortexPicture(picture: CortexPictureRef): Promise<string | null> {
  return readings.get(keyOf(picture), () =>
    vemra.cortex.picture(picture).then(
      (answer) => (answer.status === 'ok' ? answer.picture : undefined),
      (error) => {
        console.error('cortex.picture_failed', { error: errorName(error) })
        return undefined
      },
    ),
  )
}

/** For a sign-out or a change of workspace. */
export const forgetCortexPictures = () => readings.clear()

/** Any address but that of a document's own picture is "none", and is never loaded. */
export function useCortexPicture(src: string | undefined): PictureState {
  const [answer, setAnswer] = useState<{ readonly of: string; readonly picture: string | null } | null>(null)
  useEffect(() => {
    const ref = cortexPictureOf(src)
    if (!src || !ref) return
    let isShown = true
    void loadCortexPicture(ref).then((picture) => isShown && setAnswer({ of: src, picture }))
    return () => {
      isShown = false
    }
  }, [src])

  const ref = cortexPictureOf(src)
  if (!ref) return { status: 'none' }
  // One that has been read has its height before the page is drawn.
  const picture = answer?.of === src ? answer?.picture : readings.found(keyOf(ref))
  if (picture === undefined) return { status: 'loading' }
  return picture === null ? { status: 'none' } : { status: 'ready', src: picture }
}

/** Shows the documents' pictures in content that a web part renders under `root`. Returns what stops the watching. */
export function showCortexPictures(root: Element): () => void {
  const handled = new WeakMap<HTMLImageElement, string>()

  async function show(image: HTMLImageElement) {
    const address = image.dataset.vemraSrc ?? image.getAttribute('src')
    if (address === null || handled.get(image) === address) return
    const ref = cortexPictureOf(address)
    if (!ref) return
    handled.set(image, address)
    image.dataset.vemraSrc = address
    image.src = WAITING
    const picture = await loadCortexPicture(ref)
    if (handled.get(image) !== address) return
    if (picture === null) image.dispatchEvent(new Event('error'))
    else image.src = picture
  }

  function scan() {
    for (const image of root.querySelectorAll('img')) void show(image)
  }
  const changes = new MutationObserver(scan)
  changes.observe(root, { childList: true, subtree: true })
  scan()
  return () => changes.disconnect()
}
