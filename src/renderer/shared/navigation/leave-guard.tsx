import { createContext, type ReactNode, useContext, useState } from 'react'
import { createLeaveGuard, type LeaveGuard } from './create-leave-guard'

const LeaveGuardContext = createContext<LeaveGuard | null>(null)

/** Creates a guard that lasts as long as the calling component. */
export const useLeaveGuardOf = () => useState(createLeaveGuard)[0]

/** The nearest guard, or null outside a provider, where navigation is immediate. */
export const useLeaveGuard = () => useContext(LeaveGuardContext)

export function LeaveGuardProvider({ guard, children }: { guard?: LeaveGuard; children: ReactNode }) {
  const own = useLeaveGuardOf()
  return <LeaveGuardContext value={guard ?? own}>{children}</LeaveGuardContext>
}
