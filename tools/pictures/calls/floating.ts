/*
 * Pictures of the small windows around a call: the offer, the full window, the pill, the notch and
 * its capsule. `windowIn` lets a simulated call open the real window, then runs steps that push
 * recorder states, press buttons or make requests fail, and waits for a text that proves the
 * result. `reminder` gets its window from a meeting about to start instead. Steps are plain
 * functions of page and app, so a row can chain them in order. The constants built from them must
 * stand above `PICTURES`, which calls its builders while the module loads.
 */
import type { Page } from 'playwright-core'
import { IPC_CHANNELS } from '../../../src/bridge/contract'
import type { RecorderState, RecordingState } from '../../../src/bridge/recorder/recorder-state'
import { button } from '../../../tests/journeys/controls'
import { NOTCHED_SCREEN, onMac } from '../../../tests/journeys/floating/small-windows'
import type { RunningApp } from '../../../tests/journeys/launch-app'
import { addMeeting, inMinutes } from '../../../tests/journeys/meetings/add-meeting'
import { NO_CALL } from '../../../tests/journeys/recorder/simulated-calls'
import { openSettings } from '../../../tests/journeys/settings/open-settings'
import { CALL, DETECTED, FAILED, IDLE, liveCallOf, PREPARING, RECORDING, SKIPPED } from '../../../tests/recorder-states'
import type { Picture } from '../picture'

const LONG = { ...CALL, title: 'Ostrava Conservatory: rehearsal rooms, second round of measurements, and the budget' }
const NOTETAKER = {
  ...SKIPPED,
  message: 'The notetaker is already in this call.',
  notetaker: { canRecordAnyway: true },
}
const SAID = liveCallOf(
  'Sunniva Lie: The rehearsal went well, but the cellos could not hear the woodwinds from where they sit.',
  'Idris Okonjo: Then we lower the second row of reflectors.',
  'Maren Solberg: I will send the new drawing to the riggers by Friday.',
)

type Hash = 'offer' | 'floating' | 'pill' | 'notch' | 'notch-capsule'
type Step = (page: Page, app: RunningApp) => Promise<unknown>

/**
 * A negative number lies ahead: `minutesAgo(-5)` is five minutes from now.
 */
const minutesAgo = (minutes: number) => new Date(inMinutes(-minutes)).toISOString()
/**
 * The start is fixed when the module loads, not when the picture is taken, so by then more than 12
 * minutes have passed. That is why the notch row with 72 minutes waits for `1:` and any two
 * digits, not for `1:12`.
 */
const recording = (changes?: Partial<RecordingState>) => ({ ...RECORDING, startedAt: minutesAgo(12), ...changes })
const hashOf = (page: Page) => new URL(page.url()).hash

const push =
  (state: RecorderState | { status: 'loading' }): Step =>
  (page, app) =>
    app.press('pushToPage', IPC_CHANNELS.recorderStateChanged, state, hashOf(page))
/** The buttons of a call that has just replaced another one are inert for a moment. */
const press =
  (name: string | RegExp): Step =>
  (page) =>
    button(page, name).and(page.locator(':not([inert] *)')).press('Enter')
/**
 * The channel is broken before the step runs, so the request that the step causes is the one
 * refused.
 */
const failing =
  (channel: string, step: Step): Step =>
  async (page, app) => {
    await app.press('failRequests', channel)
    await step(page, app)
  }
/**
 * Reloading makes the page ask for its state again, this time in vain.
 */
const unreadable = (channel: string) => failing(channel, (page) => page.reload())
const openNotch = press(/Show the controls$/)

/** Opens the real window for a simulated call, waits until main falls silent, and then plays states to its page. */
function windowIn(hash: Hash, name: string, shows: string | RegExp, ...steps: Step[]): Picture {
  return {
    name: `floating-${hash === 'floating' ? 'full' : hash}-${name}`,
    ...onMac(hash === 'offer' ? { UNSCHEDULED: '1' } : {}),
    async show(main, app) {
      // A detected call counts once its title is known, a recording once it has a notice. If
      // states were pushed sooner, a late one from main could replace them.
      const isSettled = async () => {
        const state = await main.evaluate(() => vemra.recorder.getState())
        if (hash === 'offer') return state.status === 'call-detected' && state.meeting.title
        return state.status === 'recording' && state.notice
      }
      // Waits about 30 seconds at most (300 × 100 ms) and then goes on without an error, so a call
      // that never settles can only show up in a later step.
      for (let tries = 0; tries < 300 && !(await isSettled()); tries++) await main.waitForTimeout(100)
      // The row `paused-hovered` pushes no state and relies on this pause for its text.
      if (hash !== 'offer') await main.evaluate(() => vemra.recorder.pause())
      if (hash === 'notch') await app.press('displays', NOTCHED_SCREEN)
      if (hash === 'notch-capsule') await main.evaluate(() => vemra.settings.setNotchChoice('notch'))
      // Pill, notch and capsule are all reached by shrinking; the screen and the choice set above
      // tell them apart.
      if (hash !== 'offer' && hash !== 'floating') await main.evaluate(() => vemra.floating.shrink())

      const page = await app.window(`#${hash}`)
      await page.getByRole('button').first().waitFor()
      // This transcript holds the word `riggers`, which several rows wait for.
      await app.press('pushToPage', IPC_CHANNELS.recorderLiveChanged, { type: 'reset', live: SAID }, `#${hash}`)
      for (const step of steps) await step(page, app)
      await page.getByText(shows).first().waitFor()
      await page.waitForTimeout(500) // The window follows its content.
      // The picture run shoots the returned page; without one it would shoot the main window.
      return page
    },
  }
}

