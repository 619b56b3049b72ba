/** The width of the name column, which stays in place while the lanes scroll under it. */
export const NAME_PX = 280

/** The view sets `--columns`: the name column and the lanes. */
export const ROW_CLASS = 'grid h-9 grid-cols-(--columns)'
export const NAME_CELL_CLASS =
  'sticky left-0 z-10 flex min-w-0 items-center gap-1 border-border border-r bg-surface pr-2 pl-4 sm:pl-8'
