/** Classes of menus and popovers. `no-drag` keeps them clickable over the window's drag region. */
export const FLOATING_LOOK =
  'fixed z-50 overflow-y-auto overscroll-contain rounded-menu border border-border bg-elevated shadow-float [app-region:no-drag]'

/**
 * Classes of full-height panels at the right edge. On Windows the window buttons overlap them: a top border, unlike
 * padding, keeps scrolled content from passing underneath.
 */
export const EDGE_LOOK = 'border-border border-l border-t-elevated bg-elevated in-data-[frame=windows]:border-t-44'

/** Classes of a row in a menu or a list of choices. */
export const MENU_ROW_LOOK =
  'mx-1 flex w-[calc(100%-0.5rem)] rounded-control px-2.5 py-1.5 text-start -outline-offset-2 transition-colors duration-80 any-pointer-coarse:min-h-11 usable:hover:bg-hover usable:hover:[--muted:var(--secondary)] unusable:cursor-not-allowed unusable:text-muted'
