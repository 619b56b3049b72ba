/*
 * Makes a table's row group a drop zone and lets an empty group show where a row can land. The
 * zone body compares the running drag with its own keys and passes two flags down by context. The
 * footer inside reads them and swaps its content for a drop box while a drag that the table
 * accepts is under way.
 */
import { useDroppable } from '@dnd-kit/core'
import { type ComponentProps, createContext, type ReactNode, useContext, useMemo } from 'react'
import { cx } from '../../../renderer/shared/cx'
import {
  isSameZone,
  RowDndOverContext,
  RowDndStateContext,
  useRowDndApi,
  type ZoneDropData,
  zoneDropId,
} from './row-dnd-context'
import { ROW_DND_COPY } from './row-dnd-copy'

/**
 * The default holds for a footer outside any zone, which then just shows its content.
 */
const ZoneStateContext = createContext({ dragging: false, over: false })

type RowDndZoneBodyProps = ComponentProps<'tbody'> & {
  readonly containerKey: string
  readonly zoneKey: string
  readonly label: string
}

/** A row group that takes dragged rows. */
export function RowDndZoneBody({ containerKey, zoneKey, label, ...body }: RowDndZoneBodyProps) {
  const data: ZoneDropData = { type: 'zone', containerKey, zoneKey, label }
  const { setNodeRef } = useDroppable({ id: zoneDropId(containerKey, zoneKey), data })
  const api = useRowDndApi()
  const { active } = useContext(RowDndStateContext)
  const over = isSameZone(useContext(RowDndOverContext), data)
  const fromContainer = active?.containerKey
  // With no active row this is false and accepts isn't asked. The answer concerns the two tables,
  // not the single zone.
  const dragging = fromContainer !== undefined && (api?.accepts({ fromContainer, toContainer: containerKey }) ?? true)
  // A new object on each render would redraw every footer that reads the context. This one changes
  // only with its flags.
  const state = useMemo(() => ({ dragging, over }), [dragging, over])
  return (
    <ZoneStateContext value={state}>
      <tbody ref={setNodeRef} {...body} data-scope-zone={zoneKey} />
    </ZoneStateContext>
  )
}

type EmptyGroupFooterProps = { readonly empty?: boolean; readonly children: ReactNode }

/** A group without rows offers its footer to a drag that it may take. */
export function EmptyGroupFooter({ empty = true, children }: EmptyGroupFooterProps) {
  const { dragging, over } = useContext(ZoneStateContext)
  const offers = empty && dragging
  if (!offers) return children
  // The old footer stays in the layout but unseen, so the row keeps its height and the table
  // doesn't jump during a drag. The box lies over it, or stands in the flow when there is no
  // footer to cover.
  return (
    <div className="relative">
      <div aria-hidden className="invisible">
        {children}
      </div>
      <div className={cx(children ? 'absolute inset-0 flex items-center' : 'flex items-center')}>
        <DropHereBox over={over} />
      </div>
    </div>
  )
}

function DropHereBox({ over }: { readonly over: boolean }) {
  return (
    <div
      data-testid="row-drop-empty-group"
      data-over={over || undefined}
      className={cx(
        'mx-3 grid h-7 w-full place-items-center rounded-control border border-dashed type-caption',
        over ? 'border-accent bg-selected text-primary' : 'border-edge text-secondary',
      )}
    >
      {ROW_DND_COPY.dropHere}
    </div>
  )
}
