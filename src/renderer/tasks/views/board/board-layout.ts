// How a person wants a place's board to look. It is kept on this computer only.
import { type PlacePreference, usePlacePreference } from '../../controls/use-place-preference'

const BOARD_COLUMN_MODES = ['status', 'list'] as const
export const CARD_FIELD_KEYS = ['priority', 'due', 'subtasks', 'assignee'] as const

export type CardField = (typeof CARD_FIELD_KEYS)[number]
/** `pronounced` is the starred field, which is always one that is on. */
export type CardFields = { readonly on: Readonly<Record<CardField, boolean>>; readonly pronounced: CardField | null }
export type BoardLayout = { readonly columns: (typeof BOARD_COLUMN_MODES)[number]; readonly fields: CardFields }
export type BoardLayoutControl = ReturnType<typeof useBoardLayout>

export const DEFAULT_BOARD_LAYOUT: BoardLayout = {
  columns: 'status',
  fields: { on: { priority: true, due: true, subtasks: true, assignee: true }, pronounced: null },
}

const BOARD_LAYOUT: PlacePreference<BoardLayout> = { name: 'board_layout', read: readBoardLayout }

export function useBoardLayout(userId: string, place: string) {
  const [layout = DEFAULT_BOARD_LAYOUT, change] = usePlacePreference(BOARD_LAYOUT, userId, place)
  function changeFields(next: (fields: CardFields) => CardFields) {
    change((now = DEFAULT_BOARD_LAYOUT) => ({ ...now, fields: withoutHiddenStar(next(now.fields)) }))
  }
  return {
    layout,
    setColumns: (columns: BoardLayout['columns']) => change((now = DEFAULT_BOARD_LAYOUT) => ({ ...now, columns })),
    toggleField: (field: CardField) => changeFields((now) => ({ ...now, on: { ...now.on, [field]: !now.on[field] } })),
    starField: (field: CardField) =>
      changeFields((now) => ({ ...now, pronounced: now.pronounced === field ? null : field })),
  }
}

/** What can't be read takes the default, member by member. */
export function readBoardLayout(stored: unknown): BoardLayout {
  const { columns, fields } = membersOf(stored)
  const { on: storedOn, pronounced } = membersOf(fields)
  const on = { ...DEFAULT_BOARD_LAYOUT.fields.on }
  for (const field of CARD_FIELD_KEYS) {
    const flag = membersOf(storedOn)[field]
    if (typeof flag === 'boolean') on[field] = flag
  }
  return {
    columns: BOARD_COLUMN_MODES.find((mode) => mode === columns) ?? DEFAULT_BOARD_LAYOUT.columns,
    fields: withoutHiddenStar({ on, pronounced: CARD_FIELD_KEYS.find((field) => field === pronounced) ?? null }),
  }
}

function membersOf(value: unknown): Readonly<Record<string, unknown>> {
  return typeof value === 'object' ? { ...value } : {}
}

function withoutHiddenStar({ on, pronounced }: CardFields): CardFields {
  return { on, pronounced: pronounced && on[pronounced] ? pronounced : null }
}
