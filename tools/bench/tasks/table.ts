/*
 * Measures three actions in the task table, each at two table sizes: moving with an arrow key,
 * saving an estimate and scrolling. Each size gets a fresh app and platform, whose store is filled
 * before sign-in. The measuring loops are strings evaluated in the page, built from the shared
 * `WORK_OF` and `PRESS` snippets. They run one after another on the same table, so each depends on
 * the focus that the one before it leaves.
 */
import { TABLE_LIST_TASKS_MAX } from '../../../src/bridge/tasks/task-pages'
import { HOUR_MS } from '../../../src/bridge/time/time-units'
import { stableId } from '../../../stand_in/platform/company/stable-id'
import type { Platform } from '../../../stand_in/platform/start-platform'
import { addList, addSpace, addTask, folderlessOf } from '../../../stand_in/platform/tasks/task-model'
import { taskStore } from '../../../stand_in/platform/tasks/task-store'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { openTable } from '../../../tests/journeys/tasks/task-table'
import { type Figure, median } from '../figure'
import { WORK_OF } from '../work-of'

const FEW = 20
const MANY = 2_000
/**
 * Keep this even: the arrow keys go down and up in turn, and only an even number ends on the cell
 * where they started, which is the one that the saves then edit.
 */
const TIMES = 40

type Measured = { readonly keyMs: number; readonly saveMs: number; readonly scrollMs: number }

/** A table of 2,000 tasks against one of 20: a key press, a save and a frame of scrolling. */
export async function measure(): Promise<Figure[]> {
  const few = await measureTable(FEW)
  const many = await measureTable(MANY)
  const figure = (name: string, part: keyof Measured): Figure => ({
    name: `Task table: ${name}, ${MANY} tasks`,
    unit: 'ms',
    value: many[part],
    baseline: { name: `${FEW} tasks`, value: few[part] },
  })
  return [figure('an arrow key', 'keyMs'), figure('a save', 'saveMs'), figure('a frame of scrolling', 'scrollMs')]
}

/** The platform cuts each list off, so the tasks are spread over many. */
async function measureTable(tasks: number): Promise<Measured> {
  const { page, platform, stop } = await launchWithPlatform()
  try {
    spreadTasks(platform, tasks)
    await signInAsMaren(page, platform)
    const table = await openTable(page, 'Measured')
    await table.getByRole('button', { name: /^Estimate for Task 0:/ }).click()
    // The click is there to bring the focus to this cell, and Escape leaves the editor again. The
    // scripts send their keys to the focused element, so they must not start until the cell itself
    // has the focus.
    await page.keyboard.press('Escape')
    await table.getByRole('group', { name: 'Estimate, Task 0' }).and(page.locator(':focus')).waitFor()
    const measured = (script: string): Promise<number[]> => page.evaluate(script)
    // The properties are evaluated in this order. Each save ends with ArrowUp, back to the same
    // cell, and the values typed run from 2 to 41, so no two saves in a row write the same number.
    return {
      keyMs: median(await measured(KEYS)),
      saveMs: median(await measured(SAVES)),
      scrollMs: median(await measured(SCROLL)),
    }
  } finally {
    await stop()
  }
}

function spreadTasks(platform: Platform, tasks: number) {
  const store = taskStore(platform)
  const space = addSpace(store, { id: stableId('measured', 'space'), name: 'Measured' })
  // `from` is the number of the first task in each list, and `Math.min` cuts the last list short.
  // If the limit were 300, 2,000 tasks would make seven lists, the last from 1,800 with 200 tasks.
  // Numbering runs on across the lists, which keeps titles and id seeds distinct.
  for (let from = 0; from < tasks; from += TABLE_LIST_TASKS_MAX) {
    const list = addList(store, {
      id: stableId('measured-list', `${from}`),
      name: `List ${from}`,
      folder: folderlessOf(store, space),
    })
    for (let at = from; at < Math.min(tasks, from + TABLE_LIST_TASKS_MAX); at++) {
      addTask(store, { id: stableId('measured-task', `${at}`), title: `Task ${at}`, list, estimateMs: HOUR_MS })
    }
  }
}

/**
 * Looks up the focused element at each press, so it follows the focus from cell to editor and
 * back. The event bubbles to reach handlers further up. A scripted key press has no default action
 * in the browser, so only the app's own handlers respond.
 */
const PRESS = `(key) => document.activeElement.dispatchEvent(
  new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }),
)`

const KEYS = `(async () => {
  const [workOf, press] = [${WORK_OF}, ${PRESS}]
  const times = []
  for (let at = 0; at < ${TIMES}; at += 1) times.push(await workOf(() => press(at % 2 ? 'ArrowUp' : 'ArrowDown')))
  return times
})()`

/** An estimate, from Enter to the cell below. */
const SAVES = `(async () => {
  const [workOf, press] = [${WORK_OF}, ${PRESS}]
  const setValue = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value').set
  const times = []
  for (let at = 0; at < ${TIMES}; at += 1) {
    press('Enter')
    setValue.call(document.activeElement, String(at + 2))
    document.activeElement.dispatchEvent(new Event('input', { bubbles: true }))
    times.push(await workOf(() => press('Enter')))
    press('ArrowUp')
  }
  return times
})()`

/**
 * The position goes 0, 60, 120, 180, 240, 300 and back down to 60 over ten frames, so 40 frames
 * make four full trips and never go beyond 300 px.
 */
const SCROLL = `(async () => {
  const workOf = ${WORK_OF}
  const box = document.querySelector('[data-table-frame]')
  const times = []
  for (let frame = 0; frame < ${TIMES}; frame += 1) {
    // There and back, so that the short table has as many rows to pass.
    times.push(await workOf(() => { box.scrollTop = (frame % 10 < 5 ? frame % 5 : 5 - (frame % 5)) * 60 }))
  }
  return times
})()`
