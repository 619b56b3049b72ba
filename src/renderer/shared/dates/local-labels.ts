import { MONTH_ABBREVIATIONS } from './day-text'

/** "09:05", in local time. */
export function clock24(at: Date): string {
  return [at.getHours(), at.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':')
}

/** "Mar 7", in local time. */
export function shortDay(at: Date): string {
  return `${MONTH_ABBREVIATIONS[at.getMonth()]} ${at.getDate()}`
}
