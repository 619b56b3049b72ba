import type { ChildProcess } from 'node:child_process'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium, type Page } from 'playwright-core'
import type { Presses } from '../../stand_in/desktop/presses'
import { type HostOptions, startOnHost } from '../../stand_in/desktop/start-on-host'
import type { Recorded } from '../../stand_in/desktop/system'

const LIMIT_MS = 30_000
const LAST_OUTPUT_CHARS = 4000
/** tsx wraps named functions in this helper, also inside the functions that tools pass to `page.evaluate`. */
const DEFINE_NAME_HELPER = 'void (globalThis.__name = (named) => named)'
const NOT_THE_APP = /^(about:blank|data:text\/html,<title>seed)/

export type LaunchOptions = HostOptions & {
  /** The data folder of an app that was quit or killed, to start where it left off. */
  readonly userData?: string
  /** The system's theme. The app's settings may override it. */
  readonly theme?: 'light' | 'dark'
  readonly reducedMotion?: boolean
}
type HostMessage = { readonly debuggingAddress?: string; readonly recorded?: Recorded } & {
  readonly pressed?: number
  readonly problem?: string
}
export type RunningApp = Awaited<ReturnType<typeof launchApp>>

/** The built app on the desktop host, with its main window open. Several can run side by side. */
export async function launchApp({ userData, theme, reducedMotion, env, ...host }: LaunchOptions = {}) {
  const folder = userData ?? (await mkdtemp(join(tmpdir(), 'vemra-journey-')))
  const hostFolder = `${folder}.computer` // The keychain and the downloads, which lie outside the app's data.
  const child = startOnHost(
    {
      ...host,
      env: {
        ...env,
        VEMRA_USER_DATA: folder,
        VEMRA_HOST_FOLDER: hostFolder,
        VEMRA_HOST_THEME: theme,
        VEMRA_HOST_REDUCED_MOTION: reducedMotion ? '1' : undefined,
      },
    },
    { stdio: ['ignore', 'pipe', 'pipe', 'ipc'], detached: true }, // Its own process group, which can be killed as one.
  )
  const { output, ended, hasEnded, waitUntil } = watchProcess(child)
  const recorded: Recorded[] = []
  const pressed = new Map<number, string | null>()
  let debuggingAddress = ''
  let presses = 0

  child.on('message', (message: HostMessage) => {
    if (message.debuggingAddress) debuggingAddress = message.debuggingAddress
    if (message.recorded) recorded.push(message.recorded)
    if (message.pressed !== undefined) pressed.set(message.pressed, message.problem ?? null)
  })

  async function kill() {
    if (child.pid && !hasEnded()) process.kill(-child.pid, 'SIGKILL')
    await ended
  }
  async function stop() {
    await kill()
    for (const path of [folder, hostFolder]) await rm(path, { recursive: true, force: true, maxRetries: 10 })
  }

  try {
    await waitUntil('the app to start its windows', () => debuggingAddress !== '')
    const browser = await chromium.connectOverCDP(debuggingAddress, { noDefaults: true, timeout: LIMIT_MS })
    const [context] = browser.contexts()
    const windows = () => context?.pages().filter((page) => !NOT_THE_APP.test(page.url())) ?? []

    /** Waits for a window by its address, or a part of it such as the hash. Ours begin with https://app.vemra.invalid. */
    async function window(address: string | RegExp): Promise<Page> {
      const page = await waitUntil(`a window at ${address}`, () =>
        windows().find((open) =>
          typeof address === 'string' ? open.url().includes(address) : address.test(open.url()),
        ),
      )
      page.setDefaultTimeout(LIMIT_MS)
      await page.waitForLoadState()
      return page
    }

    const page = await window(/^[^#]+$/) // Every other window has a hash that says what it renders.
    await page.addInitScript(DEFINE_NAME_HELPER)
    await page.evaluate(DEFINE_NAME_HELPER)
    child.once('exit', (code) => code && console.error(`The app ended with ${code}:\n${output()}`))

    return {
      /** The main window. */
      page,
      window,
      windows,
      userData: folder,
      pid: child.pid,
      output,
      /** The app's calls to the system so far, oldest first. */
      recorded,
      /** Waits for a system call of this name, removes it from `recorded` and returns its arguments. */
      async takeRecorded(name: string): Promise<readonly unknown[]> {
        const found = await waitUntil(`the app to ask for ${name}`, () => recorded.find((entry) => entry.name === name))
        recorded.splice(recorded.indexOf(found), 1)
        return found.args
      },
      async press<Name extends keyof Presses>(name: Name, ...args: Parameters<Presses[Name]>) {
        presses += 1
        const id = presses
        child.send({ id, name, args })
        await waitUntil(`${name} to be pressed`, () => pressed.has(id))
        const problem = pressed.get(id)
        if (problem) throw new Error(problem)
      },
      /** Quits the app as a person would, and keeps its folders. */
      async quit() {
        child.send({ id: 0, name: 'quit', args: [] })
        await waitUntil('the app to quit', () => child.exitCode === 0)
      },
      /** Waits until the app has quit by itself. */
      hasQuit: async () => void (await Promise.all([waitUntil('the app to quit', () => child.exitCode === 0), ended])),
      /** Kills the app as a power cut would, and keeps its folders. */
      kill,
      /** Kills the app and removes its folders, including a given `userData`. */
      stop,
    }
  } catch (error) {
    await stop()
    throw error
  }
}

/** Collects the app's output, and offers a wait that fails when the app ends or time runs out. */
function watchProcess(child: ChildProcess) {
  let output = ''
  for (const stream of [child.stdout, child.stderr]) {
    stream?.setEncoding('utf8').on('data', (text) => {
      output += text
    })
  }
  const ended = new Promise<void>((resolve) => child.once('close', () => resolve()))
  const hasEnded = () => child.exitCode !== null || child.signalCode !== null

  async function waitUntil<Found>(what: string, find: () => Found | undefined | false): Promise<Found> {
    const deadline = Date.now() + LIMIT_MS
    const lastOutput = () => output.slice(-LAST_OUTPUT_CHARS)
    for (;;) {
      const found = find()
      if (found) return found
      if (hasEnded()) throw new Error(`Waiting for ${what}, the app ended:\n${lastOutput()}`)
      if (Date.now() > deadline) throw new Error(`Waited ${LIMIT_MS} ms for ${what}:\n${lastOutput()}`)
      await new Promise((resolve) => setTimeout(resolve, 10))
    }
  }
  return { output: () => output, ended, hasEnded, waitUntil }
}
