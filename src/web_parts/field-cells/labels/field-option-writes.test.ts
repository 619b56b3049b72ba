/*
 * Tests how changes to a field's options are sent and how failures are worded. Most calls get a
 * hand-made `fetch` as their last argument, which fixes the answer and records the request. The
 * console is silenced for each test and restored after it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { networkFailure } from '../../../renderer/shared/web/web-response'
import { createFieldOption, FIELD_CHANGED_SENTENCE, patchFieldOptions } from './field-option-writes'

const OPTION = { value: 'a', label: 'A' }

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(console, 'error').mockImplementation(() => {})
})
afterEach(() => vi.restoreAllMocks())

/**
 * Makes a new `Response` at each call, since the body of one can be read only once.
 */
const answering = (status: number, body: unknown) => vi.fn(async () => new Response(JSON.stringify(body), { status }))

test('the options are saved with the list that the change was built from', async () => {
  const fetch = answering(200, { field: { config: { options: [OPTION] } } })
  expect(await patchFieldOptions('f/1', [OPTION], [], undefined, fetch)).toEqual([OPTION])
  const body = JSON.stringify({ config: { options: [OPTION] }, baseOptions: [] })
  // The slash in the id "f/1" must be escaped, or it would split the path. The body is compared as
  // text, so the order of its keys counts too.
  expect(fetch).toHaveBeenCalledWith('/api/fields/f%2F1', expect.objectContaining({ method: 'PATCH', body }))
})

// Status 409 alone doesn't mean that the options were changed: the error must also be "conflict".
// Any other gets the caller's own sentence. A 200 without the field is a failure too, but one
// after which the save may have happened.
test.each([
  [409, { error: 'conflict' }, 'FieldOptionsChangedError', FIELD_CHANGED_SENTENCE],
  [409, { error: 'busy' }, 'Error', "Couldn't save the tag."],
  [200, {}, 'Error', 'Your changes were probably saved'],
])('a save of options that is answered %d %j fails', async (status, body, name, sentence) => {
  const save = patchFieldOptions('f', [], [], "Couldn't save the tag.", answering(status, body))
  await expect(save).rejects.toMatchObject({ name, message: expect.stringContaining(sentence) })
})

test('a new option without an answer may have been added, and the app itself adds none', async () => {
  const unreachable = async () => Promise.reject(networkFailure())
  await expect(createFieldOption('f', ' A ', undefined, unreachable)).rejects.toThrow(/^We couldn't reach Vemra/)
  // Called without a `fetch` of its own, to test what the default one does.
  await expect(createFieldOption('f', 'A')).rejects.toThrow(
    "Couldn't add that option. This change is made in Vemra on the web.",
  )
})
