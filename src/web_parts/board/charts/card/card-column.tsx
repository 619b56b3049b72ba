import type { ReactNode } from 'react'

interface CardColumnProps {
  readonly below: ReactNode
  readonly children: ReactNode
}

/** A card that fills its place, with a line or more beneath it. */
export function CardColumn({ below, children }: CardColumnProps) {
  return (
    <div className="flex h-full min-w-0 flex-col">
      <div className="grid min-w-0 grow grid-cols-[minmax(0,1fr)]">{children}</div>
      {below}
    </div>
  )
}
