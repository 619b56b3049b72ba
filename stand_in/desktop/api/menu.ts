/*
 * Keeps Electron's menus and tray icon as plain objects, so that their items can be pressed by
 * name. A template becomes a menu of completed items, with nested templates becoming menus in
 * turn. Showing a menu stores it under its place in a shared map and records a copy without
 * functions. Presses search that map, so a menu that was built but not shown can't be pressed. The
 * tray is a separate variable, because a click on the icon goes to the tray's own listeners.
 */
import { EventEmitter } from 'node:events'
import type { Menu as ElectronMenu, Tray as ElectronTray, MenuItem, MenuItemConstructorOptions } from 'electron'
import { record, recordOnly } from '../system'
import { app } from './app'
import { BrowserWindow } from './browser-window'

type Item = Omit<MenuItemConstructorOptions, 'submenu'> & { readonly submenu?: HostMenu }
type HostMenu = EventEmitter & { readonly items: Item[] }
/** An item as it is recorded. */
export type ShownItem = Omit<Item, 'click' | 'submenu'> & { readonly submenu?: readonly ShownItem[] }

/**
 * Does nothing when no window has the focus.
 */
const reload = () => BrowserWindow.getFocusedWindow()?.webContents.reload()

/** The roles that the host carries out, with what Electron fills in for them. */
const ROLES: Readonly<Partial<Record<string, Item>>> = {
  quit: { label: 'Quit', accelerator: 'CommandOrControl+Q', click: () => app.quit() },
  reload: { label: 'Reload', accelerator: 'CommandOrControl+R', click: reload },
  forceReload: { label: 'Force Reload', accelerator: 'CommandOrControl+Shift+R', click: reload },
}

/** What the person could press now: the last menu in each place. */
const shown = new Map<'application' | 'tray' | 'popup', HostMenu>()
/**
 * Holds one tray at a time. Creating another replaces it, and the earlier one then reports itself
 * destroyed.
 */
let tray: EventEmitter | null = null

function createMenu(): ElectronMenu {
  const items: Item[] = []
  const menu = Object.assign(new EventEmitter(), {
    items,
    append: (item: Item) => void items.push(item),
    getMenuItemById: (id: string) => allItems(items).find((item) => item.id === id) ?? null,
    popup: () => show('popup', menu),
    closePopup: () => void shown.delete('popup'),
  })
  return menu as unknown as ElectronMenu // An item is its template here, without the fields that Electron adds.
}

export const Menu = Object.assign(createMenu, {
  buildFromTemplate(template) {
    const menu = createMenu()
    // Items are completed here, because `append` stores what it gets unchanged.
    for (const item of template) menu.append(toItem(item) as unknown as MenuItem)
    return menu
  },
  setApplicationMenu: (menu) => show('application', menu as unknown as HostMenu | null),
  getApplicationMenu: () => (shown.get('application') ?? null) as unknown as ElectronMenu | null,
} satisfies Partial<typeof ElectronMenu>) as unknown as typeof ElectronMenu

/**
 * Later spreads win: the template's own fields override the role's, and those override the
 * defaults. So `{ role: 'quit', label: 'Exit' }` keeps its label but gains the role's accelerator
 * and click. A nested array goes back through `buildFromTemplate`, while a finished menu is kept
 * as it is.
 */
function toItem(item: MenuItemConstructorOptions | MenuItem): Item {
  const { submenu } = item
  const menu = Array.isArray(submenu) ? Menu.buildFromTemplate(submenu) : submenu
  return {
    enabled: true,
    visible: true,
    ...ROLES[item.role ?? ''],
    ...item,
    submenu: menu as unknown as HostMenu | undefined,
  } as Item
}

/**
 * Called with `new`, it still yields `created`, since a constructor that returns an object yields
 * that object.
 */
export function Tray(): ElectronTray {
  record('tray.shown')
  const created = Object.assign(new EventEmitter(), {
    setContextMenu: (menu: unknown) => show('tray', menu as HostMenu | null),
    popUpContextMenu: (menu?: unknown) => menu && show('tray', menu as HostMenu),
    getBounds: () => ({ x: 1200, y: 0, width: 24, height: 24 }),
    isDestroyed: () => tray !== created,
    destroy() {
      tray = null
      shown.delete('tray')
      record('tray.removed')
    },
    ...recordOnly('tray', ['setToolTip', 'setTitle', 'setImage', 'setPressedImage', 'setIgnoreDoubleClickEvents']),
  })
  tray = created
  return created as unknown as ElectronTray
}

/**
 * A null menu clears its place and is recorded as null.
 */
function show(place: 'application' | 'tray' | 'popup', menu: HostMenu | null) {
  if (menu) shown.set(place, menu)
  else shown.delete(place)
  record(`menu.${place}`, menu ? readable(menu.items) : null)
}

/**
 * Drops the click handlers, which are functions and not data, and turns each submenu into a plain
 * list of its items.
 */
const readable = (items: readonly Item[]): ShownItem[] =>
  items.map(({ click: _click, submenu, ...item }) => ({ ...item, submenu: submenu && readable(submenu.items) }))

/**
 * Puts a parent before its children, so a search finds the parent first when both have the same
 * label.
 */
const allItems = (items: readonly Item[]): Item[] =>
  items.flatMap((item) => [item, ...allItems(item.submenu?.items ?? [])])

/** Finds the item by its label or its shortcut. */
export function pressMenuItem(name: string) {
  // Places are searched in the order in which they were first filled. A new menu in a filled place
  // keeps that place's turn.
  const items = [...shown.values()].flatMap((menu) => allItems(menu.items))
  const item = items.find(({ label, accelerator }) => label === name || accelerator === name)
  if (!item) throw new Error(`No menu has "${name}". Items: ${items.flatMap(({ label }) => label ?? []).join(', ')}`)
  if (!item.enabled) throw new Error(`"${name}" is disabled`)
  // Toggled before the click, so the handler reads the new state.
  if (item.type === 'checkbox') item.checked = !item.checked
  const window = BrowserWindow.getFocusedWindow() ?? undefined
  item.click?.(item as unknown as MenuItem, window, {} as Electron.KeyboardEvent)
}

export function pressTray() {
  if (!tray) throw new Error('The app shows no tray icon')
  tray.emit('click', {}, { x: 1200, y: 0, width: 24, height: 24 })
}
