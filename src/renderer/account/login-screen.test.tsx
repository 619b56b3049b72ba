import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import { LoginScreen } from './login-screen'
import { MfaScreen } from './mfa-screen'

test.each([
  ['Password', 'auth.signInWithPassword', LoginScreen, 'quiet-rom', 'quiet-'],
  ['Authentication code', 'auth.verifyMfa', MfaScreen, '123456', '65'],
] as const)(
  '%s: a refusal selects only what was sent, not what is typed since',
  async (label, operation, Form, sent, next) => {
    const bridge = fakeBridge()
    render(<Form />)
    const field = screen.getByLabelText<HTMLInputElement>(label)
    const selected = () => field.value.slice(field.selectionStart ?? 0, field.selectionEnd ?? 0)
    const type = (value: string) => fireEvent.input(field, { target: { value } })
    async function refuse(whileSending: () => void) {
      type(sent)
      fireEvent.submit(field)
      whileSending()
      await bridge.answer(operation, { status: 'failed', message: 'No match' })
    }
    await refuse(() => {})
    expect(selected()).toBe(sent)
    await refuse(() => type(next))
    expect([field.value, selected()]).toEqual([next, ''])
  },
)
