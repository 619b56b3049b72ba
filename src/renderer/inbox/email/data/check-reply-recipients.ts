/**
 * Checks the recipients of a reply and words what is wrong with them. The single To address is
 * settled first, then Cc and Bcc share one count and one set of addresses already seen, so the
 * order of the fields decides which of them gets the error.
 */
const EMAIL_REPLY_CC_BCC_MAX = 20

const RECIPIENT_COPY = {
  toMissing: 'Add a recipient.',
  toSingle: 'A reply goes to one address.',
  notAnAddress: (text: string) => `${text} isn't an email address.`,
  duplicate: (address: string) => `${address} is listed twice.`,
  overLimit: `A reply can have at most ${EMAIL_REPLY_CC_BCC_MAX} copies.`,
}

type Recipients = { readonly to: string; readonly cc: readonly string[]; readonly bcc: readonly string[] }
type Errors = Partial<Record<keyof Recipients, string>>
type Checked = { readonly ok: true; readonly recipients: Recipients } | { readonly ok: false; readonly errors: Errors }

const trimmed = (entries: readonly string[]) => entries.map((entry) => entry.trim()).filter(Boolean)
const parseAddressList = (text: string) => trimmed(text.split(/[,;\n]/))
const isSendableAddress = (text: string) => /^[^\s@<>,;]+@[^\s@<>,;.]+(\.[^\s@<>,;.]+)+$/.test(text)

/** The recipients as they will be sent, or for each field the first rule that it breaks. */
export function checkReplyRecipients(given: Recipients): Checked {
  const errors: Errors = {}
  const seen = new Set<string>()
  const [to = '', ...others] = parseAddressList(given.to)
  if (to === '') errors.to = RECIPIENT_COPY.toMissing
  else if (others.length > 0) errors.to = RECIPIENT_COPY.toSingle
  else if (isSendableAddress(to)) seen.add(to.toLowerCase())
  else errors.to = RECIPIENT_COPY.notAnAddress(to)

  let copies = 0
  function addCopy(address: string): string | null {
    if (!isSendableAddress(address)) return RECIPIENT_COPY.notAnAddress(address)
    if (seen.has(address.toLowerCase())) return RECIPIENT_COPY.duplicate(address)
    // The count runs on from Cc to Bcc: after 15 in Cc, the sixth in Bcc makes 21 and puts the
    // error on Bcc.
    copies += 1
    if (copies > EMAIL_REPLY_CC_BCC_MAX) return RECIPIENT_COPY.overLimit
    seen.add(address.toLowerCase())
    return null
  }
  const recipients = { to, cc: trimmed(given.cc), bcc: trimmed(given.bcc) }
  for (const field of ['cc', 'bcc'] as const) {
    for (const address of recipients[field]) {
      const error = addCopy(address)
      if (error === null) continue
      errors[field] = error
      break
    }
  }
  return Object.keys(errors).length > 0 ? { ok: false, errors } : { ok: true, recipients }
}
