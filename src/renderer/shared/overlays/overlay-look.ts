/** What floats at its anchor: menus and popovers. `no-drag` lets it take presses over the band that moves the window. */
export const FLOATING_LOOK =
  'fixed z-50 overflow-y-auto overscroll-contain rounded-menu border border-border bg-elevated shadow-float [app-region:no-drag]'
