import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import { boxOf } from '../../../tests/journeys/tasks/timeline-bars'
import { openWorkload } from '../../../tests/journeys/tasks/workload-bars'
import { type Figure, median } from '../figure'
import { timed } from './long-list'

const FRAMES = 90

/** A frame of a drag in which every step finds another week, among 1,000 bars and among 50. */
export async function measure(): Promise<Figure[]> {
  const small = await measureDrag(100)
  const large = await measureDrag(2_750)
  return [
    {
      name: `Drag frame among ${large.bars} bars of the workload`,
      unit: 'ms',
      value: large.frame,
      baseline: { name: `among ${small.bars}`, value: small.frame },
    },
  ]
}

async function measureDrag(tasks: number) {
  const { page, platform, stop } = await launchWithPlatform({ platform: { tasks } })
  try {
    await signInAsMaren(page, platform)
    await openWorkload(page, 'Harbour Hall', 'Seat measurements')
    const all = page.getByTestId('workload-bar')
    const bars = await all.count()
    await all.first().hover()
    await page.mouse.down()
    const row = page.locator('tr', { has: all.first() }).locator('[data-drop-cell]')
    const [first, second] = [await boxOf(row.nth(0)), await boxOf(row.nth(1))]
    await page.mouse.move(second.middleX, second.y + 60, { steps: 3 })
    await page.getByTestId('workload-drag-copy').waitFor()
    const frames: number[] = []
    for (let frame = 0; frame < FRAMES; frame++) {
      const point = `clientX: ${frame % 2 ? first.middleX : second.middleX}, clientY: ${first.y + 60 + (frame % 5)}`
      frames.push(await page.evaluate(timed(`document.dispatchEvent(new PointerEvent('pointermove', { ${point} }))`)))
    }
    return { bars, frame: median(frames) }
  } finally {
    await stop()
  }
}
