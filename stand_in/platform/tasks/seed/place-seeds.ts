/*
 * Describes the spaces, folders and lists that two workspaces start with, as plain data without
 * behaviour. A space holds folders and loose lists, a folder holds lists, and a list points to its
 * tasks by a key of TASK_SEEDS. Those keys and the names of members are tied to the types of the
 * real tables, so a misspelt one fails to compile. Other code finds some places by name, so
 * renaming one here means changing it there too.
 */
import type { TaskRole } from '../../../../src/bridge/tasks/space-tree'
import { STATUS_COLOR_HEX, type TaskSwatch } from '../../../../src/bridge/tasks/task-colors'
import type { PEOPLE } from '../../company/people'
import type { Status } from '../task-model'
import type { TASK_SEEDS } from './task-seeds'

/**
 * Partial, so a place names only the people it gives a role.
 */
export type MemberSeeds = Readonly<Partial<Record<keyof typeof PEOPLE, TaskRole>>>
type PlaceSeed = { readonly name: string; readonly swatch?: TaskSwatch; readonly members?: MemberSeeds }

/**
 * Without `tasks` and `isLong` a list has no tasks of its own to start with, as "Open floor"
 * shows.
 */
export type ListSeed = PlaceSeed & {
  readonly tasks?: keyof typeof TASK_SEEDS
  readonly statuses?: readonly Status[]
  /** Filled with generated tasks, as many as the option `tasks` says. */
  readonly isLong?: true
  readonly hasGuests?: true
}
/** A folder with the name of a client is that client. */
export type FolderSeed = PlaceSeed & { readonly isClosed?: true; readonly lists: readonly ListSeed[] }
/**
 * A space may leave out folders or lists, but a folder must give its lists, even if empty. The
 * flags are typed `true`: they are either set or left out, never false.
 */
export type SpaceSeed = PlaceSeed & {
  readonly isPrivate?: true
  readonly defaultRole?: TaskRole
  /**
   * Counted in days back rather than written as a date, so the space is equally long archived
   * whenever the platform starts.
   */
  readonly archivedDaysAgo?: number
  readonly folders?: readonly FolderSeed[]
  readonly lists?: readonly ListSeed[]
}

/**
 * Two statuses here are active, and the work can end in two ways: "Won" counts as done and "Lost"
 * as cancelled.
 */
const TENDER_STATUSES: readonly Status[] = [
  { key: 'spotted', label: 'Spotted', color: STATUS_COLOR_HEX.gray, category: 'open' },
  { key: 'writing', label: 'Writing', color: STATUS_COLOR_HEX.blue, category: 'active' },
  { key: 'submitted', label: 'Submitted', color: STATUS_COLOR_HEX.purple, category: 'active' },
  { key: 'won', label: 'Won', color: STATUS_COLOR_HEX.green, category: 'done' },
  { key: 'lost', label: 'Lost', color: STATUS_COLOR_HEX.red, category: 'cancelled' },
]

/**
 * "To do" and "Booked" share the category `open`, so the category alone doesn't tell which status
 * a task has. Code that needs the exact one must use the key.
 */
const VISIT_STATUSES: readonly Status[] = [
  { key: 'open', label: 'To do', color: '#71717a', category: 'open' },
  { key: 'booked', label: 'Booked', color: STATUS_COLOR_HEX.blue, category: 'open' },
  { key: 'in_progress', label: 'In progress', color: '#f59e0b', category: 'active' },
  { key: 'done', label: 'Done', color: '#10b981', category: 'done' },
]

/**
 * "Main hall", "Rehearsal rooms", "Guest rooms" and "Invoices" are looked up by name when details
 * are seeded, and "Projects" when views are first read. A set of tasks can serve several lists:
 * `design` fills four, so a title doesn't point to one list. Roles can be given at each level:
 * Idris is a member of "Projects" but lead of "Harbour Hall". "Museum of Tides" has no lists,
 * which gives an empty folder.
 */
