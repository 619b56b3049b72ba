/*
 * Reads the places, agents and time zone while the page is open and hands them to it. The page
 * does not wait for them and has to cope with undefined places and agents. A failed read is told
 * in a toast and passed on as `agentsFailed`.
 */
import { useEffect } from 'react'
import { useToast } from '../../kit/overlays/toasts'
import { useAsync } from '../../runtime/query/use-async'
import { fetchAutomationContext } from '../recipe/automation-requests'
import type { AutomationLocation } from '../recipe/recipe'
import { AutomationsPage } from './automations-page'

const CONTEXT_FAILED = 'Could not load automation options — duplicate targets and the Agent pickers may be unavailable.'

type AutomationsTakeoverProps = {
  readonly open: boolean
  readonly onClose: () => void
  readonly location: AutomationLocation
  readonly locationName: string
}

/** Each opening reads the places, the agents and the time zone again. Until then the last ones serve. */
export function AutomationsTakeover(props: AutomationsTakeoverProps) {
  const { data: context, error } = useAsync(fetchAutomationContext, { enabled: props.open })
  const { showToast } = useToast()
  // An effect tied to the error, so one failure gives one toast and not one for each render.
  useEffect(() => {
    if (error) showToast({ message: CONTEXT_FAILED, tone: 'error' })
  }, [error, showToast])
  return (
    <AutomationsPage
      {...props}
      timezone={context?.timezone ?? ''}
      destinations={context?.destinations}
      agents={context?.agents}
      agentsFailed={error !== null}
    />
  )
}
