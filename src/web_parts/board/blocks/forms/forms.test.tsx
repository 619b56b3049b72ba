import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { BoardFetchProvider } from '../../contract/board-fetch'
import type { A2uiComponentOf } from '../../spec/catalogue/component-schema'
import { A2uiFormProvider } from './a2ui-form-provider'
import { A2uiButton, A2uiChoicePicker, A2uiTextField } from './form-controls'
import {
  A2UI_NO_SUBMIT_REASON,
  A2UI_READ_ONLY_REASON,
  A2UI_SUBMIT_FAILED_MESSAGE,
  A2UI_SUBMIT_NOT_FOUND_MESSAGE,
  A2UI_VIEW_MODE_REASON,
} from './form-copy'

const NAME: A2uiComponentOf<'TextField'> = {
  ...{ id: 'name', component: 'TextField', label: 'Name' },
  value: { path: '/form/name' },
}
const DAY: A2uiComponentOf<'ChoicePicker'> = {
  ...{ id: 'day', component: 'ChoicePicker', label: 'Day', value: { path: '/form/day' } },
  options: [
    { value: 'mon', label: 'Monday' },
    { value: 'tue', label: 'Tuesday' },
  ],
}
const SEND: A2uiComponentOf<'Button'> = { id: 'send', component: 'Button', label: 'Send', actionId: 'a1' }

type Flags = { readonly readOnly?: boolean; readonly viewMode?: boolean }

/**
 * Renders the form with a first seed and returns a function that renders the same tree with
 * another one. The provider stays mounted in between, so its values survive as they would when a
 * board is updated. The seed has a key without a field, `kept`, and a number in it.
 */
function show(fetch: () => Promise<Response>, flags: Flags = {}, hasButton = true) {
  const form = (seed: Readonly<Record<string, unknown>>) => {
    const components = hasButton ? [NAME, DAY, SEND] : [NAME, DAY]
    return (
      <BoardFetchProvider value={fetch}>
        <A2uiFormProvider spec={{ surfaceId: 's', components, dataModel: { sources: {}, form: seed } }} {...flags}>
          <A2uiTextField node={NAME} />
          <A2uiChoicePicker node={DAY} />
          {hasButton && <A2uiButton node={SEND} />}
        </A2uiFormProvider>
      </BoardFetchProvider>
    )
  }
  const { rerender } = render(form({ name: '', day: 'tue', kept: 4 }))
  return (seed: Readonly<Record<string, unknown>>) => rerender(form(seed))
}

/**
 * Makes a new `Response` for each call, since a body can be read only once. Without `body` the
 * response is empty, so reading it as JSON fails.
 */
const refuse = (status: number, body?: object) => async () => new Response(JSON.stringify(body), { status })
const sendButton = () => screen.getByRole('button')

test('a press sends all values once, and holds the fields meanwhile', async () => {
  // Replaced by the promise's `resolve` when the fetch is called. The test can thus look at the
  // form while the request is still open.
  let answer = (_: Response) => {}
  const fetch = vi.fn(() => new Promise<Response>((resolve) => (answer = resolve)))
  const reseed = show(fetch)
  await userEvent.type(screen.getByLabelText('Name'), 'Noor')
  // The seed now disagrees with the form. 'Noor' and 'tue' have to stay, though only the name was
  // typed, and the new key `late` has to be added.
  reseed({ name: 'Somebody', day: 'mon', kept: 4, late: 'x' })
  // Two clicks in a row have to lead to one request.
  await userEvent.dblClick(sendButton())
  expect(fetch).toHaveBeenCalledOnce()
  const [address, init] = fetch.mock.calls[0] as unknown as [string, RequestInit]
  expect([address, init.method]).toEqual(['/api/a2ui/actions', 'POST'])
  // All values are sent, also those without a field, and the number 4 arrives as the text '4'.
  expect(JSON.parse(String(init.body))).toMatchObject({
    action: {
      ...{ name: 'submit', surfaceId: 's', sourceComponentId: 'send' },
      context: { name: 'Noor', day: 'tue', kept: '4', late: 'x' },
    },
    actionId: 'a1',
  })
  // The request is still open, so the typed '!' must not reach the value.
  await userEvent.type(screen.getByLabelText('Name'), '!')
  expect(screen.getByLabelText<HTMLInputElement>('Name').value).toBe('Noor')
  answer(new Response('{}'))
  await screen.findByRole('button', { name: 'Sent' })
})

// In order: a plain 404 ignores the server's words, the code for an action that isn't pending lets
// them through, another status shows them, and without words or without a response the general
// message appears.
test.each([
  [refuse(404, { message: 'Gone' }), A2UI_SUBMIT_NOT_FOUND_MESSAGE],
  [refuse(404, { error: 'action_not_pending_or_not_found', message: 'Noor approved it.' }), 'Noor approved it.'],
  [refuse(409, { message: 'Too late.' }), 'Too late.'],
  [refuse(409), A2UI_SUBMIT_FAILED_MESSAGE],
  [() => Promise.reject(new Error('offline')), A2UI_SUBMIT_FAILED_MESSAGE],
])('a refusal says why, and the button can be pressed again (%#)', async (fetch, message) => {
  show(fetch)
  await userEvent.click(sendButton())
  expect((await screen.findByRole('alert')).textContent).toBe(message)
  // No `aria-disabled` is left, so a failure doesn't lock the button.
  expect(sendButton().ariaDisabled).toBeNull()
})

// Each row has the provider's flags, whether the form has a button, and the reason expected on
// both fields.
test.each([
  [{ readOnly: true }, true, A2UI_READ_ONLY_REASON],
  [{ viewMode: true }, true, A2UI_VIEW_MODE_REASON],
  [{}, false, A2UI_NO_SUBMIT_REASON],
])('%j: fields can’t be changed, and say why', async (flags, hasButton, reason) => {
  const fetch = vi.fn(refuse(200))
  show(fetch, flags, hasButton)
  const [name, day] = [screen.getByLabelText<HTMLInputElement>('Name'), screen.getByLabelText<HTMLSelectElement>('Day')]
  await userEvent.type(name, 'Noor')
  await userEvent.selectOptions(day, 'mon')
  // The values of the seed, unchanged by typing and choosing.
  expect([name.value, day.value]).toEqual(['', 'tue'])
  expect([name, day].map((field) => field.getAttribute('aria-description'))).toEqual([reason, reason])
  // The third row has no button to press. In the other two a press must not reach the fetch.
  if (hasButton) await userEvent.click(sendButton())
  expect(fetch).not.toHaveBeenCalled()
})
