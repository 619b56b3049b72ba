import { BrowserWindow, dialog, type OpenDialogOptions } from 'electron'
import { type PickedFile, type PickLimits, readPickedFile } from '../backend/files/read-picked-file'
import type { Log } from '../backend/logger'

/** The system's dialog for opening one file. Main shows it itself, so that no page ever names a path. */
export function createFilePicker(log: Log, { title, ...limits }: PickLimits & { readonly title: string }) {
  return async (): Promise<PickedFile> => {
    const options: OpenDialogOptions = { title, properties: ['openFile'] }
    const window = BrowserWindow.getFocusedWindow()
    const { canceled, filePaths } = await (window
      ? dialog.showOpenDialog(window, options)
      : dialog.showOpenDialog(options))
    const [path] = filePaths
    return canceled || !path ? { status: 'cancelled' } : readPickedFile(path, limits, log)
  }
}
