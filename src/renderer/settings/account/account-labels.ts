/*
 * Turns account data into the short texts of the settings pages: roles, days, credit counts,
 * periods and the meter's line. The functions are pure, and the longer texts are built from the
 * shorter ones, with `dotted` leaving out the parts that don't apply.
 */
import type { CreditMeter } from '../../../bridge/account/account-settings'
import { calendarDayLabel } from '../../../bridge/time/calendar-day-label'

export const PLAN_COPY = {
  estimated: 'includes estimates',
  notBilled: 'not billed',
  unlimited: 'Unlimited credits',
  unavailable: "This month's usage isn't available right now",
}

const ROLE_LABEL: Readonly<Partial<Record<string, string>>> = {
  owner: 'Owner',
  admin: 'Admin',
  member: 'Member',
  guest: 'Guest',
}

/**
 * Changes the first letter alone: the role "team_lead" arrives as "team lead" and leaves as "Team
 * lead". An empty string stays empty.
 */
const capitalized = (word: string) => word.charAt(0).toUpperCase() + word.slice(1)

/** A role that this version doesn't know is shown by its name. */
export const roleLabel = (role: string) => ROLE_LABEL[role] ?? capitalized(role.replaceAll('_', ' '))
export const dayLabel = capitalized
/**
 * Rounds before grouping, so 1234.5 reads "1,235".
 */
export const countLabel = (count: number) => Math.round(count).toLocaleString('en-US')
/**
 * The singular is chosen by the rounded number, to agree with the one shown: 0.6 gives "1 credit"
 * and 0.4 gives "0 credits".
 */
export const creditsLabel = (credits: number) =>
  `${countLabel(credits)} ${Math.round(credits) === 1 ? 'credit' : 'credits'}`

/**
 * Only the first ten characters, the date of an ISO timestamp, are turned into a label. A value
 * that gets no label is shown whole, as it came.
 */
export function periodLabel(from: string, to: string): string {
  return [from, to].map((day) => calendarDayLabel(day.slice(0, 10)) ?? day).join(' – ')
}

/** Joins the parts that are there. */
export function dotted(...parts: readonly (string | null | false)[]): string {
  return parts.filter(Boolean).join(' · ')
}

export function meterLine(meter: CreditMeter): string {
  switch (meter.kind) {
    case 'metered':
      return dotted(
        `${countLabel(meter.used)} of ${countLabel(meter.total)} credits used this month`,
        meter.estimated && PLAN_COPY.estimated,
      )
    case 'exempt':
      return dotted(
        `${countLabel(meter.used)} credits used this month`,
        PLAN_COPY.notBilled,
        meter.estimated && PLAN_COPY.estimated,
      )
    default:
      // The remaining kinds are themselves keys of `PLAN_COPY`, so a new kind needs its wording
      // there to pass type checking.
      return PLAN_COPY[meter.kind]
  }
}
