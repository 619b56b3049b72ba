/*
 * Builds the application menu as an Electron template and hands it to `show`. The closure of
 * `showAppMenu` holds the state; a setter merges its change into it, and the whole template is
 * then built again. The setters for sign-in and theme skip equal values, while the one for the
 * update check installs each time. macOS gets settings and updates in the app's menu, and other
 * systems get them under File and Help.
 */
import type { BaseWindow, MenuItemConstructorOptions as MenuItem } from 'electron'
import type { ThemeChoice } from '../../bridge/settings/settings-state'
import { THEME_LABELS } from '../../bridge/settings/theme-labels'
import type { ShownTheme } from '../shell/windows/app-theme'
import type { ZoomStep } from '../shell/windows/window-zoom'

/**
 * The order in which the radio items appear.
 */
const LOOK_ORDER: readonly ThemeChoice[] = ['light', 'dark', 'system']
const TOGGLE_THEME_SHORTCUT = 'CommandOrControl+Shift+L'
const SETTINGS_NEEDS_SIGN_IN = 'Sign in to change the settings'
const UPDATES_UNAVAILABLE = "This copy of Vemra doesn't update itself"
const SEPARATOR: MenuItem = { type: 'separator' }

type Actions = {
  readonly openSettings: () => void
  readonly checkForUpdates: () => void
  /** `window` is the one that the item was chosen in. */
  readonly onZoom: (step: ZoomStep, window: BaseWindow | undefined) => void
  readonly chooseTheme: (look: ThemeChoice) => void
  readonly sendFeedback: () => void
  readonly openVemraOnTheWeb: () => void
}
type MenuState = { readonly signedIn: boolean; readonly canUpdate: boolean; readonly theme: ShownTheme }

/** Installs the application menu at once, and again whenever something in it changes. */
export function showAppMenu(
  platform: string,
  actions: Omit<Actions, 'checkForUpdates'>,
  firstTheme: ShownTheme,
  show: (template: MenuItem[]) => void,
) {
  // Starts signed out and without updates, so both gated items are disabled until a setter says
  // otherwise.
  let state: MenuState = { signedIn: false, canUpdate: false, theme: firstTheme }
  // Kept beside the state, because the template only needs to know whether there is a check, not
  // which one.
  let updateCheck: (() => void) | null = null

  // Merges the change into the state before building, so the other fields keep their last values.
  // An empty change installs the state as it is, which serves for the first installation.
  function install(change: Partial<MenuState>) {
    state = { ...state, ...change }
    // The check is looked up at the click and not when the template is built, so the item runs
    // whichever check was set last.
    show(appMenuTemplate(platform, { ...actions, checkForUpdates: () => updateCheck?.() }, state))
  }

  install({})
  return {
    setSignedIn(signedIn: boolean) {
      // An unchanged value must not install, as that would close a menu the person has open.
      if (signedIn !== state.signedIn) install({ signedIn })
    },
    setUpdateCheck(check: (() => void) | null) {
      updateCheck = check
      // Installs even when nothing has changed. `createAppMenu` relies on this to put the tick
      // back after a theme couldn't be saved.
      install({ canUpdate: check !== null })
    },
    setTheme(theme: ShownTheme) {
      // Both fields count. When the choice is 'system' and the system turns dark, `choice` stays
      // equal, but the label of the theme switch depends on `dark`.
      if (theme.choice !== state.theme.choice || theme.dark !== state.theme.dark) install({ theme })
    },
  }
}

