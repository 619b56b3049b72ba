/*
 * Holds the one list of view types with their labels and icons, from which both the picker's cards
 * and the small icon of a type are drawn.
 */
import { Calendar, ChartNoAxesGantt, ListTodo, type LucideIcon, SquareKanban, Table2 } from 'lucide-react'
import { PersonWithLines } from '../../../renderer/shared/icons/custom-icons'
import { makeIcon } from '../../kit/icons/make-icon'
import type { SavedViewType } from './saved-view'

type ViewTypeOption = {
  readonly type: SavedViewType
  readonly label: string
  readonly icon: ReturnType<typeof makeIcon>
}

/** In the picker's order. */
export const VIEW_TYPE_OPTIONS: readonly ViewTypeOption[] = [
  option('list', 'List', ListTodo),
  option('board', 'Board', SquareKanban),
  option('calendar', 'Calendar', Calendar),
  option('timeline', 'Timeline', ChartNoAxesGantt),
  option('workload', 'Workload', PersonWithLines),
  option('table', 'Table', Table2),
]

export function ViewTypeIcon({ type }: { readonly type: SavedViewType }) {
  // A type that the list does not know gives no icon instead of an error.
  const Icon = VIEW_TYPE_OPTIONS.find((known) => known.type === type)?.icon
  return Icon ? <Icon size={16} className="shrink-0" /> : null
}

/**
 * Runs while the module loads, so each icon component is made once. Made during a render, it would
 * be a new component each time, and React would mount it anew.
 */
function option(type: SavedViewType, label: string, glyph: LucideIcon): ViewTypeOption {
  return { type, label, icon: makeIcon(glyph) }
}
