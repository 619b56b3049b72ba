import { inboxAge } from '../../shared/dates/inbox-age'

const dayOf = (at: string) => at.slice(0, 10)

/** A time that can't be read shows as the day that it was sent with. */
export const ageText = (at: string, now: number) => inboxAge(at, now) ?? dayOf(at)

/** How long ago a comment was written or a change made. */
export function Age({ at, now }: { at: string; now: number }) {
  return (
    <time dir="ltr" dateTime={at} data-tip={dayOf(at)} className="whitespace-nowrap text-muted type-caption">
      {ageText(at, now)}
    </time>
  )
}