export const TIDEWELL_SPACES: readonly SpaceSeed[] = [
  {
    name: 'Projects',
    swatch: 'green',
    members: { maren: 'lead', noor: 'lead', idris: 'member', priya: 'member', tomasz: 'member', lucia: 'member' },
    folders: [
      {
        name: 'Harbour Hall',
        swatch: 'green',
        members: { idris: 'lead' },
        lists: [
          { name: 'Main hall', tasks: 'hall', members: { idris: 'lead', chloe: 'viewer' }, hasGuests: true },
          { name: 'Seat measurements', isLong: true },
          { name: 'Rehearsal rooms', tasks: 'design' },
        ],
      },
      {
        name: 'Ostrava Conservatory',
        swatch: 'gray',
        lists: [
          { name: 'Practice rooms', tasks: 'design' },
          { name: 'Site visits', tasks: 'survey', statuses: VISIT_STATUSES },
        ],
      },
      { name: 'Alameda School', swatch: 'blue', lists: [{ name: 'Classrooms', tasks: 'design' }] },
      { name: 'Kiyose Library', swatch: 'purple', lists: [{ name: 'Reading room', tasks: 'survey' }] },
      { name: 'Larkfield Hospital', swatch: 'green', lists: [{ name: 'Night noise', tasks: 'survey' }] },
      { name: 'Sundial Hotels', lists: [{ name: 'Guest rooms', tasks: 'design' }] },
      { name: 'Grain Street Offices', swatch: 'blue', lists: [{ name: 'Open floor' }] },
      { name: 'Museum of Tides', lists: [] },
    ],
    lists: [{ name: 'Tenders', swatch: 'purple', tasks: 'tenders', statuses: TENDER_STATUSES }],
  },
  {
    name: 'Studio',
    swatch: 'blue',
    members: { noor: 'lead', yusuf: 'member' },
    folders: [
      {
        name: 'Finance',
        isClosed: true,
        members: { daniel: 'lead' },
        lists: [
          { name: 'Invoices', tasks: 'office' },
          { name: 'Expense claims', tasks: 'office', members: { maren: 'member', priya: 'member', idris: 'member' } },
        ],
      },
    ],
    lists: [
      { name: 'Instruments', tasks: 'instruments' },
      { name: 'Office', tasks: 'office' },
    ],
  },
  {
    name: 'Handbook',
    swatch: 'amber',
    defaultRole: 'viewer',
    members: { noor: 'lead' },
    lists: [{ name: 'First week', tasks: 'onboarding' }],
  },
  {
    name: 'Leadership',
    isPrivate: true,
    members: { maren: 'lead', noor: 'member', daniel: 'member' },
    folders: [
      {
        name: 'Website launch',
        lists: [
          { name: 'Content', tasks: 'launchContent' },
          { name: 'Site', tasks: 'launchSite' },
          { name: 'Announcement', tasks: 'launchNews' },
        ],
      },
    ],
    lists: [{ name: 'Hiring', tasks: 'hiring' }],
  },
  {
    name: 'Office move',
    archivedDaysAgo: 74,
    members: { daniel: 'lead' },
    lists: [{ name: 'Moving day', tasks: 'office' }],
  },
]

/**
 * A much smaller set, with one space, one folder and three lists. It draws on the same TASK_SEEDS,
 * so `survey` and `onboarding` fill lists in both workspaces and a change to them shows in both.
 */
export const QUIET_SCHOOLS_SPACES: readonly SpaceSeed[] = [
  {
    name: 'Schools',
    swatch: 'purple',
    members: { lucia: 'lead' },
    folders: [
      {
        name: 'Spring term',
        lists: [
          { name: 'School visits', tasks: 'survey' },
          { name: 'Lessons in listening', tasks: 'lessons' },
        ],
      },
    ],
    lists: [{ name: 'Volunteers', tasks: 'onboarding' }],
  },
]
