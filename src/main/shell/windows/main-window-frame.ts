/*
 * Chooses the main window's frame by platform, system release and theme, and keeps its colours in
 * step with the theme afterwards. The platform is first reduced to a frame kind, which both the
 * creation options and the later repainting branch on. Both also ask the same Mica check, so a
 * window that was created see-through isn't painted over later.
 */
import type { BrowserWindowConstructorOptions } from 'electron'
import type { FrameKind } from '../../../bridge/app-info'

/**
 * Also the full height of Windows' own buttons, which createMainWindow scales down when the page
 * is zoomed out.
 */
export const TOP_BAND_PX = 44
const TRAFFIC_LIGHT_PX = 12
const FRAME_COLORS = {
  light: { sideMenu: '#f5f6f5', background: '#ffffff', symbol: '#122219' },
  dark: { sideMenu: '#0a0b0a', background: '#0a0b0a', symbol: '#f4f5f4' },
}
/**
 * Lets the Mac's vibrancy or Windows' Mica show through, where a solid colour would cover it.
 */
const SEE_THROUGH = '#00000000'
/**
 * Compared with the first part of the release: 24.6.0 puts the buttons at x = 10, 25.0.0 at x = 6.
 * An unreadable release takes this value itself, and so x = 6.
 */
const FIRST_LARGE_BUTTONS_DARWIN = 25
const FIRST_MICA_BUILD = 22621

export type System = { readonly platform: NodeJS.Platform; readonly osRelease: string }
type Theme = {
  readonly isDark: () => boolean
  /** Gives the function that stops listening. */
  readonly onUpdated: (listener: () => void) => () => void
}
/**
 * Just the two calls that repainting needs, so a test can pass a plain object.
 */
type FramedWindow = {
  readonly setTitleBarOverlay: (overlay: { color: string; symbolColor: string }) => void
  readonly setBackgroundColor: (color: string) => void
}

export function windowFrameForPlatform(platform: NodeJS.Platform): FrameKind {
  if (platform === 'darwin') return 'mac'
  return platform === 'win32' ? 'windows' : 'plain'
}

export function mainWindowFrame(system: System, dark: boolean): BrowserWindowConstructorOptions {
  const colors = FRAME_COLORS[dark ? 'dark' : 'light']
  switch (windowFrameForPlatform(system.platform)) {
    case 'mac':
      return {
        titleBarStyle: 'hiddenInset',
        trafficLightPosition: {
          x: (releasePart(system, 0) ?? FIRST_LARGE_BUTTONS_DARWIN) < FIRST_LARGE_BUTTONS_DARWIN ? 10 : 6,
          y: (TOP_BAND_PX - TRAFFIC_LIGHT_PX) / 2,
        },
        vibrancy: 'sidebar',
        backgroundColor: SEE_THROUGH,
      }
    case 'windows':
      return {
        titleBarStyle: 'hidden',
        titleBarOverlay: { color: SEE_THROUGH, symbolColor: colors.symbol, height: TOP_BAND_PX },
        ...(hasMica(system)
          ? { backgroundMaterial: 'mica', backgroundColor: SEE_THROUGH }
          : { backgroundColor: colors.sideMenu }),
      }
    case 'plain':
      return { backgroundColor: colors.background }
  }
}

/** The Mac repaints its frame by itself. */
export function followThemeForFrame(window: FramedWindow, theme: Theme, system: System): () => void {
  const frame = windowFrameForPlatform(system.platform)
  if (frame === 'mac') return () => {}
  return theme.onUpdated(() => {
    const colors = FRAME_COLORS[theme.isDark() ? 'dark' : 'light']
    // The height is left out, so a change of theme doesn't send the full 44 to a window whose
    // buttons were fitted to a smaller zoom.
    if (frame === 'windows') window.setTitleBarOverlay({ color: SEE_THROUGH, symbolColor: colors.symbol })
    if (!hasMica(system)) window.setBackgroundColor(frame === 'windows' ? colors.sideMenu : colors.background)
  })
}

/**
 * The build is the third part: 10.0.22621 has Mica, 10.0.22000 hasn't. A missing or unreadable
 * build counts as 0, which falls back to a solid colour.
 */
function hasMica(system: System): boolean {
  return system.platform === 'win32' && (releasePart(system, 2) ?? 0) >= FIRST_MICA_BUILD
}

/**
 * Gives null, not NaN, for a part that is missing or isn't all digits, because the callers' `??`
 * would let NaN through.
 */
function releasePart({ osRelease }: System, index: number): number | null {
  const part = osRelease.split('.')[index]?.trim()
  return part && /^\d+$/.test(part) ? Number(part) : null
}
