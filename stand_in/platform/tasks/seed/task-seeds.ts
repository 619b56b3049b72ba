/*
 * Holds the sample tasks as plain data, plus a generator for a list too long to write by hand.
 * `seedWorkspace` picks a group from `TASK_SEEDS` by its key, or calls `seatTask` once per index,
 * and turns each seed into a stored task. Days are offsets from the start day, so the samples keep
 * their place around today whenever the program starts. The launch plan looks some of these tasks
 * up by their exact title, such as 'Launch day', and silently leaves out a delay, link or repeat
 * whose task it can't find.
 */
import type { TaskPriority } from '../../../../src/bridge/tasks/task'

/**
 * Just the title is required. When `seedTask` stores a seed, a missing day, estimate or assignee
 * becomes null, a missing milestone false, and a missing picture count no pictures.
 */
export type TaskSeed = {
  /**
   * Also part of the task's id, together with the parent's id. A new title therefore changes the
   * ids of the task and of the subtasks below it, and siblings need different titles.
   */
  readonly title: string
  /** The list's first status when left out. */
  readonly status?: string
  /**
   * Stored as 'none' when left out.
   */
  readonly priority?: TaskPriority
  /** A key of `PEOPLE`, or the name of an agent. */
  readonly who?: string
  /** In days from today. */
  readonly start?: number
  /**
   * Negative is past and 0 is today: a task with -3 was due three days ago. Left out, the task has
   * no due day, and the launch plan then records no delay for it.
   */
  readonly due?: number
  /**
   * Fractions work: 1.5 is stored as 5,400,000 ms. A 0 would be stored as null, the same as no
   * estimate.
   */
  readonly hours?: number
  /**
   * A count. With 2, the task gets two picture ids, derived from its own id and the numbers 0 and
   * 1.
   */
  readonly pictures?: number
  /**
   * The type allows just `true`, so an ordinary task leaves the field out and doesn't say `false`.
   */
  readonly milestone?: true
  /**
   * Nests to any depth, since `seedTask` calls itself for them. 'Plot both curves', for example,
   * sits three levels below 'Find the late echo under the balcony'.
   */
  readonly subtasks?: readonly TaskSeed[]
}

