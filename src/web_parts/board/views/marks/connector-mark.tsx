import { cx } from '../../../../renderer/shared/cx'
import { isMonochromeIcon } from '../../../../renderer/shared/icons/is-monochrome-icon'

/** In px: the framed box, and the picture in it. */
const CONNECTOR_MARK_SIZES = {
  xs: { tile: 16, mark: 12 },
  sm: { tile: 24, mark: 16 },
} as const

type ConnectorMarkProps = {
  /** From `connectorIconPath`. */
  readonly iconPath: string | null
  readonly size: keyof typeof CONNECTOR_MARK_SIZES
  readonly variant?: 'tile' | 'bare'
  readonly name?: string
  readonly dimmed?: boolean
  readonly className?: string
}

/** The icon of a connected tool. It decorates a name, and has none of its own for screen readers. */
export function ConnectorMark({
  iconPath,
  size,
  variant = 'tile',
  name,
  dimmed = false,
  className,
}: ConnectorMarkProps) {
  const { tile, mark } = CONNECTOR_MARK_SIZES[size]
  const isBare = variant === 'bare'
  const look = cx(dimmed && 'opacity-50', className)
  const isMonochrome = isMonochromeIcon(iconPath)
  const picture = iconPath && (
    <img
      src={iconPath}
      alt=""
      aria-hidden
      data-tip={name}
      data-icon-color={isMonochrome ? 'monochrome' : 'color'}
      width={mark}
      height={mark}
      className={cx('shrink-0 object-contain', isMonochrome && 'dark:invert', isBare && look)}
    />
  )
  if (isBare) return picture
  return (
    <span
      style={{ width: tile, height: tile }}
      className={cx(
        'inline-grid shrink-0 place-items-center overflow-clip rounded-tick border border-border',
        iconPath ? 'bg-surface' : 'bg-subtle',
        look,
      )}
    >
      {picture}
    </span>
  )
}
