import { cx } from '../../shared/cx'

/** Starts below the system's window buttons, and is translucent where the system supports it. */
export const STRIP_CLASS = cx(
  'flex w-18 shrink-0 flex-col bg-side pt-11',
  'in-data-[frame=mac]:bg-side/60 in-data-[frame=windows]:bg-side/60 in-data-[frame=windows]:pt-4',
)

/** An icon above its label. The focus ring is inset, because the strip scrolls. */
export const STRIP_ENTRY_CLASS = cx(
  'type-label flex w-full flex-col items-center gap-0.5 whitespace-nowrap rounded-card normal-case tracking-tight',
  'text-secondary transition-colors duration-80 hover:bg-hover hover:text-primary focus-visible:-outline-offset-2',
  'aria-[current]:bg-selected aria-[current]:font-semibold aria-[current]:text-primary aria-busy:opacity-60',
)
