/** A row of an area's column. The current one carries `aria-current`, "true" or "page". */
export const COLUMN_ROW_CLASS =
  'list-row flex min-h-8 w-full items-center gap-2 rounded-control px-2 text-start text-secondary -outline-offset-2 hover:text-primary aria-[current=true]:font-medium aria-[current=true]:text-primary aria-[current=page]:font-medium aria-[current=page]:text-primary any-pointer-coarse:min-h-11'
