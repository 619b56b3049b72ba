/*
 * Asks for the chosen camera without sound and plays it mirrored in a round window that can be
 * dragged by its face. The effect owns the stream: it opens one for each `cameraId` and stops its
 * tracks on cleanup. When the camera is refused or ends by itself, a line of text takes the
 * video's place.
 */
import { useEffect, useRef, useState } from 'react'
import { CLIP_BUBBLE_COPY } from '../../../bridge/clips/clip-panel-copy'
import { DEFAULT_CAMERA_ID } from '../../../bridge/clips/clip-recording'

/** The live camera in a circle that fills its window and drags it. This page has no bridge. */
export function ClipBubbleApp({ cameraId }: { cameraId: string }) {
  const video = useRef<HTMLVideoElement>(null)
  const [isUnavailable, setUnavailable] = useState(false)

  useEffect(() => {
    let isShown = true
    // With `exact` the request fails when that camera is gone, where a plain id would let the
    // browser take another one.
    const wanted = cameraId === DEFAULT_CAMERA_ID || { deviceId: { exact: cameraId } }
    const camera = navigator.mediaDevices.getUserMedia({ video: wanted }).then(
      (stream) => {
        if (isShown && video.current) video.current.srcObject = stream
        // `stop()` fires no `ended` event, so the cleanup below doesn't set this.
        for (const track of stream.getTracks()) track.addEventListener('ended', () => setUnavailable(true))
        return stream.getTracks()
      },
      (error) => {
        console.warn('clip bubble: the camera could not be shown', error)
        if (isShown) setUnavailable(true)
        return []
      },
    )
    return () => {
      isShown = false
      // The request may still be open at cleanup, so the tracks are stopped through the promise,
      // and a stream that comes late is stopped too.
      void camera.then((tracks) => {
        for (const track of tracks) track.stop()
      })
    }
  }, [cameraId])

  return (
    <main className="fixed inset-0 grid select-none place-items-center overflow-hidden rounded-full border-3 border-notch-text bg-notch [-webkit-app-region:drag]">
      {isUnavailable ? (
        <p role="alert" className="text-notch-text type-caption">
          {CLIP_BUBBLE_COPY.unavailable}
        </p>
      ) : (
        <video ref={video} autoPlay muted playsInline className="absolute size-full -scale-x-100 object-cover" />
      )}
    </main>
  )
}
