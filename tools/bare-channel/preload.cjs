/**
 * Hands the page one global function, `bareChannel`, that invokes main's `echo` handler and
 * returns its promise.
 */
const { contextBridge, ipcRenderer } = require('electron')

contextBridge.exposeInMainWorld('bareChannel', () => ipcRenderer.invoke('echo'))
