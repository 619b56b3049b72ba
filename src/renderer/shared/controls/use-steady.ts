import { useEffect, useState } from 'react'
import { handRests } from './hand-rests'

/**
 * Each row as it is now, but in the place where it stood, until the hand rests (`handRests`). Meanwhile new rows follow
 * at the end, and those that have gone are still among them. `rows` must stay the same array while nothing has changed.
 * `list` names what they are rows of: those of another list show at once.
 */
export function useSteady<Row>(rows: readonly Row[], idOf: (row: Row) => string, list?: string): readonly Row[] {
  const [newest, setNewest] = useState({ rows, list })
  const [steady, setSteady] = useState(rows)
  if (newest.rows !== rows) {
    setNewest({ rows, list })
    const standing = newest.list === list ? steady : []
    // An entry that a map has already gets the new value, and keeps its place.
    setSteady([...new Map([...standing, ...rows].map((row) => [idOf(row), row])).values()])
  }
  useEffect(() => {
    let isNewest = true
    void handRests().then(() => isNewest && setSteady(rows))
    return () => {
      isNewest = false
    }
  }, [rows])
  return steady
}
