/*
 * Lays out the states of components as a table, with the header drawn by `StateTable` and the
 * cells by `StateRow`. Only position ties the two together: the entries of `states` must follow
 * the order and number of `COLUMNS`, which also supplies the cell keys.
 */
import type { ReactNode } from 'react'

const COLUMNS = ['Default', 'Hover', 'Focus', 'Pressed or selected', 'Disabled', 'Busy or invalid']

/** One row per component, one column per state. */
export function StateTable({ children }: { children: ReactNode }) {
  return (
    <div className="relative -mx-4 overflow-x-auto px-4">
      <table className="w-full border-collapse">
        <thead>
          <tr className="border-border border-b text-start text-secondary">
            <td />
            {COLUMNS.map((column) => (
              <th key={column} scope="col" className="h-9 px-3 text-start type-label">
                {column}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>{children}</tbody>
      </table>
    </div>
  )
}

type StateRowProps = {
  component: string
  rest: ReactNode
  /** The selected state. Without it, the column shows the pressed state. */
  chosen?: ReactNode
  heldBack?: ReactNode
  busy?: ReactNode
}

export function StateRow({ component, rest, chosen, heldBack, busy }: StateRowProps) {
  // `as` only ends up in the cell's `data-as`. A row with just `rest` shows it four times, marked
  // as nothing, `hover`, `focus` and `hover press`, and leaves the last two cells empty. With
  // `chosen`, the fourth cell shows that, unmarked.
  const states = [
    { as: '', shown: rest },
    { as: 'hover', shown: rest },
    { as: 'focus', shown: rest },
    { as: chosen ? '' : 'hover press', shown: chosen ?? rest },
    { as: '', shown: heldBack },
    { as: '', shown: busy },
  ]
  return (
    <tr className="border-divider border-b">
      <th scope="row" className="whitespace-nowrap py-3 pr-3 text-start type-strong">
        {component}
      </th>
      {states.map(({ as, shown }, column) => (
        <td key={COLUMNS[column]} data-as={as} className="px-3 py-3">
          {shown}
        </td>
      ))}
    </tr>
  )
}
