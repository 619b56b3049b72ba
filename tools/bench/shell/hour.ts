/*
 * Uses the app at random for a set time and records how much memory the page and main hold along
 * the way. `measure` splits the time into parts, and after each it lets the user rest and takes a
 * reading. `doThings` fills a part with acts from the chosen groups and counts failures without
 * stopping. The figures compare the readings after the warm-up and at the end with the one at half
 * time.
 */
import { join } from 'node:path'
import { SAMPLE_FILES } from '../../../stand_in/clips/seed-clips'
import { FIRST_SEED } from '../../../tests/first-seed'
import { withClips } from '../../../tests/journeys/clips/clips-screen'
import { launchWithPlatform } from '../../../tests/journeys/launch-with-platform'
import { signInAsMaren } from '../../../tests/journeys/sign-in-as'
import type { Figure } from '../figure'
import { mainMemoryMb, memoryMb, writeHeapSnapshots } from '../memory-mb'
import { INBOX, TASKS } from './simulated-use/planning'
import { BOARDS, DOCUMENTS, REST } from './simulated-use/reading'
import { CALLS, CHATS } from './simulated-use/talking'
import { createUser, type User } from './simulated-use/user'

const AREAS = { CALLS, CHATS, TASKS, INBOX, DOCUMENTS, BOARDS, REST }
const PARTS = 12
const WARM_UP_PARTS = 2

const { MINUTES = '60', AREAS: wantedAreas, SNAPSHOTS } = process.env
/**
 * Sixty minutes make parts of five minutes, and `MINUTES=10` makes parts of fifty seconds.
 */
const minutesPerPart = Number(MINUTES) / PARTS
/**
 * Names must match the keys of AREAS exactly, with no spaces around the commas. A name that
 * matches nothing adds no group.
 */
const groups = Object.entries(AREAS).flatMap(([name, acts]) =>
  !wantedAreas || wantedAreas.split(',').includes(name) ? [acts] : [],
)

/**
 * An hour of hurried use, through all areas and always to new things. What the page and main hold after a collection
 * may hardly grow in its second half.
 *
 * `MINUTES=10 AREAS=CALLS,CHATS` makes it shorter. `SNAPSHOTS=<folder>` writes heap snapshots after the warm-up, at half
 * time and at the end, which tell what is kept.
 */
export async function measure(): Promise<Figure[]> {
  const clips = withClips(
    Array.from({ length: 40 }, (_, at) => ({ from: SAMPLE_FILES.plain, title: `Clip ${at}`, daysAgo: at })),
  )
  const { page, app, platform, stop } = await launchWithPlatform({
    ...clips,
    app: { ...clips.app, reducedMotion: true },
    platform: { wordMs: 0, calls: 5_000, documents: 2_000, inboxItems: 200, learnings: 100 },
  })
  try {
    await signInAsMaren(page, platform)
    // A click on something that has gone would otherwise use up Playwright's thirty seconds, and
    // much of a part with it.
    page.setDefaultTimeout(8_000)
    page.on('console', (message) => message.text().startsWith('page.part_failed') && console.log(message.text()))
    const user = createUser({ page, app, platform }, FIRST_SEED)
    const failures = new Map<string, number>()
    const held: { readonly page: number; readonly main: number }[] = []
    let acts = 0
    // Part 0 does nothing and only takes a reading, so the index in `held` is also the number of
    // parts done.
    for (let part = 0; part <= PARTS; part += 1) {
      if (part > 0) acts += await doThings(user, minutesPerPart * 60_000, failures)
      await user.rest()
      const now = { page: await memoryMb(page), main: await mainMemoryMb(app) }
      held.push(now)
      console.log(
        `  ${(part * minutesPerPart).toFixed(1)} min: page ${now.page.toFixed(1)} MB, main ${now.main.toFixed(1)} MB,`,
        `${acts} acts, of which failed: ${[...failures].map((failure) => failure.join(' ')).join(', ') || 'none'}`,
      )
      // Parts 2, 6 and 12. The snapshots come after the reading, so making them can't raise the
      // numbers of their own part.
      if (SNAPSHOTS && [WARM_UP_PARTS, PARTS / 2, PARTS].includes(part)) {
        await writeHeapSnapshots(page, app, join(SNAPSHOTS, String(part)))
      }
    }
    return (['page', 'main'] as const).flatMap((process) => {
      // A part without a reading gives NaN, which can't be mistaken for an empty heap.
      const at = (part: number) => held[part]?.[process] ?? Number.NaN
      const atHalf = { name: 'at half time', value: at(PARTS / 2) }
      return [
        { name: `Held by ${process} after warming up`, unit: 'MB', value: at(WARM_UP_PARTS), baseline: atHalf },
        { name: `Held by ${process} after ${MINUTES} minutes`, unit: 'MB', value: at(PARTS), baseline: atHalf },
      ] as const
    })
  } finally {
    await stop()
  }
}

/** Returns how many things were done. Some fail, as when what the user clicks has just gone. */
async function doThings(user: User, durationMs: number, failures: Map<string, number>) {
  const endsAt = Date.now() + durationMs
  let acts = 0
  // The clock is checked between acts only, so the last one may run past the end. Failed acts
  // count too.
  for (; Date.now() < endsAt; acts += 1) {
    // The group is picked first, so an act listed twice gets a larger share of its own group but
    // takes nothing from the others.
    const act = user.pick(user.pick(groups))
    try {
      await act(user)
    } catch (error) {
      // Only the first failure of an act prints its message, cut to 400 characters. Later ones
      // just raise the count.
      if (!failures.has(act.name)) console.log(`  ${act.name}: ${String(error).slice(0, 400)}`)
      failures.set(act.name, (failures.get(act.name) ?? 0) + 1)
    }
    // Runs after a failure as well, so that a dialog left open doesn't spoil the next act. An
    // error from here does end the measurement.
    await user.backOut()
  }
  return acts
}
