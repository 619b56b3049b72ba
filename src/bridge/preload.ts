import { contextBridge, ipcRenderer } from 'electron'
import { bridgeFor } from './bridge-for'
import { createCaptureApi, createDesktopApi } from './create-desktop-api'

const bridge = bridgeFor(process.argv)
if (bridge === 'vemra') contextBridge.exposeInMainWorld(bridge, createDesktopApi(ipcRenderer))
if (bridge === 'vemraCapture') contextBridge.exposeInMainWorld(bridge, createCaptureApi(ipcRenderer))
