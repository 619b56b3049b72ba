/** Buttons over a slide must show on dark and light pictures alike, so each look has a light and a dark line. */
export const SLIDE_OVERLAY_GLOW = {
  restFill: 'bg-accent/15',
  restBorder: 'border-2 border-dashed border-paper',
  halo: 'ring-1 ring-primary/70 ring-offset-1 ring-offset-paper',
  activeRing: 'ring-2 ring-accent ring-offset-2 ring-offset-paper',
  activeFill: 'bg-accent/25',
  activeBorder: 'border-2 border-accent',
}
