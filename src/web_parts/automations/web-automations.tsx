/*
 * Wraps the automations page of one place in the frame of its workspace. It keeps no state: `open`
 * and `onClose` pass straight through, and the place and its name go on as the location.
 */
import type { AutomationPlace } from '../../bridge/tasks/task-web-routes'
import { WebPageFrame } from '../tasks/web-page-frame'
import { AutomationsTakeover } from './page/automations-takeover'

type WebAutomationsProps = {
  readonly open: boolean
  readonly onClose: () => void
  readonly place: AutomationPlace
  readonly placeName: string
  readonly workspaceId: string
}

/** The automations of a place, over the whole window. */
export function WebAutomations({ open, onClose, place, placeName, workspaceId }: WebAutomationsProps) {
  return (
    <WebPageFrame workspaceId={workspaceId} inline>
      <AutomationsTakeover open={open} onClose={onClose} location={place} locationName={placeName} />
    </WebPageFrame>
  )
}
