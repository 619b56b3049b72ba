import type { OverlayMotion } from './use-overlay-motion'

/** The classes and the entrance of a dialog or drawer that has none of the standard shapes. */
export interface PanelShape {
  /** Classes that place the box in the window. */
  readonly layout: string
  readonly box: string
  readonly motion?: OverlayMotion
}

/** Further attributes of a dialog or drawer. */
export type PanelAttributes = {
  readonly role?: string
  readonly 'aria-label'?: string
  readonly [data: `data-${string}`]: string | undefined
}

/** Classes of menus and popovers. `no-drag` keeps them clickable over the window's drag region. */
export const FLOATING_LOOK =
  'fixed z-50 overflow-y-auto overscroll-contain rounded-menu border border-border bg-elevated shadow-float [app-region:no-drag]'

/**
 * Classes of full-height panels at the right edge. On Windows the window buttons overlap them: a top border, unlike
 * padding, keeps scrolled content from passing underneath.
 */
export const EDGE_LOOK = 'border-border border-l border-t-elevated bg-elevated in-data-[frame=windows]:border-t-44'

/** Classes of a menu's row, without its height. */
export const MENU_ROW_LOOK =
  'mx-1 flex w-[calc(100%-0.5rem)] rounded-control px-2.5 text-start -outline-offset-2 transition-colors duration-80 usable:hover:bg-hover usable:hover:[--muted:var(--secondary)] unusable:cursor-not-allowed unusable:text-muted any-pointer-coarse:min-h-11'
