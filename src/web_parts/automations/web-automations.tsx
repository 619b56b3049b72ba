import type { AutomationPlace } from '../../bridge/tasks/task-web-routes'

type WebAutomationsProps = {
  readonly open: boolean
  readonly onClose: () => void
  readonly place: AutomationPlace
  readonly placeName: string
  readonly workspaceId: string
}

// Not built yet.
export function WebAutomations(_props: WebAutomationsProps) {
  return null
}
