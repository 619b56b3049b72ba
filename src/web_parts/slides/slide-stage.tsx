import { type ReactNode, useState } from 'react'
import { cx } from '../../renderer/shared/cx'
import { Skeleton } from '../kit/controls/skeleton'
import { axisOffset, type Size, useMeasuredSlideFit } from './slide-fit'
import { CANVAS_COPY, NO_FAILED_URLS, type SlidePicture, type SlidePreview } from './slide-preview'

/** `x` and `y` are the point to look at, as fractions of the slide. */
type SlideZoom = { readonly factor: number; readonly x: number; readonly y: number }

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
  /** Laid over the slide: they position themselves within its box, and are zoomed with it. */
  readonly children?: ReactNode
}

/** Shows one slide large. */
export function SlideStage(props: SlideStageProps) {
  const { preview, ratio = 16 / 9, fitBox = false, zoom, failedThumbnailUrls, className, children } = props
  const { areaRef, box, area } = useMeasuredSlideFit(fitBox, ratio)
  const style =
    box && area ? { ...box, transform: zoom && zoomed(zoom, box, area) } : { width: '100%', aspectRatio: ratio }
  return (
    <div ref={areaRef} className={cx('relative', fitBox && 'size-full', zoom && 'overflow-clip')}>
      <div style={style} className={cx('origin-top-left', fitBox ? 'absolute inset-0 m-auto' : 'relative', className)}>
        <StagePicture key={preview.thumbnailUrl} preview={preview} failedThumbnailUrls={failedThumbnailUrls} />
        {children}
      </div>
    </div>
  )
}

function zoomed({ factor, x, y }: SlideZoom, box: Size, area: Size): string {
  const right = axisOffset(x, box.width, area.width, factor)
  const down = axisOffset(y, box.height, area.height, factor)
  return `translate(${right}px, ${down}px) scale(${factor})`
}

function StagePicture({ preview, failedThumbnailUrls }: Pick<SlideStageProps, 'preview' | 'failedThumbnailUrls'>) {
  const [outcome, setOutcome] = useState<'painted' | 'failed' | null>(null)
  const state = slideStageImageState(preview, failedThumbnailUrls, outcome === 'failed', outcome === 'painted')
  if (state === 'fallback') {
    return (
      <p className="absolute inset-0 grid place-items-center border border-edge border-dashed bg-surface text-muted">
        {CANVAS_COPY.noPicture}
      </p>
    )
  }
  return (
    <>
      {state === 'loading' && <Skeleton decorative className="absolute inset-0" />}
      {preview.status !== 'loading' && (
        <img
          data-slide-picture
          src={preview.thumbnailUrl}
          alt={CANVAS_COPY.currentSlide}
          draggable={false}
          onLoad={() => setOutcome('painted')}
          onError={() => setOutcome('failed')}
          className="absolute inset-0 size-full object-contain outline outline-border"
        />
      )}
    </>
  )
}

/** A picture that is known but hasn't painted yet still counts as loading, so that no empty frame flashes. */
export function slideStageImageState(
  { status, thumbnailUrl }: SlidePicture,
  failedThumbnailUrls = NO_FAILED_URLS,
  localFailed = false,
  imagePainted = false,
): 'loading' | 'fallback' | 'image' {
  if (status === 'loading') return 'loading'
  if (!thumbnailUrl || status === 'failed' || localFailed || failedThumbnailUrls.has(thumbnailUrl)) return 'fallback'
  return status === 'resolved' && !imagePainted ? 'loading' : 'image'
}
