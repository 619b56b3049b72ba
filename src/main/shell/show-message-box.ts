import { type BrowserWindow, dialog } from 'electron'
import type { MessageBox } from '../backend/message-box'

/** Over `parent`, or on its own. Resolves with the index of the chosen button. */
export async function showMessageBox(box: MessageBox, parent: BrowserWindow | null): Promise<number> {
  const buttons = [...box.buttons]
  // Without `noLink`, Windows turns the buttons into command links.
  const options = { ...box, buttons, defaultId: 0, cancelId: buttons.length - 1, noLink: true }
  const { response } = await (parent ? dialog.showMessageBox(parent, options) : dialog.showMessageBox(options))
  return response
}
