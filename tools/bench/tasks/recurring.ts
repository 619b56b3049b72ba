/*
 * Times clicks on a cadence menu on the page of recurring work, with few and with many repeating
 * tasks on that page. Each size launches its own app and platform, turns tasks in the platform's
 * stores into weekly ones, then signs in and opens the page. The clicks are made by a script in
 * the page and timed there, and the median for the small page is the baseline.
 */
import { extrasStore } from '../../../stand_in/platform/tasks/conversation/task-extras'
import { taskStore } from '../../../stand_in/platform/tasks/task-store'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { openTasks } from '../../../tests/journeys/tasks/spaces-tree'
import { type Figure, median } from '../figure'
import { timed } from './long-list'

const CLICKS = 30

/** Opening a menu on the page of recurring work, with 1,000 repeating tasks above it and with 20. */
export async function measure(): Promise<Figure[]> {
  const small = await measurePage(20)
  const large = await measurePage(1_000)
  const baseline = { name: 'below 20', value: small }
  return [{ name: 'Opening a cadence menu below 1,000 repeating tasks', unit: 'ms', value: large, baseline }]
}

async function measurePage(repeating: number): Promise<number> {
  const { page, platform, stop } = await launchWithPlatform({ platform: { tasks: repeating } })
  try {
    const tasks = [...taskStore(platform).tasks.values()]
    // A negative start counts from the end: with 20, the last 20 tasks in the store's order get a
    // repeat and those before them stay as they were.
    for (const task of tasks.slice(-repeating)) {
      extrasStore(platform).of(task).repeat = { freq: 'weekly', interval: 1 }
    }
    await signInAsMaren(page, platform)
    await openTasks(page)
    await page.getByRole('button', { name: 'Recurring tasks' }).click()
    const trigger = page.getByRole('combobox', { name: 'Change cadence for Survey' })
    // Done once before the loop, so that scrolling to the menu is not part of a measured click.
    await trigger.scrollIntoViewIfNeeded()
    const times: number[] = []
    for (let click = 0; click < CLICKS; click++) {
      times.push(
        await page.evaluate(timed(`document.querySelector('[aria-label="Change cadence for Survey"]').click()`)),
      )
    }
    return median(times)
  } finally {
    await stop()
  }
}
