import { join } from 'node:path'
import { app, BrowserWindow, ipcMain } from 'electron'

// The baseline of the bridge's benchmark: an IPC call that checks nothing and does nothing.
await app.whenReady()
ipcMain.handle('echo', () => null)
const preload = join(import.meta.dirname, 'preload.cjs')
await new BrowserWindow({ webPreferences: { preload } }).loadURL('data:text/html,<title>Bare channel</title>')
