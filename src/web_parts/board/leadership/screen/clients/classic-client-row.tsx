/*
 * Draws one client as a table row of eleven cells, in the order of the columns that the classic
 * list declares. An editable cell pairs the text to show with a target made of the client's id and
 * a field name, and hands both to a shared control together with the board context. The overage is
 * plain text, so nothing can be typed over it. Conflicts aren't drawn here: the list puts them in
 * a row of their own right after this one.
 */
import { SERVICE_MIXES } from '../../model/agency-input'
import type { BoardClientRow } from '../../view/leadership-board-view'
import { SERVICE_MIX_LABEL } from '../../view/role-labels'
import type { BoardValueContext } from '../cells/board-value-context'
import { FigureText, LeadershipChangeChip } from '../cells/change-chip'
import { PickedTargetValue, TypedValue } from '../cells/marked-value'
import { ControlCell, ROW_CLASS, TextCell } from '../panels/board-table'
import { memoRow } from '../rows/memo-row'
import { RemoveClientTool } from '../rows/remove-row'
import { CLIENT_FIELD_LABELS, ClientName, clientRowOf, clientTarget } from './client-cells'
import { ClientStrategistCell } from './client-strategist-cell'

/**
 * Built once as the module loads, so the rows share one array however often they are drawn. The
 * options keep the order of `SERVICE_MIXES`.
 */
const MIX_OPTIONS = SERVICE_MIXES.map((mix) => ({ value: mix, label: SERVICE_MIX_LABEL[mix] }))
/**
 * The values are strings, as a select's are. The row turns a pick back with `toValue={Number}`:
 * '2' is handed on as the number 2. The mix needs no such step.
 */
export const CLIENT_COMPLEXITY_OPTIONS = ['1', '2', '3'].map((level) => ({ value: level, label: level }))

type ClassicClientRowProps = {
  readonly row: BoardClientRow
  readonly ctx: BoardValueContext
  readonly onRemove: (clientId: string) => void
}

export const ClassicClientRow = memoRow(clientRowOf, function ClassicClientRow(props: ClassicClientRowProps) {
  const { row, ctx, onRemove } = props
  const { clientId, name, retainer, includedHours, actualHours } = row
  // A plain function that is called, not a component. A component defined in here would be a new
  // type at each render, so React would mount its field anew and lose what is being typed. Both
  // fields have an entry in `CLIENT_FIELD_LABELS`; the empty fallback only satisfies the type of
  // the lookup.
  const hours = (field: 'includedHours' | 'actualHours', source: 'contract' | 'harvest', text: string) => (
    <ControlCell numeric>
      <TypedValue
        ctx={ctx}
        target={clientTarget(clientId, field)}
        source={source}
        text={text}
        label={CLIENT_FIELD_LABELS[field] ?? ''}
        numeric
      />
    </ControlCell>
  )
  // `data-client` is how the focus code finds this row again after the board is redrawn, so it has
  // to carry the same id as the targets. Only the CRO strategist gets `co`, which is what lets
  // that cell show or offer a second person.
  return (
    <tr data-client={clientId} className={ROW_CLASS}>
      <ControlCell>
        <ClientName ctx={ctx} clientId={clientId} name={name} label="Client name" source="client" showsRowConflict />
      </ControlCell>
      <ControlCell>
        <PickedTargetValue
          ctx={ctx}
          target={clientTarget(clientId, 'mix')}
          source="client"
          text={row.mix}
          label="Service mix"
          options={MIX_OPTIONS}
        />
      </ControlCell>
      <ControlCell>
        <PickedTargetValue
          ctx={ctx}
          target={clientTarget(clientId, 'complexity')}
          source="client"
          text={row.complexity}
          label="Complexity"
          options={CLIENT_COMPLEXITY_OPTIONS}
          toValue={Number}
        />
      </ControlCell>
      <ControlCell numeric isTall>
        <TypedValue
          ctx={ctx}
          target={clientTarget(clientId, 'retainerPerMonth')}
          source="quickbooks"
          text={retainer.text}
          label="Retainer per month"
          numeric
        />
        <LeadershipChangeChip change={retainer.change} className="pr-1.5" />
      </ControlCell>
      <ControlCell>
        <ClientStrategistCell
          {...{ ctx, clientId }}
          field="accountManager"
          name={row.accountManager}
          label="Account manager"
          rosterRole="account_manager"
        />
      </ControlCell>
      <ControlCell>
        <ClientStrategistCell
          {...{ ctx, clientId }}
          field="croStrategist"
          name={row.croStrategist}
          label="CRO strategist"
          rosterRole="cro_strategist"
          co={{ name: row.coStrategist }}
        />
      </ControlCell>
      <ControlCell>
        <ClientStrategistCell
          {...{ ctx, clientId }}
          field="retentionStrategist"
          name={row.retentionStrategist}
          label="Retention strategist"
          rosterRole="retention_strategist"
        />
      </ControlCell>
      {hours('includedHours', 'contract', includedHours.text)}
      {hours('actualHours', 'harvest', actualHours.text)}
      <TextCell numeric>
        <FigureText figure={row.overage} className="whitespace-nowrap type-strong" />
      </TextCell>
      <ControlCell>
        <RemoveClientTool ctx={ctx} name={name} onRemove={() => onRemove(clientId)} />
      </ControlCell>
    </tr>
  )
})
