import type { ReactNode } from 'react'

const COLUMNS = ['At rest', 'Under the pointer', 'With the keyboard', 'Pressed or chosen', 'Held back', 'Busy or wrong']

/** Pieces line by line, their states side by side: the same order as in the look's own table. */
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
  piece: string
  rest: ReactNode
  /** Where a press leaves a mark. Otherwise the piece is shown during the press. */
  chosen?: ReactNode
  heldBack?: ReactNode
  busy?: ReactNode
}

export function StateRow({ piece, rest, chosen, heldBack, busy }: StateRowProps) {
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
        {piece}
      </th>
      {states.map(({ as, shown }, column) => (
        <td key={COLUMNS[column]} data-as={as} className="px-3 py-3">
          {shown}
        </td>
      ))}
    </tr>
  )
}