// biome-ignore format: one task per line
export const TASK_SEEDS = {
  hall: [
    {
      title: 'Find the late echo under the balcony', status: 'in_progress', priority: 'urgent', who: 'idris', start: -4, due: 0, hours: 12, pictures: 2,
      subtasks: [
        { title: 'Measure rows 11 to 18', status: 'done', who: 'tomasz', due: -3 },
        {
          title: 'Trace the reflection in the model', status: 'in_progress', who: 'lucia', due: -1,
          subtasks: [
            { title: 'Add the balcony edge', status: 'done', who: 'lucia' },
            { title: 'Compare with the measurement', who: 'idris', subtasks: [{ title: 'Plot both curves', who: 'Survey' }] },
          ],
        },
        { title: 'Write down what we found', who: 'idris', due: 0 },
      ],
    },
    { title: 'Sketch two shapes for the balcony front', status: 'in_progress', priority: 'high', who: 'elena', start: -1, due: 5, hours: 16, pictures: 1 },
    { title: 'Send Sunniva the revised cost estimate', status: 'needs_revision', priority: 'high', who: 'maren', due: -2, hours: 1.5 },
    { title: 'First report from the site measurements', status: 'in_progress', priority: 'medium', who: 'Survey', due: 1 },
    { title: 'Book the orchestra for a listening test', priority: 'medium', who: 'priya', due: 3, hours: 3 },
    { title: 'Order fabric samples for the seats', priority: 'low', who: 'aiko', start: 2, due: 9, hours: 2 },
    { title: 'Check the ventilation noise with the hall empty', who: 'samuel', start: 6, due: 8, hours: 6 },
    { title: 'Agree on the stage reflector height', priority: 'medium', who: 'maren', due: 0 },
    { title: 'Design review with the architects', who: 'maren', due: 14, milestone: true },
    { title: 'Ask whether the organ stays where it is' },
    { title: 'Scan the hall', status: 'done', who: 'tomasz', start: -16, due: -12, hours: 20, pictures: 1 },
    { title: 'Try curtains on the rear wall', status: 'cancelled', who: 'idris', due: -8 },
  ],
  design: [
    { title: 'Agree on the target reverberation time', status: 'done', who: 'maren', due: -9 },
    { title: 'Build the room model', status: 'in_progress', priority: 'high', who: 'lucia', start: -5, due: 2, hours: 24, pictures: 1 },
    {
      title: 'Choose the ceiling panels', priority: 'medium', who: 'elena', start: 1, due: 6, hours: 6,
      subtasks: [{ title: 'Ask three makers for test data', status: 'done', who: 'elena' }, { title: 'Compare prices', who: 'daniel' }],
    },
    { title: 'Check the doors for leaks', status: 'needs_revision', who: 'samuel', due: -1, hours: 3 },
    { title: 'Draft the e-mail with our proposal', who: 'Follow-up', due: 7 },
    { title: 'Plan the final measurement', priority: 'low' },
  ],
  survey: [
    { title: 'Get the floor plans', status: 'done', who: 'priya', due: -6, pictures: 1 },
    { title: 'Log the noise for a week', status: 'in_progress', priority: 'medium', who: 'tomasz', start: -3, due: 4, hours: 8 },
    { title: 'Interview the staff', who: 'aiko', due: 2, hours: 4 },
    { title: 'Turn the readings into a first report', who: 'Survey', due: 8 },
    { title: 'Present the findings', priority: 'high', who: 'priya', due: 12, milestone: true, hours: 5 },
  ],
  tenders: [
    { title: 'Opera house foyer, Tallinn', who: 'Tender', due: 21 },
    { title: 'Courtrooms, Ghent', status: 'writing', priority: 'high', who: 'priya', start: -6, due: 3, hours: 30 },
    { title: 'Swimming hall, Tromsø', status: 'submitted', who: 'maren', due: -5 },
    { title: 'Museum of Tides, Galway', status: 'won', who: 'maren', due: -20 },
    { title: 'Airport lounge, Porto', status: 'lost', who: 'daniel', due: -31 },
  ],
  instruments: [
    { title: 'Calibrate the sound level meters', status: 'in_progress', priority: 'high', who: 'yusuf', due: 1, hours: 5 },
    { title: 'Repair the dodecahedron speaker', who: 'yusuf', due: 10, hours: 14, pictures: 1 },
    { title: 'Label the microphone cases', status: 'done', who: 'tomasz', due: -4 },
  ],
  office: [
    { title: 'Collect the travel receipts', priority: 'medium', who: 'priya', due: -1, hours: 1 },
    { title: 'Renew the insurance', status: 'in_progress', who: 'daniel', due: 11, hours: 2 },
    { title: 'Close last month', status: 'done', who: 'daniel', due: -7 },
  ],
  onboarding: [
    { title: 'Read how we measure a room', hours: 2 },
    { title: 'Join a site visit' },
    { title: 'Sit in on a listening test' },
  ],
  lessons: [
    { title: 'Record the sounds of a schoolyard', status: 'in_progress', who: 'aiko', due: 0, hours: 9 },
    { title: 'Build ear trumpets from paper', who: 'idris', due: 0, hours: 4 },
    { title: 'Write to the head teachers', priority: 'high', who: 'maren', due: -1, hours: 2 },
    { title: 'Plan the lesson about echoes', who: 'lucia', due: 1, hours: 6 },
    { title: 'Find a quiet room in each school', due: 0 },
  ],
  hiring: [
    { title: 'Write the advert for a second modeller', status: 'in_progress', who: 'noor', due: 4 },
    { title: 'Plan the first month of Mateus', priority: 'high', who: 'maren', due: 1 },
  ],
  launchContent: [
    { title: 'Choose the projects to show', status: 'done', who: 'maren', start: -12, due: -9 },
    { title: 'Write the case studies', status: 'in_progress', priority: 'high', who: 'noor', start: -8, due: -4 },
    { title: 'Photograph the finished halls', who: 'daniel', start: -2, due: 3, hours: 10 },
    { title: 'Translate the front page' },
  ],
  launchSite: [
    { title: 'Design the pages', status: 'in_progress', who: 'maren', start: -2, due: 2 },
    { title: 'Build the site', priority: 'high', who: 'daniel', start: 1, due: 4, hours: 30 },
    { title: 'Test with screen readers', who: 'noor', start: 6, due: 7 },
    { title: 'Redirect the old addresses' },
  ],
  launchNews: [
    { title: 'Send the weekly launch update', who: 'maren', due: 1 },
    { title: 'Texts approved', who: 'noor', due: 4, milestone: true },
    { title: 'Launch day', priority: 'urgent', who: 'maren', due: 9, milestone: true },
  ],
} satisfies Record<string, readonly TaskSeed[]>

/**
 * Repeated entries set the shares: three of seven tasks are open and two are done. With 300 tasks
 * that makes 129 open, 86 done, 43 in progress and 42 in need of revision.
 */
const LONG_LIST_STATUSES = ['open', 'done', 'open', 'in_progress', 'done', 'open', 'needs_revision']
/**
 * The undefined entry leaves one task in five without an assignee. 'Survey' is matched as an
 * agent's name, the others as keys of `PEOPLE`.
 */
const LONG_LIST_PEOPLE = ['tomasz', 'idris', undefined, 'aiko', 'Survey']
/**
 * Half of the entries are 'none'. With cycles of 7, 5 and 6, a combination of status, person and
 * priority comes back after 210 tasks.
 */
const LONG_LIST_PRIORITIES: readonly TaskPriority[] = ['none', 'low', 'none', 'medium', 'high', 'none']
/**
 * Index 23 is the last seat of row 1, and index 24 is row 2, seat 1. No two indexes share a title,
 * which keeps the ids apart.
 */
const SEATS_PER_ROW = 24

/** One task of the long list. The lengths of the cycles share no factor, so the rows vary. */
export function seatTask(index: number): TaskSeed {
  // Expects a whole number from 0 up. Index 37 gives row 2, seat 14, open, nobody assigned,
  // priority low, due in 17 days (37 - 20), and one picture. Eight tasks of every eleven have a
  // due day, between 20 days ago and 40 days ahead; index 30 has none, because 30 % 11 is 8.
  return {
    title: `Measure row ${Math.floor(index / SEATS_PER_ROW) + 1}, seat ${(index % SEATS_PER_ROW) + 1}`,
    status: LONG_LIST_STATUSES[index % LONG_LIST_STATUSES.length],
    who: LONG_LIST_PEOPLE[index % LONG_LIST_PEOPLE.length],
    priority: LONG_LIST_PRIORITIES[index % LONG_LIST_PRIORITIES.length],
    due: index % 11 < 8 ? (index % 61) - 20 : undefined,
    pictures: index % 37 === 0 ? 1 : 0,
  }
}
