/*
 * Builds and opens a native menu at a right-click or its keyboard equivalent. An editable field
 * gets spelling suggestions and the editing commands, other content only Copy, and only when text
 * is selected. An empty list of items means that no menu opens.
 */
import { type BrowserWindow, type ContextMenuParams, Menu, type MenuItemConstructorOptions } from 'electron'

/** Electron opens no menu at a right-click. It asks only where the page hasn't opened a menu of its own. */
export function showTextMenuAtRightClick(window: BrowserWindow) {
  window.webContents.on('context-menu', (_event, params) => {
    const items = params.isEditable ? fieldItems(params, window) : selectionItems(params)
    const { x, y, frame, menuSourceType: sourceType } = params
    // From the keyboard the pointer may be anywhere, so the page's own position is used. Otherwise
    // this is false, and spreading it adds nothing.
    const place = sourceType === 'keyboard' && { x, y } // Otherwise at the pointer.
    if (items.length > 0) Menu.buildFromTemplate(items).popup({ window, sourceType, ...place, ...(frame && { frame }) })
  })
}

function fieldItems(params: ContextMenuParams, { webContents }: BrowserWindow): MenuItemConstructorOptions[] {
  const { dictionarySuggestions, editFlags } = params
  const spellings = dictionarySuggestions.map((word) => ({
    label: word,
    click: () => webContents.replaceMisspelling(word),
  }))
  // The separator comes only with suggestions, so the menu never starts with one. Commands that
  // don't apply are disabled, not left out.
  return [
    ...spellings,
    ...(spellings.length > 0 ? [{ type: 'separator' } as const] : []),
    { role: 'cut', enabled: editFlags.canCut },
    { role: 'copy', enabled: editFlags.canCopy },
    { role: 'paste', enabled: editFlags.canPaste },
    { type: 'separator' },
    { role: 'selectAll', enabled: editFlags.canSelectAll },
  ]
}

/**
 * A selection of nothing but white space counts as none.
 */
function selectionItems({ selectionText }: ContextMenuParams): MenuItemConstructorOptions[] {
  return selectionText.trim() ? [{ role: 'copy' }] : []
}
