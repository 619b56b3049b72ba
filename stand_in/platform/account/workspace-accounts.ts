import { PEOPLE, type Person } from '../company/people'

export type WorkspaceAccount = {
  readonly url: string
  readonly timeZone: string
  readonly weekStart: 'monday' | 'sunday'
  readonly plan: string
  readonly seats: number | null
  /** Null: nobody sends this workspace a bill. */
  readonly monthlyCredits: number | null
  readonly model: { readonly defaultModel: string; readonly isPlatformDefault: boolean; readonly onOwnGateway: boolean }
  /** This month's credits of each person, and of what ran on a schedule, in the order of the company's agents. */
  readonly spent: ReadonlyMap<Person | 'schedule', readonly number[]>
}

const { maren, noor, idris, lucia, tomasz, aiko, priya, samuel, elena, daniel, yusuf, chloe } = PEOPLE

/** What each workspace is like and what it uses, by its name. */
export const WORKSPACE_ACCOUNTS: Readonly<Record<string, WorkspaceAccount>> = {
  'Tidewell Acoustics': {
    url: 'https://tidewell.example.com',
    timeZone: 'Europe/Oslo',
    weekStart: 'monday',
    plan: 'Team',
    seats: 15,
    monthlyCredits: 4_000,
    model: { defaultModel: 'Balanced', isPlatformDefault: true, onOwnGateway: false },
    spent: new Map<Person | 'schedule', number[]>([
      [maren, [96, 0, 141, 58]],
      [noor, [184, 37, 62, 90]],
      [idris, [71, 263, 18, 12]],
      [lucia, [54, 208, 0, 7]],
      [tomasz, [22, 311, 0, 0]],
      [aiko, [40, 96, 0, 5]],
      [priya, [147, 0, 88, 176]],
      [samuel, [19, 74, 0, 0]],
      [elena, [83, 12, 57, 64]],
      [daniel, [31, 0, 109, 8]],
      [yusuf, [9, 58, 0, 0]],
      [chloe, [14, 3, 0, 0]],
      ['schedule', [0, 126, 45, 0]],
    ]),
  },
  'Quiet Schools': {
    url: 'https://quiet-schools.example.com',
    timeZone: 'Europe/Madrid',
    weekStart: 'monday',
    plan: 'Charity',
    seats: null,
    monthlyCredits: null,
    model: { defaultModel: 'Thorough', isPlatformDefault: false, onOwnGateway: true },
    spent: new Map<Person | 'schedule', number[]>([
      [lucia, [38, 52, 0, 21]],
      [maren, [12, 0, 9, 4]],
      [idris, [6, 44, 0, 0]],
      [aiko, [3, 17, 0, 0]],
    ]),
  },
}
