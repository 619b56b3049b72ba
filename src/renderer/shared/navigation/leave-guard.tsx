import { createContext, type ReactNode, useContext, useState } from 'react'
import { createLeaveGuard, type LeaveGuard } from './create-leave-guard'

const LeaveGuardContext = createContext<LeaveGuard | null>(null)

/** The same guard for the whole life of the component that makes it. */
export const useLeaveGuardOf = () => useState(createLeaveGuard)[0]

/** The nearest guard. Outside one there is nothing to ask, and screens move at once. */
export const useLeaveGuard = () => useContext(LeaveGuardContext)

export function LeaveGuardProvider({ guard, children }: { guard?: LeaveGuard; children: ReactNode }) {
  const own = useLeaveGuardOf()
  return <LeaveGuardContext value={guard ?? own}>{children}</LeaveGuardContext>
}
