import Module, { register } from 'node:module'
import { release } from 'node:os'

// `node --import tsx --import …/register-host.ts main.js` resolves `electron` to this host: `import` through a
// hook, and the `require` of libraries through Node's own loader.
const host = new URL('./electron.ts', import.meta.url).href
const built = new URL('../../dist/', import.meta.url).href
const hook = `
  import { readFile } from 'node:fs/promises'
  export const resolve = (name, context, next) =>
    name === 'electron' ? { url: ${JSON.stringify(host)}, shortCircuit: true } : next(name, context)
  export const load = async (url, context, next) =>
    url.startsWith(${JSON.stringify(built)}) // Plain JavaScript, which tsx would transpile needlessly.
      ? { format: 'module', source: await readFile(new URL(url)), shortCircuit: true }
      : next(url, context)`
register(`data:text/javascript,${encodeURIComponent(hook)}`)

Object.defineProperty(process.versions, 'electron', { value: '45.8.2', enumerable: true })
Object.assign(process, { type: 'browser', resourcesPath: process.cwd(), getSystemVersion: release })

// Electron only warns of an unhandled rejection. Here it ends the app, so that a journey notices.
process.on('unhandledRejection', (error) => {
  console.error(error)
  setImmediate(() => process.exit(1)) // After the app has written its log.
})

type Load = (name: string, ...rest: unknown[]) => unknown
const loader = Module as unknown as { _load: Load }
const electron = await import(host)
const load = loader._load
loader._load = (name, ...rest) => (name === 'electron' ? electron : load(name, ...rest))
