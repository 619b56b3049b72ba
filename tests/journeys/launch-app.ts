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
const NOT_THE_APP = /^(about:blank|data:text\/html,<title>seed)/

type Options = HostOptions & {
  /** The folder of an app that ended by `quit` or `kill`, to start where it left off. */
  readonly userData?: string
  /** What the person's computer says; the app's settings may say otherwise. */
  readonly theme?: 'light' | 'dark'
  readonly reducedMotion?: boolean
}
type News = { readonly debuggingAddress?: string; readonly recorded?: Recorded } & {
  readonly pressed?: number
  readonly problem?: string
}
export type RunningApp = Awaited<ReturnType<typeof launchApp>>

/** The built app on the desktop host, with its main window open. Several can run side by side. */
export async function launchApp({ userData, theme, reducedMotion, env, ...host }: Options = {}) {
  const folder = userData ?? (await mkdtemp(join(tmpdir(), 'vemra-journey-')))
  const computer = `${folder}.computer` // Keychain and downloads: what is the person's, but not the app's.
  const child = startOnHost(
    {
      ...host,
      env: {
        ...env,
        VEMRA_USER_DATA: folder,
        VEMRA_HOST_FOLDER: computer,
        VEMRA_HOST_THEME: theme,
        VEMRA_HOST_REDUCED_MOTION: reducedMotion ? '1' : undefined,
      },
    },
    { stdio: ['ignore', 'pipe', 'pipe', 'ipc'], detached: true }, // A group of its own, so that all of it can be ended.
  )
  const { output, ended, hasEnded, untilTrue } = follow(child)
  const recorded: Recorded[] = []
  const pressed = new Map<number, string | null>()
  let debuggingAddress = ''
  let presses = 0

  child.on('message', (news: News) => {
    if (news.debuggingAddress) debuggingAddress = news.debuggingAddress
    if (news.recorded) recorded.push(news.recorded)
    if (news.pressed !== undefined) pressed.set(news.pressed, news.problem ?? null)
  })

  async function kill() {
    if (child.pid && !hasEnded()) process.kill(-child.pid, 'SIGKILL')
    await ended
  }
  async function stop() {
    await kill()
    for (const path of [folder, computer]) await rm(path, { recursive: true, force: true, maxRetries: 10 })
  }

  try {
    await untilTrue('the app to start its windows', () => debuggingAddress !== '')
    const browser = await chromium.connectOverCDP(debuggingAddress, { noDefaults: true, timeout: LIMIT_MS })
    const [context] = browser.contexts()
    const windows = () => context?.pages().filter((page) => !NOT_THE_APP.test(page.url())) ?? []

    /** Waits for a window by its address, or a part of it such as the hash. Ours begin with https://app.vemra.invalid. */
    async function window(address: string | RegExp): Promise<Page> {
      const page = await untilTrue(`a window at ${address}`, () =>
        windows().find((open) =>
          typeof address === 'string' ? open.url().includes(address) : address.test(open.url()),
        ),
      )
      page.setDefaultTimeout(LIMIT_MS)
      await page.waitForLoadState()
      return page
    }

    const page = await window(/^[^#]+$/) // All others have a hash, which tells what they draw.
    child.once('exit', (code) => code && console.error(`The app ended with ${code}:\n${output()}`))

    return {
      /** The main window. */
      page,
      window,
      windows,
      userData: folder,
      pid: child.pid,
      output,
      /** What the app asked of the system so far, oldest first. */
      recorded,
      /** Takes the oldest of its name out of `recorded`, and waits until there is one. */
      async takeRecorded(name: string): Promise<readonly unknown[]> {
        const found = await untilTrue(`the app to ask for ${name}`, () => recorded.find((entry) => entry.name === name))
        recorded.splice(recorded.indexOf(found), 1)
        return found.args
      },
      async press<Name extends keyof Presses>(name: Name, ...args: Parameters<Presses[Name]>) {
        presses += 1
        const id = presses
        child.send({ id, name, args })
        await untilTrue(`${name} to be pressed`, () => pressed.has(id))
        const problem = pressed.get(id)
        if (problem) throw new Error(problem)
      },
      /** Ends the app as a person does, and keeps its folders. */
      async quit() {
        child.send({ id: 0, name: 'quit', args: [] })
        await untilTrue('the app to quit', () => child.exitCode === 0)
      },
      /** Ends it as a power cut does, and keeps its folders. */
      kill,
      /** Ends everything and removes the folders, a given one too. */
      stop,
    }
  } catch (error) {
    await stop()
    throw error
  }
}

/** The app's output, its end, and waiting that neither outlasts the app nor goes on for ever. */
function follow(child: ChildProcess) {
  let said = ''
  for (const stream of [child.stdout, child.stderr]) {
    stream?.setEncoding('utf8').on('data', (text) => {
      said += text
    })
  }
  const ended = new Promise<void>((resolve) => child.once('close', () => resolve()))
  const hasEnded = () => child.exitCode !== null || child.signalCode !== null

  async function untilTrue<Found>(what: string, look: () => Found | undefined | false): Promise<Found> {
    const deadline = Date.now() + LIMIT_MS
    const lastOutput = () => said.slice(-LAST_OUTPUT_CHARS)
    for (;;) {
      const found = look()
      if (found) return found
      if (hasEnded()) throw new Error(`Waiting for ${what}, the app ended:\n${lastOutput()}`)
      if (Date.now() > deadline) throw new Error(`Waited ${LIMIT_MS} ms for ${what}:\n${lastOutput()}`)
      await new Promise((resolve) => setTimeout(resolve, 10))
    }
  }
  return { output: () => said, ended, hasEnded, untilTrue }
}
