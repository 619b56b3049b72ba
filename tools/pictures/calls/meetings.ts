/*
 * Pictures the meeting card, which has a window of its own, for a short and a long meeting,
 * shortly before the start and from the start on. Each show adds its meeting first, then returns
 * the card's window in place of the page it was handed.
 */
import { PEOPLE } from '../../../stand_in/platform/company/people'
import { addMeeting, inMinutes, type Meeting } from '../../../tests/journeys/meetings/add-meeting'
import { NO_CALL, simulatedCalls } from '../../../tests/journeys/recorder/simulated-calls'
import { imagesLoaded, type Picture } from '../picture'

const { maren, idris, lucia, noor } = PEOPLE
const SHORT = { title: 'Reflector review', team: [maren, idris] }
const LONG = {
  title:
    'Ostrava Conservatory: rehearsal rooms, second round of measurements, and what they mean for the spring budget',
  platform: 'teams',
  team: [maren, noor, lucia, idris],
  guests: Array.from({ length: 37 }, () => null),
}

function card(name: string, startsInMinutes: number, meeting: Omit<Meeting, 'startsAt'>): Picture {
  return {
    name: `meeting-card-${name}`,
    ...simulatedCalls(NO_CALL),
    async show(_page, app, platform) {
      await addMeeting(app, platform, { ...meeting, startsAt: inMinutes(startsInMinutes) })
      const page = await app.window('#meeting-card')
      await page.getByRole('heading').waitFor()
      // The window has settled once it is exactly as tall as its content; before that a picture
      // could cut the card off or show a gap. Without a main element the comparison stays false
      // and the wait times out.
      await page.waitForFunction(() => innerHeight === document.querySelector('main')?.offsetHeight)
      await imagesLoaded(page)
      return page
    },
  }
}

export const PICTURES: readonly Picture[] = [
  card('soon', 4, SHORT),
  card('soon-long', 4, LONG),
  card('now', 0, SHORT),
  card('now-long', -5, LONG),
]
