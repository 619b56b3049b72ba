// The stable selectors for `useRemoteState` of the states that several screens follow.
import type { DesktopApi } from '../../../bridge/contract'

/**
 * Declared at module level, these functions keep one identity across renders, where an arrow
 * written inside a component would be new each time. Each only picks a member of the bridge and
 * calls nothing on it.
 */
export const authArea = (bridge: DesktopApi) => bridge.auth
export const meetingCardArea = (bridge: DesktopApi) => bridge.meetingCard
export const meetingsArea = (bridge: DesktopApi) => bridge.meetings
export const notificationsArea = (bridge: DesktopApi) => bridge.notifications
export const recorderArea = (bridge: DesktopApi) => bridge.recorder
export const settingsArea = (bridge: DesktopApi) => bridge.settings
export const updatesArea = (bridge: DesktopApi) => bridge.updates
export const workspaceArea = (bridge: DesktopApi) => bridge.workspace
