import { type ReactNode, useLayoutEffect, useRef } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { usePrefersReducedMotion } from '../../../../renderer/shared/web/use-prefers-reduced-motion'
import { useA2uiPrint } from '../../contract/board-print'

const CARD_MOUNT_RISE_PX = 6
const CARD_MOUNT_DURATION_SECONDS = 0.24
const EASE_OUT = 'cubic-bezier(0.2, 0.9, 0.3, 1)'
/** No card of a board starts later, however long the board is. */
const LATEST_START_SECONDS = 0.45
/** The position whose card starts after half of that time. */
const HALFWAY_POSITION = 8

/** Says whether a card stood still or entered. */
const CARD_MOUNT_ATTRIBUTE = 'data-card-mount'
export const MOTION_ENTER_ATTRIBUTE = 'data-motion-enter'

interface CardMountProps {
  /** Cards enter one after the other, by their positions. */
  readonly index?: number
  readonly className?: string | undefined
  readonly children: ReactNode
}

/** A card that rises into its place when it is first shown. On paper it stands still. */
export function CardMount(props: CardMountProps) {
  const isOnPaper = useA2uiPrint()?.isOnPaper
  return isOnPaper ? <StillCard {...props} /> : <CardMountEntrance {...props} />
}

function StillCard({ className, children }: CardMountProps) {
  return (
    <div {...{ [CARD_MOUNT_ATTRIBUTE]: 'still' }} className={className}>
      {children}
    </div>
  )
}

function CardMountEntrance({ index = 0, className, children }: CardMountProps) {
  const ref = useRef<HTMLDivElement>(null)
  const standsStill = usePrefersReducedMotion()
  const first = useRef({ index, standsStill })
  useLayoutEffect(() => {
    const element = ref.current
    if (!element || first.current.standsStill || !('animate' in element)) return // Unit tests run without animations.
    const entrance = element.animate([{ opacity: 0, translate: `0 ${CARD_MOUNT_RISE_PX}px` }, {}], {
      duration: CARD_MOUNT_DURATION_SECONDS * 1000,
      delay: cardMountDelaySeconds(first.current.index) * 1000,
      easing: EASE_OUT,
      fill: 'backwards',
    })
    return () => entrance.cancel()
  }, [])
  const marks = standsStill ? { [CARD_MOUNT_ATTRIBUTE]: 'still' } : { [MOTION_ENTER_ATTRIBUTE]: '' }
  return (
    <div ref={ref} {...marks} className={className}>
      {children}
    </div>
  )
}

export function cardMountDelaySeconds(index: number): number {
  return (LATEST_START_SECONDS * index) / (index + HALFWAY_POSITION)
}

interface A2uiCardEntranceProps {
  readonly position: number
  /** Fills the height of its cell. */
  readonly stretch?: boolean
  readonly children: ReactNode
}

export function A2uiCardEntrance({ position, stretch = false, children }: A2uiCardEntranceProps) {
  return (
    <CardMount index={position} className={cx('min-w-0', stretch && 'grid h-full grid-cols-[minmax(0,1fr)]')}>
      {children}
    </CardMount>
  )
}
