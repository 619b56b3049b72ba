import { AUTH_ACTION_FAILED } from '../../bridge/account/auth-state'
import { Button } from '../shared/controls/button'
import { FormError } from '../shared/fields/form-error'
import { useAction } from '../shared/reads/use-action'
import { AuthShell } from './auth-shell'
import { focusOnOpen } from './focus-on-open'

const BROWSER_WAIT_COPY = {
  title: 'Finish signing in in your browser',
  subtitle: "We opened the sign-in page in your browser. Come back here when you're done.",
  cancel: 'Cancel',
}

/** Cancelling resolves the pending sign-in, which unmounts this screen. */
export function BrowserWait() {
  const { error, run } = useAction(vemra.auth.cancelGoogleSignIn, {
    failed: AUTH_ACTION_FAILED,
    logName: 'auth.cancel_failed',
  })
  return (
    <AuthShell title={BROWSER_WAIT_COPY.title} subtitle={BROWSER_WAIT_COPY.subtitle}>
      {error && <FormError>{error}</FormError>}
      <Button ref={focusOnOpen} variant="secondary" onClick={() => run()}>
        {BROWSER_WAIT_COPY.cancel}
      </Button>
    </AuthShell>
  )
}
