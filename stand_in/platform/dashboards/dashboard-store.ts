/*
 * Loads the board files once per store and keeps them as a list of dashboards that can be changed
 * in memory. Reads, renames and removals all work on that one list and its objects, so callers see
 * each other's changes and the files stay untouched. Who may see or change a dashboard is decided
 * by the two functions below the store.
 */
import { readdirSync } from 'node:fs'
import { HOUR_MS } from '../../../src/bridge/time/time-units'
import type { Person } from '../company/people'
import { stableId } from '../company/stable-id'
import { defineStore, type PlatformState } from '../state'
import type { Board } from './board'

const BOARDS_FOLDER = new URL('./boards/', import.meta.url)

/**
 * `board` stays as its file exports it. The three writable fields start as copies of its values or
 * a made-up time, and these are what a change touches.
 */
export type StoredDashboard = {
  readonly id: string
  /** Its file's name. */
  readonly file: string
  readonly board: Board
  name: string
  updatedAt: string
  sharedWith: Board['sharedWith']
}

/** Every board in the folder, as a dashboard of Tidewell. They are imported on first use. */
export const dashboardStore = defineStore((state) => {
  let dashboards: Promise<StoredDashboard[]> | null = null

  function all() {
    // The promise is kept rather than its result, so calls that arrive during the first read share
    // it.
    dashboards ??= readBoards(state)
    return dashboards
  }

  return {
    all,
    async find(id: string) {
      return (await all()).find((dashboard) => dashboard.id === id)
    },
    rename(dashboard: StoredDashboard, name: string) {
      dashboard.name = name
      dashboard.updatedAt = new Date(state.now()).toISOString()
    },
    async remove(dashboard: StoredDashboard) {
      const list = await all()
      // The lookup goes by identity, so the dashboard has to be an object that this list handed
      // out.
      list.splice(list.indexOf(dashboard), 1)
    },
  }
})

export const owns = ({ board }: StoredDashboard, person: Person) => board.owner.id === person.id

export function maySee(dashboard: StoredDashboard, person: Person): boolean {
  const { sharedWith } = dashboard
  // An empty `sharedWith` leaves the board to its owner alone.
  return owns(dashboard, person) || sharedWith === 'everybody' || sharedWith.some(({ id }) => id === person.id)
}

async function readBoards({ startedAt }: PlatformState): Promise<StoredDashboard[]> {
  const files = readdirSync(BOARDS_FOLDER)
    .filter((name) => name.endsWith('.ts'))
    .sort()
  const dashboards = await Promise.all(
    files.map(async (name, index) => {
      const { BOARD: board }: { BOARD?: Board } = await import(new URL(name, BOARDS_FOLDER).href)
      if (!board) throw new Error(`boards/${name} exports no BOARD`)
      const file = name.replace(/\.ts$/, '')
      // Times step back by 20 hours in the order of file names: the first file is 20 hours older
      // than the start, the third 60.
      const updatedAt = new Date(startedAt - (index + 1) * 20 * HOUR_MS).toISOString()
      return { id: stableId('dashboard', file), file, board, name: board.name, updatedAt, sharedWith: board.sharedWith }
    }),
  )
  // False counts as 0 and true as 1, which puts specimens last. The sort is stable, so file names
  // still order each group.
  return dashboards.sort((a, b) => Number(a.board.isSpecimen ?? false) - Number(b.board.isSpecimen ?? false))
}
