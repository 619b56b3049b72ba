/*
 * Connects the application menu to the settings, the main window, the help links and the updater.
 * `showAppMenu` builds the templates and installs them through the function it is given;
 * afterwards the update check and the theme are fed into the menu it returns. `chooseTheme` uses
 * `showUpdateCheck` before its declaration, which works because it runs only on a click, when the
 * menu is complete.
 */
import { app, Menu } from 'electron'
import type { ThemeChoice } from '../../bridge/settings/settings-state'
import type { UpdateState } from '../../bridge/updates/update-state'
import { errorMessage } from '../backend/error-message'
import { logger } from '../backend/logger'
import type { Shell } from '../shell/create-shell'
import { openOutside } from '../shell/security/open-outside'
import { followShownTheme, systemTheme } from '../shell/windows/app-theme'
import { createHelpLinks } from './create-help-links'
import { showAppMenu } from './show-app-menu'

const log = logger.create('menu')

type Updates = { readonly getState: () => UpdateState; readonly checkFromMenu: () => void }

export function createAppMenu({ settings, mainWindow, settingsRequest, webPages }: Shell, updates: Updates) {
  function openSettings() {
    settingsRequest.ask()
    mainWindow.bringToFront()
  }

  function chooseTheme(look: ThemeChoice) {
    try {
      settings.setTheme(look)
    } catch (error) {
      log.error('menu.theme_not_saved', { error: errorMessage(error) })
      showUpdateCheck() // Installs the menu again: the system has already moved the tick.
    }
  }

  const links = createHelpLinks({
    origin: webPages.origin(),
    version: app.getVersion(),
    openExternal: openOutside,
    log,
  })
  const menu = showAppMenu(
    process.platform,
    { openSettings, chooseTheme, onZoom: mainWindow.zoomFromMenu, ...links },
    { choice: settings.get().theme, dark: systemTheme.isDark() },
    (template) => Menu.setApplicationMenu(Menu.buildFromTemplate(template)),
  )
  // Null disables the menu item. The update state is read at each call, and each call installs the
  // menu again.
  const showUpdateCheck = () =>
    menu.setUpdateCheck(updates.getState().status === 'unavailable' ? null : updates.checkFromMenu)

  // The first installation has the update check disabled, so the real state is applied right after
  // it.
  showUpdateCheck()
  followShownTheme(settings, systemTheme, menu.setTheme)
  return menu
}
