/** The main window's areas, in the order of the section strip. */
export const AREAS = [
  { id: 'chat', label: 'Chat', inMenu: true, column: true, barViews: false, strip: true, ownPage: false },
  { id: 'inbox', label: 'Inbox', inMenu: true, column: true, barViews: true, strip: false, ownPage: false },
  { id: 'calls', label: 'Calls', inMenu: true, column: true, barViews: true, strip: false, ownPage: false },
  { id: 'clips', label: 'Clips', inMenu: true, column: true, barViews: false, strip: false, ownPage: false },
  { id: 'tasks', label: 'Tasks', inMenu: true, column: true, barViews: false, strip: false, ownPage: false },
  { id: 'dashboards', label: 'Dashboards', inMenu: true, column: true, barViews: false, strip: false, ownPage: false },
  { id: 'cortex', label: 'Cortex', inMenu: true, column: true, barViews: false, strip: false, ownPage: false },
  { id: 'settings', label: 'Settings', inMenu: false, column: false, barViews: false, strip: false, ownPage: true },
] as const

export type AreaId = (typeof AREAS)[number]['id']
export type Area = {
  readonly id: AreaId
  readonly label: string
  /** Has an entry in the section strip. */
  readonly inMenu: boolean
  readonly column: boolean
  /** Puts its views into the bar across the page's top while its column is hidden. */
  readonly barViews: boolean
  /** Its column can shrink to a narrow strip instead of being hidden. */
  readonly strip: boolean
  /** Brings a menu of its own in place of the section strip. */
  readonly ownPage: boolean
}

/** Where the window opens. */
export const FIRST_AREA = 'calls' satisfies AreaId

export const isAreaId = (id: string | null): id is AreaId => AREAS.some((area) => area.id === id)

export function areaOf(id: AreaId): Area {
  const area = AREAS.find((row) => row.id === id)
  if (!area) throw new Error(`Unknown area: ${id}`)
  return area
}
