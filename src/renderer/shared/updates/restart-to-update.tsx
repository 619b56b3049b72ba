// What the update card and the settings page share about restarting.
import { useState } from 'react'
import { FormError } from '../fields/form-error'
import { useAction } from '../reads/use-action'

export const UPDATE_COPY = {
  waitForCall: "Vemra can restart once the call you're recording ends.",
  waitForOpenCall: 'Vemra can restart once this call is over.',
  notReady: "This update isn't ready to install yet. Try again in a moment.",
  restartFailed: "Couldn't restart. Quit Vemra to install the update.",
  restart: 'Restart to update',
  restarting: 'Restarting…',
}

type RestartProblem = 'failed' | 'call' | 'not-ready'

/** `installFailed` comes from the update state, and counts as a problem until the restart has one of its own. */
export function useRestartToUpdate(installFailed: boolean) {
  const [refusal, setRefusal] = useState<RestartProblem | null>(null)
  const { busy, error, run } = useAction(
    async () => {
      setRefusal(null)
      const answer = await vemra.updates.restart()
      if (answer.status === 'refused') setRefusal(answer.reason)
    },
    { failed: UPDATE_COPY.restartFailed, logName: 'updates.restart_failed' },
  )
  const problem = refusal ?? (error || installFailed ? 'failed' : null)
  return { busy, problem, run: () => run() }
}

export function RestartProblemMessage({ problem }: { problem: RestartProblem }) {
  if (problem === 'failed') return <FormError>{UPDATE_COPY.restartFailed}</FormError>
  return (
    <p role="status" className="text-secondary">
      {problem === 'call' ? UPDATE_COPY.waitForCall : UPDATE_COPY.notReady}
    </p>
  )
}
