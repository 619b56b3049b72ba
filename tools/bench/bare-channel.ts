import { join } from 'node:path'
import { app, BrowserWindow, ipcMain } from 'electron'

// The least that a call from a page to main can cost: nothing is checked and nothing is done.
await app.whenReady()
ipcMain.handle('echo', () => null)
const preload = join(import.meta.dirname, 'bare-channel-preload.cjs')
await new BrowserWindow({ webPreferences: { preload } }).loadURL('data:text/html,<title>Bare channel</title>')
