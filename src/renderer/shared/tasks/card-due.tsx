import { cx } from '../cx'
import { isLate, shortDay } from './days'

const DUE_COPY = { overdue: 'overdue', dueToday: 'Due today' }

/** How a day that needs attention looks, also where its text has another form. */
export const DUE_LOOK = { overdue: 'font-semibold text-destructive', today: 'font-semibold text-warning' }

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
      <span className={DUE_LOOK.overdue}>
        {shortDay(day)}
        <span className="sr-only select-none"> {DUE_COPY.overdue}</span>
      </span>
    )
  }
  if (day === today && !closed) {
    return (
      <span data-tip={DUE_COPY.dueToday} className={DUE_LOOK.today}>
        {shortDay(day)}
      </span>
    )
  }
  return <span className={cx(pronounced && 'font-semibold! text-primary')}>{shortDay(day)}</span>
}
