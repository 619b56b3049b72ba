import { type FormEvent, useRef, useState } from 'react'
import { Button } from '../shared/controls/button'
import { FormError } from '../shared/fields/form-error'
import { TextField } from '../shared/fields/text-field'
import { watchPerson } from '../shared/navigation/watch-person'
import { useRecorderState } from '../shared/reads/use-remote-state'
import { SignOutNote } from '../shared/recorder/sign-out-note'
import { AuthShell } from './auth-shell'
import { BrowserWait } from './browser-wait'
import { focusOnOpen } from './focus-on-open'
import { useAuthActions } from './use-auth-actions'

const LOGIN_COPY = {
  title: 'Welcome back',
  subtitle: 'Sign in to your Vemra account',
  google: 'Continue with Google',
  or: 'or',
  email: 'Email',
  emailExample: 'you@example.com',
  password: 'Password',
  submit: 'Sign in',
  submitting: 'Signing in…',
}

export function LoginScreen() {
  const recorder = useRecorderState()
  const { pending, error, run } = useAuthActions<'password' | 'google'>()
  const [email, setEmail] = useState('')
  const [password, setPassword] = useState('')
  const [wentToBrowser, setWentToBrowser] = useState(false)
  const passwordRef = useRef<HTMLInputElement>(null)

  async function signIn(event: FormEvent) {
    event.preventDefault()
    const hasGoneOn = watchPerson()
    const mustRetry = await run('password', () => vemra.auth.signInWithPassword({ email, password }))
    if (mustRetry && !hasGoneOn()) passwordRef.current?.select() // Typing replaces the password; Enter retries it.
  }

  function continueWithGoogle() {
    setWentToBrowser(true)
    void run('google', vemra.auth.signInWithGoogle)
  }

  if (pending === 'google') return <BrowserWait />
  return (
    <AuthShell title={LOGIN_COPY.title} subtitle={LOGIN_COPY.subtitle}>
      <SignOutNote recorder={recorder} />
      <Button
        ref={wentToBrowser ? focusOnOpen : undefined}
        variant="secondary"
        disabled={pending !== null}
        onClick={continueWithGoogle}
      >
        <GoogleMark />
        {LOGIN_COPY.google}
      </Button>
      <div className="flex items-center gap-3 text-muted type-caption before:h-px before:flex-1 before:bg-border after:h-px after:flex-1 after:bg-border">
        {LOGIN_COPY.or}
      </div>
      <form className="grid gap-4" onSubmit={signIn}>
        {error && <FormError>{error}</FormError>}
        <TextField
          ref={wentToBrowser ? undefined : focusOnOpen}
          label={LOGIN_COPY.email}
          type="email"
          name="email"
          autoComplete="email"
          placeholder={LOGIN_COPY.emailExample}
          required
          value={email}
          onChange={({ target }) => setEmail(target.value)}
        />
        <TextField
          ref={passwordRef}
          label={LOGIN_COPY.password}
          type="password"
          name="password"
          autoComplete="current-password"
          required
          value={password}
          onChange={({ target }) => setPassword(target.value)}
        />
        <Button type="submit" busy={pending === 'password'}>
          {pending === 'password' ? LOGIN_COPY.submitting : LOGIN_COPY.submit}
        </Button>
      </form>
    </AuthShell>
  )
}

/** Google's brand rules require its own four colours in every theme. */
function GoogleMark() {
  return (
    <svg viewBox="0 0 24 24" aria-hidden="true" className="size-4" fill="none" strokeWidth={4}>
      <path stroke="#ea4335" d="M17.95 6.65A8 8 0 0 0 5.07 8" />
      <path stroke="#fbbc05" d="M5.07 8a8 8 0 0 0 0 8" />
      <path stroke="#34a853" d="M5.07 16a8 8 0 0 0 12.07 2.13" />
      <path stroke="#4285f4" d="M12 12h8a8 8 0 0 1-2.86 6.13" />
    </svg>
  )
}
