import { type ReactNode, useState } from 'react'
import { cx } from '../../renderer/shared/cx'
import { Skeleton } from '../kit/controls/skeleton'
import { axisOffset, type Size, useMeasuredSlideFit } from './slide-fit'
import { CANVAS_COPY, EMPTY_FAILED_URLS, type SlidePicture, type SlidePreview } from './slide-preview'
import { heldThumbnailUrl, type PaintedThumbnails, thumbnailHasPainted } from './thumbnail-hold'

/** Pictures are long data addresses. A deck keeps those of the current slide and its neighbours, and so does the stage. */
const REMEMBERED_PICTURES = 3

/** `x` and `y` are the point to look at, as fractions of the slide. */
export type SlideZoom = { readonly factor: number; readonly x: number; readonly y: number }

type SlideStageProps = {
  readonly preview: SlidePreview
  /** Width by height. */
  readonly ratio?: number
  /** Fits the slide into the stage's box. Otherwise it takes the full width, and the height follows. */
  readonly fitBox?: boolean
  /** Needs `fitBox`. */
  readonly zoom?: SlideZoom
  readonly failedThumbnailUrls?: ReadonlySet<string>
  /** For the slide's box. */
  readonly className?: string
  /** Laid over the slide, and zoomed with it. Its width is their container's, and their colours are light. */
  readonly children?: ReactNode
}

/** Shows one slide large. The last picture stays until the next one has painted. */
export function SlideStage(props: SlideStageProps) {
  const { preview, ratio = 16 / 9, fitBox = false, zoom, failedThumbnailUrls, className, children } = props
  const { areaRef, box, area } = useMeasuredSlideFit(fitBox, ratio)
  const picture = useStagePicture(preview, failedThumbnailUrls)
  const style =
    box && area ? { ...box, transform: zoom && zoomed(zoom, box, area) } : { width: '100%', aspectRatio: ratio }
  return (
    <div ref={areaRef} className={cx('relative', fitBox && 'size-full', zoom && 'overflow-clip')}>
      <div style={style} className={cx('origin-top-left', fitBox ? 'absolute inset-0 m-auto' : 'relative', className)}>
        <StagePicture preview={preview} picture={picture} />
        {children && (
          <div
            data-on-paper
            // What lies on this slide would be wrong on the last one. It can be focused already.
            className={cx(
              '@container absolute inset-0 isolate',
              picture.showsOtherSlide && 'pointer-events-none opacity-0',
            )}
          >
            {children}
          </div>
        )}
      </div>
    </div>
  )
}

function zoomed({ factor, x, y }: SlideZoom, box: Size, area: Size): string {
  const right = axisOffset(x, box.width, area.width, factor)
  const down = axisOffset(y, box.height, area.height, factor)
  return `translate(${right}px, ${down}px) scale(${factor})`
}

type Painted = { readonly registry: PaintedThumbnails; readonly lastUrl: string | null }
const NOTHING_PAINTED: Painted = { registry: new Map(), lastUrl: null }

type StagePictureState = ReturnType<typeof useStagePicture>

function useStagePicture(preview: SlidePreview, failedThumbnailUrls: ReadonlySet<string> | undefined) {
  const { slideId, thumbnailUrl } = preview
  const [{ registry, lastUrl }, setPainted] = useState(NOTHING_PAINTED)
  const [failedUrl, setFailedUrl] = useState<string | null>(null)
  const imagePainted = lastUrl !== null && lastUrl === thumbnailUrl
  const state = slideStageImageState(preview, failedThumbnailUrls, failedUrl === thumbnailUrl, imagePainted)
  // A slide without a picture says so. What was shown before it is off the screen, and doesn't come back.
  if (state === 'fallback' && lastUrl !== null) setPainted(NOTHING_PAINTED)

  const heldUrl = state === 'loading' ? heldThumbnailUrl(registry, lastUrl, slideId, thumbnailUrl, imagePainted) : null
  return {
    state,
    // The last one stays below, in case the held one was off the screen and has to be decoded again.
    heldUrls: heldUrl === null ? [] : [...new Set([lastUrl ?? heldUrl, heldUrl])],
    showsOtherSlide: heldUrl !== null && heldUrl !== registry.get(slideId),
    isNewSlide: !thumbnailHasPainted(registry, slideId, thumbnailUrl),
    onPainted(url: string) {
      setFailedUrl(null)
      const others = [...registry].filter(([id]) => id !== slideId)
      setPainted({ registry: new Map([...others, [slideId, url] as const].slice(-REMEMBERED_PICTURES)), lastUrl: url })
    },
    onFailed: setFailedUrl,
  }
}

function StagePicture({ preview, picture }: { readonly preview: SlidePreview; readonly picture: StagePictureState }) {
  const { state, heldUrls, showsOtherSlide, isNewSlide, onPainted, onFailed } = picture
  const { thumbnailUrl: url, status } = preview
  if (state === 'fallback') {
    return (
      <p className="absolute inset-0 grid place-items-center border border-edge border-dashed bg-surface text-muted">
        {CANVAS_COPY.noPicture}
      </p>
    )
  }
  const imageClass = 'absolute inset-0 size-full object-contain outline outline-border'
  const currentUrl = status === 'loading' ? undefined : url
  return (
    <>
      {state === 'loading' && heldUrls.length === 0 && <Skeleton decorative className="absolute inset-0" />}
      {/* With its address as the key, a picture keeps its element as it becomes the held one, and never flashes. */}
      {[...heldUrls, ...(currentUrl ? [currentUrl] : [])].map((address) =>
        address === currentUrl ? (
          <img
            key={address}
            data-slide-picture
            src={address}
            alt={CANVAS_COPY.currentSlide}
            decoding="sync"
            draggable={false}
            onLoad={() => onPainted(address)}
            onError={() => onFailed(address)}
            className={imageClass}
          />
        ) : (
          <img
            key={address}
            src={address}
            alt=""
            decoding="sync"
            draggable={false}
            className={cx(
              imageClass,
              showsOtherSlide && isNewSlide && 'opacity-60 transition-opacity delay-150 duration-80',
            )}
          />
        ),
      )}
    </>
  )
}

/** A picture that is known but hasn't painted yet still counts as loading, so that no empty frame flashes. */
export function slideStageImageState(
  { status, thumbnailUrl }: SlidePicture,
  failedThumbnailUrls = EMPTY_FAILED_URLS,
  localFailed = false,
  imagePainted = false,
): 'loading' | 'fallback' | 'image' {
  if (status === 'loading') return 'loading'
  if (!thumbnailUrl || status === 'failed' || localFailed || failedThumbnailUrls.has(thumbnailUrl)) return 'fallback'
  return status === 'resolved' && !imagePainted ? 'loading' : 'image'
}
