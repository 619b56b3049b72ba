import { app, BrowserWindow } from 'electron'

// The smallest possible app on this host: the baseline of the start-up benchmark.
await app.whenReady()
await new BrowserWindow({ width: 1280, height: 800 }).loadURL('data:text/html,<title>Empty</title>')
