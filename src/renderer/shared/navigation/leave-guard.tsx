import { createContext, type ReactNode, useContext, useEffect, useState } from 'react'
import { useLatest } from '../use-latest'
import { createLeaveGuard, type LeaveGuard } from './create-leave-guard'

const LeaveGuardContext = createContext<LeaveGuard | null>(null)

/** Creates a guard that lasts as long as the calling component. */
export const useLeaveGuardOf = () => useState(createLeaveGuard)[0]

/** The nearest guard, or null outside a provider, where navigation is immediate. */
export const useLeaveGuard = () => useContext(LeaveGuardContext)

/** Keeps the screen from being left while something on it is half-written. `sayWhy` tells the person. */
export function useLeaveCheck(isHalfWritten: boolean, sayWhy: () => void) {
  const guard = useLeaveGuard()
  const check = useLatest(() => {
    if (isHalfWritten) sayWhy()
    return !isHalfWritten
  })
  useEffect(() => guard?.register(() => check.current()), [guard, check])
}

export function LeaveGuardProvider({ guard, children }: { guard?: LeaveGuard; children: ReactNode }) {
  const own = useLeaveGuardOf()
  return <LeaveGuardContext value={guard ?? own}>{children}</LeaveGuardContext>
}
