import { cx } from '../shared/cx'

/** A picture over its word. The ring is drawn inside, because the strip scrolls. */
export const STRIP_ENTRY_CLASS = cx(
  'type-label flex w-full flex-col items-center gap-1 whitespace-nowrap rounded-card normal-case tracking-normal',
  'text-secondary transition-colors duration-80 hover:bg-hover hover:text-primary focus-visible:-outline-offset-2',
  'aria-[current]:bg-selected aria-[current]:font-semibold aria-[current]:text-primary aria-busy:opacity-60',
)
