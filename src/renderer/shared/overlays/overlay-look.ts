/** Classes of menus and popovers. `no-drag` keeps them clickable over the window's drag region. */
export const FLOATING_LOOK =
  'fixed z-50 overflow-y-auto overscroll-contain rounded-menu border border-border bg-elevated shadow-float [app-region:no-drag]'

/**
 * Classes of full-height panels at the right edge. On Windows the window buttons overlap them: a top border, unlike
 * padding, keeps scrolled content from passing underneath.
 */
export const EDGE_LOOK = 'border-border border-l border-t-elevated bg-elevated in-data-[frame=windows]:border-t-44'
