import { cx } from '../cx'
import { isLate, shortDay } from './days'

const DUE_COPY = { overdue: 'overdue', dueToday: 'Due today' }

type CardDueProps = {
  readonly day: string
  readonly closed: boolean
  readonly today: string
  /** Set off from the fields beside it. */
  readonly pronounced?: boolean
}

/** A due day, the same on every screen: bold and red when overdue, bold and amber today. */
export function CardDue({ day, closed, today, pronounced }: CardDueProps) {
  if (isLate(day, today, closed)) {
    return (
      <span className="font-semibold text-destructive">
        {shortDay(day)}
        <span className="sr-only"> {DUE_COPY.overdue}</span>
      </span>
    )
  }
  if (day === today && !closed) {
    return (
      <span data-tip={DUE_COPY.dueToday} className="font-semibold text-warning">
        {shortDay(day)}
      </span>
    )
  }
  return <span className={cx(pronounced && 'font-semibold! text-primary')}>{shortDay(day)}</span>
}
