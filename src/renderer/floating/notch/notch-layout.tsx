import type { ReactNode } from 'react'
import type { CallSource } from '../../../bridge/calls/call-values'
import { NotchTile } from '../../shared/notch/notch-pieces'

/** One button over a slim shape, whose two halves show on either side of the notch. */
export const EARS =
  'flex size-full items-center justify-between rounded-menu px-3 font-semibold text-[0.8125rem] outline-notch-focus -outline-offset-2'
export const BODY = 'grid grid-cols-1 gap-3 px-4 pb-4'
export const FAINT = 'type-caption text-notch-faint'

type TileRowProps = { app: CallSource | null; size?: 'card' | 'large'; end?: ReactNode; children: ReactNode }

/** The first row of a grown view: the app's tile, a line or two, and what stands at its end. */
export function TileRow({ app, size = 'card', end, children }: TileRowProps) {
  return (
    <div className="flex items-center gap-3">
      <NotchTile size={size} app={app} />
      <div className="min-w-0 flex-1">{children}</div>
      {end}
    </div>
  )
}

/** One line, whole in the system's tooltip. */
export function Title({ children }: { children: string }) {
  return (
    <h1 dir="auto" title={children} className="truncate font-semibold">
      {children}
    </h1>
  )
}

export function EndButtons({ children }: { children: ReactNode }) {
  return <div className="flex justify-end gap-2">{children}</div>
}
