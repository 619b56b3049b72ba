import type { ComponentProps } from 'react'

const FILL = { position: 'absolute', inset: 0, width: '100%', height: '100%' } as const

type ImageProps = ComponentProps<'img'> & {
  readonly alt: string
  /** Covers its positioned container. */
  readonly fill?: boolean
}

/** A plain picture: the desktop app has no service that resizes them. */
export function Image({ alt, fill, style, ...rest }: ImageProps) {
  return <img {...rest} alt={alt} style={fill ? { ...FILL, ...style } : style} />
}