function appMenuTemplate(platform: string, actions: Actions, { signedIn, canUpdate, theme }: MenuState): MenuItem[] {
  const settings = gated(
    { label: 'Settings…', accelerator: 'CommandOrControl+,', click: () => actions.openSettings() },
    signedIn ? null : SETTINGS_NEEDS_SIGN_IN,
  )
  const updates = gated(
    { label: 'Check for Updates…', click: () => actions.checkForUpdates() },
    canUpdate ? null : UPDATES_UNAVAILABLE,
  )
  const helpLinks: MenuItem[] = [
    { label: 'Send Feedback', click: () => actions.sendFeedback() },
    { label: 'Vemra on the Web', click: () => actions.openVemraOnTheWeb() },
  ]
  const middle: MenuItem[] = [{ role: 'editMenu' }, viewMenu(actions, theme), { role: 'windowMenu' }]

  if (platform === 'darwin') {
    const help: MenuItem = { label: 'Help', role: 'help', submenu: helpLinks }
    // The app's menu has to come first: macOS treats the first menu as the application's own.
    return [macAppMenu(settings, updates), { role: 'fileMenu' }, ...middle, help]
  }
  return [
    { label: 'File', submenu: [settings, SEPARATOR, { role: 'quit' }] },
    ...middle,
    { label: 'Help', role: 'help', submenu: [...helpLinks, SEPARATOR, updates] },
  ]
}

function gated(item: MenuItem, reason: string | null): MenuItem {
  // Returns a copy with the reason in it, or the item itself when there is no reason. An empty
  // reason would leave the item enabled.
  return reason ? { ...item, enabled: false, toolTip: reason, sublabel: reason } : item
}

function macAppMenu(settings: MenuItem, updates: MenuItem): MenuItem {
  return {
    label: 'Vemra',
    submenu: [
      { label: 'About Vemra', role: 'about' },
      SEPARATOR,
      settings,
      updates,
      SEPARATOR,
      { role: 'services' },
      { label: 'Hide Vemra', role: 'hide' },
      { role: 'hideOthers' },
      { role: 'unhide' },
      SEPARATOR,
      { label: 'Quit Vemra', role: 'quit' },
    ],
  }
}

/**
 * Zoom In is listed twice because an item holds one accelerator. The hidden one listens for the
 * plus key, and needs `acceleratorWorksWhenHidden` to do so.
 */
function viewMenu({ onZoom, chooseTheme }: Actions, theme: ShownTheme): MenuItem {
  // Not the zoom roles: they would also zoom the small windows, and wouldn't save the level.
  const zoom = (label: string, accelerator: string, step: ZoomStep): MenuItem => ({
    label,
    accelerator,
    // Passes on the window that Electron reports, which can be undefined when no window is open.
    click: (_item, window) => onZoom(step, window),
  })
  return {
    label: 'View',
    submenu: [
      { role: 'reload' },
      { role: 'forceReload' },
      { role: 'toggleDevTools' },
      SEPARATOR,
      zoom('Actual Size', 'CommandOrControl+0', 'reset'),
      zoom('Zoom In', 'CommandOrControl+=', 'in'),
      { ...zoom('Zoom In', 'CommandOrControl+Plus', 'in'), visible: false, acceleratorWorksWhenHidden: true },
      zoom('Zoom Out', 'CommandOrControl+-', 'out'),
      SEPARATOR,
      appearanceMenu(theme, chooseTheme),
      SEPARATOR,
      { role: 'togglefullscreen' },
    ],
  }
}

function appearanceMenu({ choice, dark }: ShownTheme, chooseTheme: Actions['chooseTheme']): MenuItem {
  // Goes by the look on screen, not by the choice. With 'system' on a dark computer it offers
  // light, and a click then replaces 'system' with a fixed 'light'.
  const oppositeTheme = dark ? 'light' : 'dark'
  const looks = LOOK_ORDER.map(
    (look): MenuItem => ({
      type: 'radio',
      label: THEME_LABELS[look],
      checked: look === choice,
      // A click on the look already chosen saves nothing.
      click: () => look !== choice && chooseTheme(look),
    }),
  )
  const toggle: MenuItem = {
    label: `Switch to ${THEME_LABELS[oppositeTheme]}`,
    accelerator: TOGGLE_THEME_SHORTCUT,
    click: () => chooseTheme(oppositeTheme),
  }
  return { label: 'Appearance', submenu: [...looks, SEPARATOR, toggle] }
}
