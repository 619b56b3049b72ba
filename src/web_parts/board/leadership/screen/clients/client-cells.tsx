import type { ReactNode } from 'react'
import type { OverrideTarget } from '../../overrides/leadership-override'
import { type BoardValueContext, focusFor } from '../cells/board-value-context'
import { ConflictChip } from '../cells/cell-marks'
import { TypedValue } from '../cells/marked-value'
import type { SourceKind } from '../cells/source-marks'
import { AddedNote } from '../rows/added-note'

export function clientTarget(clientId: string, field: string): OverrideTarget {
  return { entity: 'client', key: clientId, field }
}

/** For `memoRow`. */
export function clientRowOf({ row }: { readonly row: { readonly clientId: string } }) {
  return { entity: 'client', key: row.clientId } as const
}

/** Names the cells of a client in its conflicts. */
export const CLIENT_FIELD_LABELS: Readonly<Record<string, string>> = {
  name: 'Client name',
  mix: 'Service mix',
  complexity: 'Complexity',
  retainerPerMonth: 'Retainer per month',
  accountManager: 'Account manager',
  croStrategist: 'CRO strategist',
  coStrategist: 'Co-CRO strategist',
  retentionStrategist: 'Retention strategist',
  includedHours: 'Included hours',
  actualHours: 'Actual hours',
  services: 'Services',
  verdict2027: '2027 verdict',
}

type ClientNameProps = {
  readonly ctx: BoardValueContext
  readonly clientId: string
  readonly name: string
  readonly label: string
  readonly source: SourceKind
  /** Leads from here to a conflict on the client as a whole. */
  readonly showsRowConflict?: boolean
  /** Stands under the name. */
  readonly children?: ReactNode
}

/** A client's first cell. It takes the focus when the client was added or restored, or the one before it removed. */
export function ClientName({ ctx, clientId, name, label, source, showsRowConflict, children }: ClientNameProps) {
  const conflict = showsRowConflict ? rowConflictOf(ctx, clientId) : undefined
  return (
    <>
      <TypedValue
        ctx={ctx}
        target={clientTarget(clientId, 'name')}
        source={source}
        text={name}
        label={label}
        focus={focusFor(ctx, clientId)}
        after={conflict && <ConflictChip target={conflict} />}
      />
      {children}
      <AddedNote ctx={ctx} row={{ entity: 'client', key: clientId }} />
    </>
  )
}

function rowConflictOf({ editor }: BoardValueContext, clientId: string): OverrideTarget | undefined {
  const conflicts = editor?.conflictsOn('client', clientId) ?? []
  return conflicts.find(({ target: { field } }) => field === 'added' || field === 'removed')?.target
}
