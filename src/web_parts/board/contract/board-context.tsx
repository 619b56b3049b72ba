import { createContext, type ReactNode, useContext, useMemo, useState } from 'react'
import { currentA2uiWeekStart } from './board-days'
import type { A2uiControlValue, A2uiControlValues, TripleWhaleAttributionModelId } from './control-values'

/** What a card can find out about the board that it stands on. */

export type BoardRefusal = 'forbidden' | 'gone'

export type A2uiBoardContext = {
  /** `null` outside a saved dashboard. */
  readonly dashboardId: string | null
  /** Names the person and the workspace, for what a card keeps on this computer. */
  readonly viewerScope: string | null
  readonly canEdit: boolean
  readonly canChangeContent: boolean
  /** The owner looks at it as others see it. */
  readonly viewing: boolean
  readonly viewerIsGuest: boolean
  readonly readOnly: boolean
  /** A card that is refused says so for the whole board. */
  readonly refusal: BoardRefusal | null
  readonly reportRefusal: (refusal: BoardRefusal) => void
  /** A Monday. */
  readonly selectedWeekStart: string
  readonly controlValues: A2uiControlValues
  readonly setControl: (key: string, value: A2uiControlValue) => void
  readonly requestedAttributionModel: TripleWhaleAttributionModelId | null
}

type Given = 'dashboardId' | 'canEdit' | 'selectedWeekStart'
/** What the surface doesn't say has a safe default. */
export type A2uiBoardValue = Pick<A2uiBoardContext, Given> & Partial<Omit<A2uiBoardContext, Given>>

const DEFAULTS = {
  viewerScope: null,
  canChangeContent: false,
  viewing: false,
  viewerIsGuest: false,
  readOnly: false,
  refusal: null,
  reportRefusal() {},
  controlValues: {},
  setControl() {},
  requestedAttributionModel: null,
} satisfies Omit<A2uiBoardContext, Given>

const BoardContext = createContext<A2uiBoardContext | null>(null)

export function A2uiBoardProvider({
  value,
  children,
}: {
  readonly value: A2uiBoardValue
  readonly children: ReactNode
}) {
  const board = useMemo(() => ({ ...DEFAULTS, ...value }), [value])
  return <BoardContext value={board}>{children}</BoardContext>
}

export function useA2uiBoard(): A2uiBoardContext {
  const board = useContext(BoardContext)
  const [alone] = useState(() => ({
    ...DEFAULTS,
    dashboardId: null,
    canEdit: false,
    selectedWeekStart: currentA2uiWeekStart(),
  }))
  return board ?? alone
}
