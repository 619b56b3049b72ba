/** The height of `ROW_CLASS`. */
export const ROW_PX = 36

/** The view sets `--name`, the width of the name column. */
export const ROW_CLASS = 'grid h-9 grid-cols-[var(--name)_minmax(0,1fr)]'
export const NAME_CELL_CLASS =
  'sticky left-0 z-10 flex min-w-0 items-center gap-1 border-border border-r bg-surface pr-2 pl-4 sm:pl-8'