function reminder(name: string, title: string, startsInMinutes: number, then?: Step): Picture {
  return {
    name: `floating-notch-reminder-${name}`,
    ...onMac(NO_CALL),
    async show(_page, app, platform) {
      await app.press('displays', NOTCHED_SCREEN)
      // The start is counted from this moment, not from the module's load, so a 4 in a row means
      // four minutes after `show` gets here.
      await addMeeting(app, platform, {
        title,
        startsAt: inMinutes(startsInMinutes),
        guests: ['Rui Matos', null, null],
      })
      const page = await app.window('#notch')
      await page.getByRole('heading').waitFor()
      // Unlike in `windowIn`, nothing is awaited after this step, so a step that changes the page
      // must do its own waiting.
      await then?.(page, app)
      return page
    },
  }
}

const detected = push({ ...DETECTED, meeting: LONG, noticedAt: minutesAgo(3) })
/**
 * Needs the Record button on the page, so a row pushes `detected` first.
 */
const recordFails = failing('recorder.recordCall', press('Record'))
const stopFails = failing('recorder.stop', press('Stop recording'))
const troubled = recording({ meeting: LONG, lost: 'picture', notice: 'not-sent', stopsAt: minutesAgo(-5) })

export const PICTURES: readonly Picture[] = [
  windowIn('offer', 'detected', 'just now'),
  windowIn('offer', 'detected-error', 'Try again', detected, recordFails),
  windowIn('offer', 'preparing', 'Getting ready', push(PREPARING)),
  windowIn('offer', 'notetaker', 'Record anyway', push(NOTETAKER)),
  windowIn('offer', 'skipped', 'Not recording', push(SKIPPED)),
  windowIn('offer', 'failed', 'be reached', push({ ...FAILED, meeting: LONG })),
  windowIn('offer', 'workspace', 'Choose a workspace', push({ status: 'needs-workspace', workspaces: [] })),
  windowIn('offer', 'unreadable', 'Try again', unreadable('recorder.getState')),

  windowIn('floating', 'recording', 'riggers', push(recording({ notice: 'sent' }))),
  windowIn('floating', 'no-transcript', 'no live transcript', push(recording({ live: false, paused: true }))),
  windowIn('floating', 'troubled', 'Still recording?', push(troubled)),
  windowIn('floating', 'smallest', 'riggers', push(recording({ notice: 'sent' })), (page) =>
    page.setViewportSize({ width: 300, height: 252 }),
  ),
  windowIn('floating', 'ended', 'Recording ended', push(recording()), push(IDLE)),
  windowIn('floating', 'failed', 'be reached', push(FAILED)),

  windowIn('pill', 'loading', 'Loading', push({ status: 'loading' })),
  windowIn('pill', 'recording', 'Recording', push(recording())),
  windowIn('pill', 'paused-hovered', 'Paused', (page) => page.getByRole('timer').hover()),
  windowIn('pill', 'error', 'Try again', push(recording()), stopFails),
  windowIn('pill', 'ended', 'Recording ended', push(IDLE)),
  windowIn('pill', 'unreadable', "Couldn't load", unreadable('recorder.getState')),

  windowIn('notch', 'detect-error', 'Try again', detected, recordFails),
  windowIn('notch', 'preparing', 'Getting ready', push(PREPARING)),
  windowIn('notch', 'compact', /^1:\d\d:/, push(recording({ startedAt: minutesAgo(72) }))),
  windowIn('notch', 'open-error', 'Try again', push(recording({ meeting: LONG })), openNotch, stopFails),
  windowIn('notch', 'ended', 'Ended', push(IDLE)),
  windowIn('notch', 'unreadable', "Couldn't load", unreadable('recorder.getState')),
  windowIn('notch-capsule', 'compact', /\d\d:\d\d/, push(recording({ paused: true }))),
  windowIn('notch-capsule', 'open', 'riggers', push(recording()), openNotch),
  reminder('soon', LONG.title, 4),
  reminder('now', 'Reflector review', 0),
  reminder('unreadable', 'Reflector review', 4, async (page, app) => {
    await unreadable('meetingCard.getState')(page, app)
    await button(page, 'Try again').waitFor()
  }),

  {
    name: 'floating-settings',
    ...onMac(NO_CALL),
    // Returns nothing, so the main window is shot, with the settings open in it.
    async show(page, app) {
      await openSettings(app, 'Recording')
      await page.getByRole('combobox', { name: 'Microphone' }).waitFor()
    },
  },
]
