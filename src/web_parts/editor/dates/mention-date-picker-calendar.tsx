/*
 * Fixes the day label and the cell height of the shared month grid; the caller supplies everything
 * else.
 */
import type { ComponentProps } from 'react'
import { MonthGrid } from '../../kit/dates/month-grid'
import { longDayLabel } from './chip-times'

type Props = Pick<ComponentProps<typeof MonthGrid>, 'pickedDay' | 'today' | 'gridRef' | 'onPick'>

export function MentionDatePickerCalendar(props: Props) {
  return <MonthGrid {...props} labelOf={longDayLabel} dayClassName="h-9 pointer-coarse:h-11" />
}
