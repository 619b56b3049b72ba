/** Why a read or a write of the inbox page failed. Each follows a sentence that says what failed. */
export const INBOX_REASONS = {
  thrown: 'Something went wrong. Try again.',
  unavailable: "Vemra couldn't be reached. Check your connection and try again.",
  'rate-limited': 'Vemra is busy. Wait a moment and try again.',
  forbidden: "You don't have access to this.",
}
export type InboxReason = keyof typeof INBOX_REASONS

export function failReasonOf(result: { readonly status: string } | 'thrown'): InboxReason {
  const status = result === 'thrown' ? result : result.status
  if (status === 'not-made') return 'unavailable' // It waited too long behind another write.
  return status === 'unavailable' || status === 'rate-limited' || status === 'forbidden' ? status : 'thrown'
}
