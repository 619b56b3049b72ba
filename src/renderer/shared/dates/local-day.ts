import { useSyncExternalStore } from 'react'
import { DAY_MS } from '../../../bridge/time/time-units'
import { subscribeWake } from '../reads/subscribe-wake'
import { todayYmd } from './day-text'

/** A margin for timers that fire early. */
const AFTER_MIDNIGHT_MS = 1000

/** The local date, as 2025-3-7. */
export const localDayKey = (at: Date) => [at.getFullYear(), at.getMonth() + 1, at.getDate()].join('-')

/** By the local calendar: a day of 23 hours counts as one. */
export function daysBetween(start: Date, end: Date): number {
  return dayNumber(end) - dayNumber(start)
}

function dayNumber(at: Date): number {
  return Date.UTC(at.getFullYear(), at.getMonth(), at.getDate()) / DAY_MS
}

/** Today's local date, the same object all day. It also updates after sleeping past midnight. */
export const useLocalToday = () => useSyncExternalStore(subscribeDay, readToday)

/** Today's local date as the platform writes days: 2025-03-07. */
export const useToday = () => todayYmd(useLocalToday())

let today = new Date()
function readToday(): Date {
  const now = new Date()
  if (localDayKey(now) !== localDayKey(today)) today = now
  return today
}

function subscribeDay(listener: () => void): () => void {
  const stops = [subscribeMidnight(listener), subscribeWake(listener)]
  return () => {
    for (const stop of stops) stop()
  }
}

const listeners = new Set<() => void>()
let timer: ReturnType<typeof setTimeout> | undefined

/** All subscribers share one timer. */
function subscribeMidnight(listener: () => void): () => void {
  if (listeners.size === 0) waitForMidnight()
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
    if (listeners.size === 0) clearTimeout(timer)
  }
}

function waitForMidnight() {
  timer = setTimeout(() => {
    waitForMidnight()
    for (const listener of listeners) listener()
  }, msUntilNextLocalDay(new Date()))
}

/** By the calendar: a day can have 23 or 25 hours. */
function msUntilNextLocalDay(now: Date): number {
  const midnight = new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1)
  return midnight.getTime() - now.getTime() + AFTER_MIDNIGHT_MS
}
