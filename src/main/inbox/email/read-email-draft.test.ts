/*
 * Checks that missing texts become empty ones when a draft is parsed, and that a next step keeps
 * its link only when the address is plain https.
 */
import { expect, test } from 'vitest'
import { draftSchema, readEmailDraft } from './read-email-draft'

const ENTRY = {
  ...{ id: 'd1', outcome: 'cannot-reply', recipientEmail: '', ccEmails: [], bccEmails: [], subject: '', draftBody: '' },
  ...{ edited: false, createdAt: '', groundingDescribesStoredBody: false, canSend: false },
  quotedOriginal: { from: '', at: '', body: '' },
}

// Null and a missing value are separate cases for the schema.
test.each([
  { subject: null, draftBody: null },
  { subject: undefined, draftBody: undefined },
])('a draft with %o has empty texts', (texts) => {
  expect(draftSchema.parse({ ...ENTRY, ...texts })).toMatchObject({ subject: '', draftBody: '' })
})

// In the fourth address, `bank.example.com` is only the user name and the real host is
// `evil.example.com`. `/confirm` has no origin, so it doesn't parse.
test.each([
  ['https://portal.example.com/confirm', 'portal.example.com'],
  ['http://portal.example.com', null],
  ['javascript:alert(1)', null],
  ['https://bank.example.com@evil.example.com', null],
  ['/confirm', null],
])("a next step's link to %s opens %s", (href, host) => {
  const entry = draftSchema.parse({ ...ENTRY, nextStep: { label: 'Confirm', link: { href, label: 'Portal' } } })
  expect(readEmailDraft(entry, () => null).nextStep?.link).toEqual({ label: 'Portal', host, href: host && href })
})
