import { type FormEvent, useEffect, useRef, useState } from 'react'
import { Button } from '../shared/controls/button'
import { FormError } from '../shared/fields/form-error'
import { TextField } from '../shared/fields/text-field'
import { watchPerson } from '../shared/navigation/watch-person'
import { useRecorderState } from '../shared/reads/use-remote-state'
import { SignOutNote } from '../shared/recorder/sign-out-note'
import { AuthShell } from './auth-shell'
import { useAuthActions } from './use-auth-actions'

const MFA_COPY = {
  title: 'Two-step verification',
  subtitle: 'Enter the 6-digit code from your authenticator app to continue.',
  code: 'Authentication code',
  codeExample: '123456',
  submit: 'Verify',
  submitting: 'Verifying…',
  otherAccount: 'Use a different account',
}

export function MfaScreen() {
  const recorder = useRecorderState()
  const { pending, error, run } = useAuthActions<'verify' | 'sign-out'>()
  const [code, setCode] = useState('')
  const codeRef = useRef<HTMLInputElement>(null)
  useEffect(() => codeRef.current?.focus(), [])

  async function verify(event: FormEvent) {
    event.preventDefault()
    const hasGoneOn = watchPerson()
    if ((await run('verify', () => vemra.auth.verifyMfa(code))) && !hasGoneOn()) codeRef.current?.select()
  }

  return (
    <AuthShell title={MFA_COPY.title} subtitle={MFA_COPY.subtitle}>
      <SignOutNote recorder={recorder} />
      <form className="grid gap-4" onSubmit={verify}>
        {error && <FormError>{error}</FormError>}
        <TextField
          ref={codeRef}
          label={MFA_COPY.code}
          name="one-time-code"
          inputMode="numeric"
          autoComplete="one-time-code"
          pattern="[0-9]{6}"
          maxLength={6}
          placeholder={MFA_COPY.codeExample}
          required
          value={code}
          onChange={({ target }) => setCode(target.value)}
        />
        <Button type="submit" busy={pending === 'verify'} disabled={pending === 'sign-out'}>
          {pending === 'verify' ? MFA_COPY.submitting : MFA_COPY.submit}
        </Button>
      </form>
      <Button
        variant="link"
        className="justify-self-center"
        disabled={pending !== null}
        onClick={() => void run('sign-out', vemra.auth.signOut)}
      >
        {MFA_COPY.otherAccount}
      </Button>
    </AuthShell>
  )
}
