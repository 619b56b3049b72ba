import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { openTasks, treeRow } from '../../../tests/journeys/tasks/spaces-tree'
import { type Figure, median } from '../figure'

/** Four spaces, the nine rows in the first, and the space that the option `lists` adds. */
const SEEDED_ROWS = 14
const PRESSES = 60

/** An arrow key and opening a place, in a tree of 1,000 open rows and in one of 20. */
export async function measure(): Promise<Figure[]> {
  const small = await measureTree(20)
  const large = await measureTree(1_000)
  return [
    {
      name: 'Arrow key in 1,000 rows',
      unit: 'ms',
      value: large.arrowMs,
      baseline: { name: 'in 20', value: small.arrowMs },
    },
    {
      name: 'Opening a place in 1,000 rows',
      unit: 'ms',
      value: large.openMs,
      baseline: { name: 'in 20', value: small.openMs },
    },
  ]
}

async function measureTree(rows: number) {
  const { page, platform, stop } = await launchWithPlatform({ platform: { lists: rows - SEEDED_ROWS } })
  try {
    await signInAsMaren(page, platform)
    await openTasks(page, 'Rooms')
    await treeRow(page, 'Room 1').focus()
    const arrows: number[] = []
    const opens: number[] = []
    for (let press = 0; press < PRESSES; press++) {
      arrows.push(await page.evaluate(timeKey(press % 10 < 5 ? 'ArrowDown' : 'ArrowUp')))
      opens.push(await page.evaluate(timeKey('Enter')))
    }
    return { arrowMs: median(arrows), openMs: median(opens) }
  } finally {
    await stop()
  }
}

/** The page's work from the key to the end of the frame that shows it, without the wait for that frame. */
const timeKey = (key: string) => `(async () => {
  await Promise.allSettled(document.getAnimations().map(({ finished }) => finished)) // Those of the last press.
  await new Promise(requestAnimationFrame)
  const pressedAt = performance.now()
  document.activeElement.dispatchEvent(new KeyboardEvent('keydown', { key: '${key}', bubbles: true, cancelable: true }))
  await new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = resolve
    port2.postMessage(null)
  })
  return performance.now() - pressedAt
})()`
