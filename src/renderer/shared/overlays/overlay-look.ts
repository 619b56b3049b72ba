/** What floats at its anchor: menus and popovers. `no-drag` lets it take presses over the band that moves the window. */
export const FLOATING_LOOK =
  'fixed z-50 overflow-y-auto overscroll-contain rounded-menu border border-border bg-elevated shadow-float [app-region:no-drag]'

/**
 * What stands at the window's right edge from top to bottom. On Windows the system's buttons lie over it: a border, unlike
 * padding, keeps scrolled content from under them.
 */
export const EDGE_LOOK = 'border-border border-l border-t-elevated bg-elevated in-data-[frame=windows]:border-t-44'
