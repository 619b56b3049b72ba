import { app, BrowserWindow } from 'electron'

// The least that an app on this host can be: what every start costs before the app does anything.
await app.whenReady()
await new BrowserWindow({ width: 1280, height: 800 }).loadURL('data:text/html,<title>Empty</title>')
