/*
 * Shows the logo button and the theme menu that it opens. The checked theme is read from the
 * remote settings and not from the click, so the tick moves only once changed settings arrive.
 * usePopupMenu holds the open state, and a layout effect here then places the panel beside the
 * strip. A failed save ends as a short message next to the strip.
 */
import { type KeyboardEvent, useLayoutEffect, useRef } from 'react'
import type { ThemeChoice } from '../../../bridge/settings/settings-state'
import { THEME_LABELS } from '../../../bridge/settings/theme-labels'
import { SettingsIcon } from '../../shared/icons/settings-icon'
import { VemraMark } from '../../shared/icons/vemra-logo'
import { isMenuKey } from '../../shared/overlays/is-menu-key'
import { MenuItem, PopupMenu } from '../../shared/overlays/popup-menu'
import { usePopupMenu } from '../../shared/overlays/use-popup-menu'
import { settingsArea } from '../../shared/reads/state-areas'
import { useRemoteState } from '../../shared/reads/use-remote-state'
import { useTransientMessage } from '../../shared/use-transient-message'
import { StripMessage } from './strip-message'

const LOGO_MENU_COPY = { button: 'Theme', title: 'Theme: Light, Dark or System', menu: 'Theme' }
const MENU_GAP_PX = 8
const MENU_WIDTH_PX = 208
/**
 * The array order is the order of the rows, and a theme's index here is also the index that its
 * MenuItem and the menu's initial selection use.
 */
const THEMES = [
  { theme: 'light', icon: 'sun' },
  { theme: 'dark', icon: 'moon' },
  { theme: 'system', icon: 'monitor' },
] as const

/** The logo at the bottom of the strip, which opens the theme menu. */
export function LogoMenu() {
  const settings = useRemoteState(settingsArea)
  // While this is null no row is checked, and a choice of any theme still goes to save, since none
  // equals null.
  const current = settings.status === 'ready' ? settings.theme : null
  const { save, message } = useSaveTheme()
  // With 'dark' current the menu starts at index 1. An unknown theme gives -1 from findIndex,
  // which Math.max raises to the first row.
  const menu = usePopupMenu({
    itemCount: THEMES.length,
    initialIndex: Math.max(
      0,
      THEMES.findIndex(({ theme }) => theme === current),
    ),
    align: 'left',
  })
  // Overrides the default placement, which would cover the strip's entries.
  useLayoutEffect(() => {
    // A layout effect runs before the browser paints, so the panel isn't seen jumping from its
    // default place.
    const { current: panel } = menu.menuRef
    const { current: button } = menu.triggerRef
    if (!menu.open || !panel || !button) return
    const place = () => placeBesideStrip(panel, button)
    place()
    window.addEventListener('resize', place)
    // Closing the menu or unmounting removes the listener, which would otherwise keep placing a
    // panel that is gone.
    return () => window.removeEventListener('resize', place)
  }, [menu.open, menu.menuRef, menu.triggerRef])

  function onKeyDown(event: KeyboardEvent) {
    if (!isMenuKey(event)) return
    event.preventDefault()
    // A menu key only ever opens, whereas a right click on the button toggles.
    menu.openMenu()
  }

  return (
    <div {...menu.rootProps} className="mt-auto grid h-12 shrink-0 place-items-center">
      <button
        type="button"
        {...menu.triggerProps}
        aria-label={LOGO_MENU_COPY.button}
        data-tip={menu.open ? undefined : LOGO_MENU_COPY.title}
        className="grid size-9 place-items-center rounded-card transition-colors duration-80 hover:bg-hover aria-expanded:bg-selected any-pointer-coarse:size-11"
        onKeyDown={onKeyDown}
        onContextMenu={(event) => {
          // Keeps the system's own context menu from appearing over this one.
          event.preventDefault()
          menu.toggle()
        }}
      >
        <VemraMark />
      </button>
      {menu.open && (
        <PopupMenu menu={menu} label={LOGO_MENU_COPY.menu}>
          <div aria-hidden className="type-label px-3.5 pt-1.5 pb-1 text-muted">
            {LOGO_MENU_COPY.menu}
          </div>
          {THEMES.map(({ theme, icon }, index) => (
            <MenuItem
              key={theme}
              menu={menu}
              index={index}
              icon={<SettingsIcon name={icon} size={16} />}
              label={THEME_LABELS[theme]}
              checked={theme === current}
              onSelect={() => theme !== current && save(theme)}
            />
          ))}
        </PopupMenu>
      )}
      {message && <StripMessage>{message}</StripMessage>}
    </div>
  )
}

/** Aligns the panel's bottom edge with the button's. */
function placeBesideStrip(panel: HTMLElement, button: HTMLElement) {
  // The button's parent is the menu's root, which spans the strip's width. A right edge at 72 puts
  // the panel's left at 80px.
  const strip = button.parentElement?.getBoundingClientRect().right ?? 0
  // CSS measures bottom upwards from the window's lower edge: a window 800 high with the button
  // ending at 790 gives 10px.
  const bottom = window.innerHeight - button.getBoundingClientRect().bottom
  // Setting top to 'auto' lets bottom alone fix the position; a leftover top value would compete
  // with it.
  Object.assign(panel.style, {
    left: `${strip + MENU_GAP_PX}px`,
    top: 'auto',
    bottom: `${bottom}px`,
    width: `${MENU_WIDTH_PX}px`,
  })
}

const SAVE_FAILED = "Couldn't change the theme. Try again."

/** One save at a time. The new theme arrives with the pushed settings. */
function useSaveTheme() {
  // A ref and not state, because a second choice must see the change at once, before any render.
  const saving = useRef(false)
  const { message, say } = useTransientMessage()

  async function saveTheme(theme: ThemeChoice) {
    // A choice made during a save is dropped, not queued.
    if (saving.current) return
    saving.current = true
    // Clears the message of an earlier failure before trying again.
    say(null)
    try {
      await vemra.settings.setTheme(theme)
    } catch (error) {
      console.error('logo_menu.save_theme_failed', error)
      say(SAVE_FAILED)
    } finally {
      // Runs after a failure too; without it one failed save would block all later ones.
      saving.current = false
    }
  }
  return { message, save: (theme: ThemeChoice) => void saveTheme(theme) }
}
